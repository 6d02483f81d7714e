// Entities of one kind by their key. Changes are applied first, then linked, then told, so that event
// handlers find the whole world as it is now.
#pragma once

#include <memory>

#include "core/dictionary.h"
#include "engine/objects/callback.h"
#include "guildwar/store/key.h"
#include "guildwar/store/link.h"

namespace GuildWar {

class DataTables;
template <class Data>
class DataTable;

// A record with its links, and what the client derives from it. Its class may have the hooks
//     void ReadTexts(const data& root);     texts that the record names by their place in its buffer
//     void OnModified(DataTables& tables);  finds its owners, after everything has been read
//     void OnDestroy(DataTables& tables);   before its links are cut
// Whoever holds it with shared_from_this can still read its fields when it has gone.
template <class Self, class RecordType, class KeyType>
class Entity : public RecordType, public Linked, public std::enable_shared_from_this<Self> {
public:
    using Record = RecordType;
    using Key = KeyType;

    engine::Event<Self&> onUpdate;

    Key GetKey() const { return KeyOf<Key>(static_cast<const Record&>(*this)); }
    // The tables that hold the entity; none once it has gone.
    DataTables* GetDataTables() const { return m_tables; }

private:
    friend DataTable<Self>;
    DataTables* m_tables = nullptr;
    int m_snapshot = 0;  // the last snapshot that held the entity
    bool m_isNew = true, m_isModified = false;
};

template <class Data>
class DataTable {
    using Pointer = std::shared_ptr<Data>;
    using Rows = Dictionary<typename Data::Key, Pointer, KeyHash>;

public:
    using Key = typename Data::Key;
    using Record = typename Data::Record;

    engine::Event<Data&> onAdded, onRemoved;

    Data* operator[](const Key& key) const {
        const Pointer* row = m_rows.Find(key);
        return row ? row->get() : nullptr;
    }
    Data* GetData(std::string_view stringKey) const { return (*this)[GetKeyWithStringKey<Key>(stringKey)]; }
    int size() const { return static_cast<int>(m_rows.size()); }

    class Walk {
    public:
        explicit Walk(const Rows& rows) : m_rows(&rows), m_at(rows.begin()) {}
        Data& operator*() const { return *m_at->second; }
        Walk& operator++() {
            ++m_at;
            return *this;
        }
        bool operator==(std::default_sentinel_t) const { return m_at == m_rows->end(); }

    private:
        const Rows* m_rows;
        decltype(std::declval<const Rows&>().begin()) m_at;
    };
    Walk begin() const { return Walk(m_rows); }
    std::default_sentinel_t end() const { return {}; }

private:
    friend DataTables;
    template <class Records>
    using Buffer = const flatbuffers::Vector<const Records*>*;

    // Entities that the snapshot doesn't hold have gone.
    void ApplySnapshot(DataTables& tables, Buffer<Record> records, const data& root) {
        ++m_snapshot;
        if (records) m_rows.Reserve(records->size());
        ApplyRecords(tables, records, root);
        std::vector<Key> gone;
        for (const auto& [key, row] : m_rows)
            if (row->m_snapshot != m_snapshot) gone.push_back(key);
        for (const Key& key : gone) Remove(tables, key);
    }
    void ApplyStep(DataTables& tables, Buffer<Key> deleted, Buffer<Record> records, const data& root) {
        if (deleted)
            for (const Key* key : *deleted) Remove(tables, *key);
        ApplyRecords(tables, records, root);
    }
    void Clear(DataTables& tables) {
        for (auto& [key, row] : m_rows) Destroy(tables, *row);
        m_rows.Clear();
        m_modified.clear();
        m_removed.clear();
    }

    void Link(DataTables& tables) {
        for (const Pointer& row : m_modified)
            if constexpr (requires { row->OnModified(tables); })
                if (row->m_tables) row->OnModified(tables);
    }
    void TellUpdates() {
        m_told = std::exchange(m_modified, {});
        for (const Pointer& row : m_told) {
            row->m_isModified = false;
            if (row->m_tables) row->onUpdate.Raise(*row);
        }
    }
    void TellMembers() {
        for (const Pointer& row : std::exchange(m_removed, {})) onRemoved.Raise(*row);
        for (const Pointer& row : std::exchange(m_told, {}))
            if (std::exchange(row->m_isNew, false) && row->m_tables) onAdded.Raise(*row);
    }

    void ApplyRecords(DataTables& tables, Buffer<Record> records, const data& root) {
        if (!records) return;
        for (const Record* record : *records) {
            Pointer& row = m_rows[KeyOf<Key>(*record)];
            if (!row) row = std::make_shared<Data>();
            row->m_tables = &tables;
            row->m_snapshot = m_snapshot;
            static_cast<Record&>(*row) = *record;
            if constexpr (requires { row->ReadTexts(root); }) row->ReadTexts(root);
            if (!std::exchange(row->m_isModified, true)) m_modified.push_back(row);
        }
    }
    void Remove(DataTables& tables, const Key& key) {
        const Pointer* found = m_rows.Find(key);
        if (!found) return;
        const Pointer row = *found;
        m_rows.Remove(key);
        Destroy(tables, *row);
        if (!row->m_isNew) m_removed.push_back(row);
    }
    void Destroy(DataTables& tables, Data& row) {
        if constexpr (requires { row.OnDestroy(tables); }) row.OnDestroy(tables);
        row.CutLinks();
        row.m_tables = nullptr;
    }

    Rows m_rows;
    std::vector<Pointer> m_modified;  // in the order of their first change
    std::vector<Pointer> m_removed, m_told;
    int m_snapshot = 0;
};

}  // namespace GuildWar
