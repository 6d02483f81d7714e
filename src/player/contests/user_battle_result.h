// The report of a battle at its end: used items, changed save flags and relations, each once.
#pragma once

#include "core/json.h"

class UserBattleResult {
public:
    void RegisterItem(std::uint64_t srl) { Register(m_items, srl); }
    void RegisterSaveFlag(int id) { Register(m_saveFlags, id); }
    void RegisterRelations(int id) { Register(m_relations, id); }
    void Clear() { *this = {}; }

    void Serialize(JsonWriter& writer) const;

private:
    template <class T>
    static void Register(std::vector<T>& list, T value) {
        if (std::ranges::find(list, value) == list.end()) list.push_back(value);
    }

    std::vector<std::uint64_t> m_items;
    std::vector<int> m_saveFlags, m_relations;
};
