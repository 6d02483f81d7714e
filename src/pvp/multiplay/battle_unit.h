// A hero whom a player has picked for a match, as both clients see it. Each makes the hero that fights from
// it.
#pragma once

#include <memory>

#include "core/battle/troop_stat.h"
#include "core/enums/modes.h"
#include "core/json.h"

class UserData;
class UserUnit;

namespace BattlePlay {

struct BattleItem {
    int id = 0, exp = 0;  // 0: nothing is worn there
    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;
};

struct BattleTreasure {
    std::uint64_t srl = 0;  // 0: none
    int id = 0;
    // As far as the match's rule lets it; "db" stands for what it would be without.
    int level = 0, passive1 = 0, passive2 = 0, socketPassive = 0;
    int dbLevel = 0, dbPassive1 = 0, dbPassive2 = 0;
    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;
};

struct BattleRune {
    int id = 0, passive = 0, exp = 0, dbLevel = 0;
    bool isRestricted = false;
    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;
};

struct BattleUnit {
    std::uint64_t srl = 0;
    int unitId = 0, exp = 0, jobLevel = 0, reinforceLevel = 0, skinItemId = 0;
    std::array<int, 3> passives{};
    std::array<BattleItem, 3> items{};
    std::array<BattleTreasure, 3> treasures{};
    std::array<BattleRune, 4> runes{};
    GeneralStat trainStat = {};
    TroopStat relationStat = {};
    EnumData::Brawl_Unit_State brawlUnitState = EnumData::Brawl_Unit_State::Fight;

    // One of the player's own, with what it wears now.
    static BattleUnit Of(const UserUnit& hero);
    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;

    // The hero that fights. What it wears goes to those belongings, which have to last as long.
    void MakeUserUnit(const std::shared_ptr<UserData>& belongings);
    std::shared_ptr<UserUnit> hero = {};
};

}  // namespace BattlePlay
