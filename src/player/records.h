// The records of one kind that a player has: items and heroes by serial, towns by id. Replies of the game
// server tell which of them have come or changed, and which have gone:
//     "soldiers": {"upserted": [{"srl": 7, "lev": 3}], "deleted": [{"srl": 5}]}
//
//     struct UserSoldier {
//         std::uint64_t srl = 0;
//         int soldierLevel = 0;
//         void Read(const JsonObject& json) {
//             json.Read("srl", srl);
//             json.Read("lev", soldierLevel);
//         }
//     };
//     class UserSoldiers : public Records<UserSoldier> {
//     public:
//         UserSoldiers() : Records("soldiers") {}
//     };
//
// A collection that does more with a reply hides Deserialize with a function of its own, which calls Merge.
#pragma once

#include "core/dictionary.h"
#include "core/json.h"
#include "engine/objects/callback.h"

template <class Record, class Key = std::uint64_t>
class Records {
public:
    // A record stays the same object when it changes. A Pointer can be used after the record was removed.
    using Pointer = std::shared_ptr<Record>;

    explicit Records(const char* member, const char* keyColumn = "srl")
        : m_member(member), m_keyColumn(keyColumn) {}

    // Null for an unknown key.
    const Pointer& operator[](Key key) const {
        static const Pointer none;
        const Pointer* const record = m_byKey.Find(key);
        return record ? *record : none;
    }
    int size() const { return static_cast<int>(m_records.size()); }
    bool empty() const { return m_records.empty(); }

    // The first record that matches, or null; Where returns all. Both also take a field:
    // First(&UserSoldier::soldierId, id).
    template <class Matches>
    const Pointer& First(const Matches& matches) const {
        static const Pointer none;
        const auto found =
            std::ranges::find_if(m_records, [&](const Pointer& each) { return std::invoke(matches, *each); });
        return found == m_records.end() ? none : *found;
    }
    template <class Value, class Base>
    const Pointer& First(Value Base::*field, const std::type_identity_t<Value>& value) const {
        return First([&](const Record& record) { return record.*field == value; });
    }
    template <class Matches>
    std::vector<Pointer> Where(const Matches& matches) const {
        std::vector<Pointer> records;
        for (const Pointer& record : m_records)
            if (std::invoke(matches, *record)) records.push_back(record);
        return records;
    }
    template <class Matches>
    int Count(const Matches& matches) const {
        return static_cast<int>(std::ranges::count_if(
            m_records, [&](const Pointer& each) { return std::invoke(matches, *each); }));
    }
    // Whether any record matches; takes the same arguments as First.
    bool Any(const auto&... matches) const { return First(matches...) != nullptr; }

    // Iteration goes from the oldest record to the newest.
    auto begin() const { return m_records.begin(); }
    auto end() const { return m_records.end(); }
    // Records by key. The order matters where the first match is taken: a new record fills the place of a
    // removed one.
    const Dictionary<Key, Pointer>& byKey() const { return m_byKey; }

    // The version changes when records are added, removed or read again, so that derived data can be renewed.
    int version() const { return m_version; }

    // Replaces the record that had the key.
    void Add(Key key, Pointer record) {
        ++m_version;
        Pointer& held = m_byKey[key];
        if (held) {
            *std::ranges::find(m_records, held) = record;
        } else {
            m_records.push_back(record);
        }
        held = std::move(record);
    }
    bool Remove(Key key) {
        ++m_version;
        const Pointer record = (*this)[key];
        if (record) m_records.erase(std::ranges::find(m_records, record));
        return m_byKey.Remove(key);
    }
    void Clear() {
        ++m_version;
        m_records.clear();
        m_byKey.Clear();
    }

    // Takes over the changes in a reply's "myData".
    void Deserialize(const JsonObject& myData) {
        if (Merge(myData)) deserializeCallback.Raise();
    }
    // Replaces all records, for lists that the server sends whole.
    void Replace(const json::array& rows) {
        Clear();
        Changes changes;
        Upsert(rows, changes);
    }
    void Serialize(JsonWriter& writer) const {
        writer.Key(m_member);
        writer.BeginArray();
        for (const Pointer& record : m_records) writer.Write(*record);
        writer.EndArray();
    }

    engine::Event<> deserializeCallback;  // raised after a reply with changes

protected:
    struct Changes {
        std::vector<Record*> upserted;  // every record that was read, as often as it was in the reply
        std::vector<Record*> added;     // the new records among upserted
        std::vector<Pointer> removed;
        bool hasDeletions = false;  // true even when the deleted records weren't known
        explicit operator bool() const { return !upserted.empty() || hasDeletions; }
    };

    JsonObject DeltaOf(const JsonObject& myData) const { return myData.Object(m_member); }

    Changes Merge(const JsonObject& myData) {
        const JsonObject delta = DeltaOf(myData);
        Changes changes;
        Upsert(delta.Array("upserted"), changes);
        Delete(delta.Array("deleted"), changes);
        return changes;
    }

    void Upsert(const json::array& rows, Changes& changes) {
        changes.upserted.reserve(rows.size());
        m_byKey.Reserve(rows.size());
        ForEachRow(rows, [&](const JsonObject& row, Key key) {
            Pointer& record = m_byKey[key];
            if (!record) {
                record = std::make_shared<Record>();
                m_records.push_back(record);
                changes.added.push_back(record.get());
            }
            changes.upserted.push_back(record.get());
            record->Read(row);
        });
    }

    void Delete(const json::array& rows, Changes& changes) {
        changes.hasDeletions = !rows.empty();
        std::unordered_set<const Record*> gone;
        ForEachRow(rows, [&](const JsonObject&, Key key) {
            if (const Pointer record = (*this)[key]) {
                gone.insert(record.get());
                changes.removed.push_back(record);
                m_byKey.Remove(key);
            }
        });
        if (!gone.empty())
            std::erase_if(m_records, [&](const Pointer& record) { return gone.contains(record.get()); });
    }

    // Sorts stably.
    template <class SortKey>
    void Sort(SortKey keyOf) {
        std::ranges::stable_sort(m_records, {}, [&](const Pointer& record) { return keyOf(*record); });
    }

private:
    // Logs a row that can't be read, and goes on with the others.
    template <class Take>
    void ForEachRow(const json::array& rows, const Take& take) {
        for (const json::value& row : rows) {
            if (row.is_null()) continue;
            engine::Guard(m_member, [&] {
                const JsonObject json(row);
                const json::value* const column = json.Find(m_keyColumn);
                if (!column) throw JsonError("a row without \"" + std::string(m_keyColumn) + '"');
                Key key;
                ReadJson(*column, key);
                ++m_version;
                take(json, key);
            });
        }
    }

    const char* const m_member;
    const char* const m_keyColumn;
    std::vector<Pointer> m_records;
    Dictionary<Key, Pointer> m_byKey;
    int m_version = 0;
};
