// A hash map that is walked in the order in which its entries were added.
#pragma once

#include <bit>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

template <class Key>
struct DictionaryHash : std::hash<Key> {};
template <>
// texts are found by a view, without a copy
struct DictionaryHash<std::string> : std::hash<std::string_view> {};

// A removed entry leaves a place, and the next entry that is added takes the place freed last; the walk
// follows the places. Story branches and request texts rest on that order. Entries stay where they are in
// memory, and may be added and removed during a walk.
template <class Key, class Value, class Hash = DictionaryHash<Key>>
class Dictionary {
    struct Node;
    template <class Entry>
    class Walk;

public:
    using Entry = std::pair<const Key, Value>;

    Dictionary() = default;
    Dictionary(std::initializer_list<Entry> entries) {
        for (const Entry& entry : entries) Add(entry.first, entry.second);
    }
    Dictionary(const Dictionary& other) {
        for (const Entry& entry : other) Add(entry.first, entry.second);
    }
    Dictionary(Dictionary&& other) noexcept { Swap(other); }
    Dictionary& operator=(Dictionary other) noexcept {
        Swap(other);
        return *this;
    }

    // Whether both have the same entries, in whatever order.
    friend bool operator==(const Dictionary& one, const Dictionary& other) {
        if (one.size() != other.size()) return false;
        for (const auto& [key, value] : one)
            if (const Value* const found = other.Find(key); !found || !(*found == value)) return false;
        return true;
    }

    std::size_t size() const { return m_places.size() - m_free.size(); }
    bool empty() const { return size() == 0; }

    Value* Find(const auto& key) {
        const int place = m_buckets.empty() ? -1 : *Link(key);
        return place < 0 ? nullptr : &At(place).entry.second;
    }
    const Value* Find(const auto& key) const { return const_cast<Dictionary*>(this)->Find(key); }
    bool ContainsKey(const auto& key) const { return Find(key) != nullptr; }
    // The key's value, or `none`.
    Value Get(const auto& key, Value none = {}) const {
        const Value* value = Find(key);
        return value ? *value : none;
    }

    // Makes the value when there is none.
    Value& operator[](const auto& key) {
        Value* value = Find(key);
        return value ? *value : Insert(key, Value());
    }
    // Changes nothing and answers false when the key is there.
    bool Add(const auto& key, Value value) {
        if (Find(key)) return false;
        Insert(key, std::move(value));
        return true;
    }
    bool Remove(const auto& key) {
        int* link = m_buckets.empty() ? nullptr : Link(key);
        if (!link || *link < 0) return false;
        const int place = *link;
        *link = At(place).next;
        m_free.push_back(place);
        const auto gone = std::move(m_places[static_cast<std::size_t>(place)]);
        return true;
    }
    void Clear() { *this = Dictionary(); }
    // Makes room before so many entries are added at once.
    void Reserve(std::size_t count) {
        if (count > m_buckets.size()) Spread(std::bit_ceil(count));
    }

    auto begin() { return Walk<Entry>(m_places, 0); }
    auto end() { return WalkEnd(); }
    auto begin() const { return Walk<const Entry>(m_places, 0); }
    auto end() const { return WalkEnd(); }

private:
    struct Node {
        Entry entry;
        int next;  // the next entry's place in the same bucket
    };
    using Places = std::vector<std::unique_ptr<Node>>;
    struct WalkEnd {};

    template <class E>
    class Walk {
    public:
        Walk(const Places& places, std::size_t place) : m_places(&places), m_place(place) { SkipFree(); }
        E& operator*() const { return (*m_places)[m_place]->entry; }
        E* operator->() const { return &**this; }
        Walk& operator++() {
            ++m_place;
            SkipFree();
            return *this;
        }
        bool operator==(WalkEnd) const { return m_place >= m_places->size(); }

    private:
        void SkipFree() {
            while (m_place < m_places->size() && !(*m_places)[m_place]) ++m_place;
        }
        const Places* m_places;
        std::size_t m_place;
    };

    Node& At(int place) { return *m_places[static_cast<std::size_t>(place)]; }

    // Neighbouring ids must not meet in one bucket: the product's highest bits spread them most evenly.
    int& Bucket(const auto& key) {
        const std::uint64_t mixed = static_cast<std::uint64_t>(Hash()(key)) * 0x9E3779B97F4A7C15u;
        return m_buckets[mixed >> (64 - std::countr_zero(m_buckets.size()))];
    }
    // The link that holds the key's place, or the open end of its bucket.
    int* Link(const auto& key) {
        int* link = &Bucket(key);
        while (*link >= 0 && !(At(*link).entry.first == key)) link = &At(*link).next;
        return link;
    }

    Value& Insert(const auto& key, Value value) {
        if (size() == m_buckets.size()) Spread(m_buckets.size() * 2);
        int place = static_cast<int>(m_places.size());
        auto node = std::make_unique<Node>(Node{Entry(Key(key), std::move(value)), -1});
        if (m_free.empty()) {
            m_places.push_back(std::move(node));
        } else {
            place = m_free.back();
            m_free.pop_back();
            m_places[static_cast<std::size_t>(place)] = std::move(node);
        }
        int& bucket = Bucket(key);
        At(place).next = std::exchange(bucket, place);
        return At(place).entry.second;
    }
    void Spread(std::size_t buckets) {
        m_buckets.assign(std::max<std::size_t>(8, buckets), -1);
        for (std::size_t place = 0; place < m_places.size(); ++place) {
            if (!m_places[place]) continue;
            int& bucket = Bucket(m_places[place]->entry.first);
            m_places[place]->next = std::exchange(bucket, static_cast<int>(place));
        }
    }
    void Swap(Dictionary& other) noexcept {
        m_places.swap(other.m_places);
        m_free.swap(other.m_free);
        m_buckets.swap(other.m_buckets);
    }

    Places m_places;          // the entries in walking order; a free place is empty
    std::vector<int> m_free;  // free places, the latest last
    std::vector<int> m_buckets;
};
