// Passives that the player has bought for heroes, and the points that they cost.
#pragma once

#include "player/records.h"

class UserUnitPassiveInfo {
public:
    void Deserialize(const JsonObject& myData);
    engine::Event<> deserializeCallback;

    std::uint64_t srl = 0, user_id = 0;
    int current_point = 0, max_point = 0;

    // The player can take back what a hero has: some times in a week for nothing, then for gold.
    int remainResetCount() const;
    int refillCount() const;  // how often this week for gold
    int refillCost() const;   // of the next time

private:
    int m_resetCount = 0, m_refillCount = 0;  // in the week of their dates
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

    // The server tells them when it is asked for those of a hero.
    bool isCached(int unitId) const { return m_cached.contains(unitId); }
    void SetCached(int unitId) { m_cached.insert(unitId); }

    const List& OfUnit(int unitId) const;
    // The one that the hero has; none for a passive that isn't bought.
    Pointer Get(int unitId, int passiveListId) const;

private:
    std::unordered_map<int, List> m_unitId2PassiveInvens;
    std::unordered_set<int> m_cached;
};
