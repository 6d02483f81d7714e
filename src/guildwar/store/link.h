// Relations between entities. A member knows its owner, and the owner's ListRef its members in the order in
// which they came; when either goes, both forget:
//
//     struct CorpsData … { Belongs<CorpsData, TileData> tile{*this}; };
//     struct TileData …  { ListRef<CorpsData, TileData> corps{*this}; };
//     tile.Join(there->corps);
//
// Only the entities' own hooks join them.
#pragma once

#include <utility>

namespace GuildWar {

class LinkEnd;

// The base of entities that have links.
class Linked {
public:
    Linked() = default;
    Linked(const Linked&) = delete;
    void CutLinks();

private:
    friend LinkEnd;
    LinkEnd* m_ends = nullptr;
};

class LinkEnd {
public:
    LinkEnd(const LinkEnd&) = delete;
    virtual void Cut() = 0;

protected:
    explicit LinkEnd(Linked& entity) : m_next(std::exchange(entity.m_ends, this)) {}
    ~LinkEnd() = default;

private:
    friend Linked;
    LinkEnd* const m_next;
};

inline void Linked::CutLinks() {
    for (LinkEnd* end = m_ends; end; end = end->m_next) end->Cut();
}

template <class Member, class Owner>
class Belongs;

template <class Member, class Owner>
class ListRef : public LinkEnd {
    using Place = Belongs<Member, Owner>;

public:
    explicit ListRef(Owner& owner) : LinkEnd(owner), m_owner(owner) {}
    ~ListRef() { ListRef::Cut(); }

    int size() const { return m_size; }
    bool empty() const { return m_size == 0; }
    Member* first() const { return m_first ? &m_first->m_member : nullptr; }
    // Grows with each member that comes or goes.
    int changes() const { return m_changes; }

    class Walk {
    public:
        explicit Walk(const Place* at) : m_at(at) {}
        Member& operator*() const { return m_at->m_member; }
        Walk& operator++() {
            m_at = m_at->m_next;
            return *this;
        }
        bool operator==(const Walk&) const = default;

    private:
        const Place* m_at;
    };
    Walk begin() const { return Walk(m_first); }
    Walk end() const { return Walk(nullptr); }

    void Cut() override {
        while (m_first) m_first->Cut();
    }

private:
    friend Place;
    Owner& m_owner;
    Place *m_first = nullptr, *m_last = nullptr;
    int m_size = 0, m_changes = 0;
};

// A ListRef with one member at most: the last that has joined.
template <class Member, class Owner>
class Only : public ListRef<Member, Owner> {
public:
    using ListRef<Member, Owner>::ListRef;
    operator Member*() const { return this->first(); }
    Member* operator->() const { return this->first(); }
};

template <class Member, class Owner>
class Belongs : public LinkEnd {
public:
    explicit Belongs(Member& member) : LinkEnd(member), m_member(member) {}
    ~Belongs() { Belongs::Cut(); }

    operator Owner*() const { return m_list ? &m_list->m_owner : nullptr; }
    Owner* operator->() const { return *this; }

    // Leaves the former owner, also when there is no new one.
    void Join(ListRef<Member, Owner>* list) {
        if (m_list == list) return;
        Cut();
        if (!list) return;
        m_list = list;
        m_previous = std::exchange(list->m_last, this);
        (m_previous ? m_previous->m_next : list->m_first) = this;
        ++list->m_size;
        ++list->m_changes;
    }
    void Join(Only<Member, Owner>* list) {
        if (list && list->first() != &m_member) list->Cut();
        Join(static_cast<ListRef<Member, Owner>*>(list));
    }
    void Cut() override {
        if (!m_list) return;
        (m_previous ? m_previous->m_next : m_list->m_first) = m_next;
        (m_next ? m_next->m_previous : m_list->m_last) = m_previous;
        --m_list->m_size;
        ++m_list->m_changes;
        m_list = nullptr;
        m_previous = m_next = nullptr;
    }

private:
    friend ListRef<Member, Owner>;
    Member& m_member;
    ListRef<Member, Owner>* m_list = nullptr;
    Belongs *m_previous = nullptr, *m_next = nullptr;
};

}  // namespace GuildWar
