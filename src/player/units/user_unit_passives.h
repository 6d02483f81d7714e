// Passives that the player has bought for heroes, and the player's passive points.
#pragma once

#include "player/records.h"

class UserUnitPassiveInfo {
public:
    void Deserialize(const JsonObject& myData);
    engine::Event<> deserializeCallback;

    std::uint64_t srl = 0, user_id = 0;
    int current_point = 0, max_point = 0;

    // How often the player can still reset a hero's passives this week for nothing. Further resets cost gold.
    int remainResetCount() const;
    int refillCount() const;  // resets for gold in this week
    int refillCost() const;   // the price of the next reset for gold

private:
    int m_resetCount = 0, m_refillCount = 0;  // count for the weeks of m_resetDate and m_refillDate
    DateTime m_resetDate, m_refillDate;
};

struct UserUnitPassiveInven {
    std::uint64_t srl = 0, user_id = 0;
    int unit_id = 0, passive_list_id = 0;  // Units id, PassiveLists id
    bool purchased = false;
    int purchase_price = 0;

    void Read(const JsonObject& json) {
        json.Read("srl", srl);
        json.Read("user_id", user_id);
        json.Read("unit_id", unit_id);
        json.Read("passive_list_id", passive_list_id);
        purchased = json.Get("purchased", 0) == 1;
        json.Read("purchase_price", purchase_price);
    }
};

class UserUnitPassiveInvens : public Records<UserUnitPassiveInven> {
public:
    using List = std::vector<Pointer>;

    UserUnitPassiveInvens() : Records("unitPassiveInvens") {}
    void Deserialize(const JsonObject& myData);

    // Whether the server has told a hero's bought passives, which it only does on request.
    bool isCached(int unitId) const { return m_cached.contains(unitId); }
    void SetCached(int unitId) { m_cached.insert(unitId); }

    const List& OfUnit(int unitId) const;
    // The entry for a hero's passive; null when the passive isn't bought.
    Pointer Get(int unitId, int passiveListId) const;

private:
    std::unordered_map<int, List> m_unitId2PassiveInvens;
    std::unordered_set<int> m_cached;
};
