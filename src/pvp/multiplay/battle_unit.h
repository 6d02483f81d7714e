// A hero whom a player has picked for a match, as both clients see it. Each client makes the hero that fights
// from it.
#pragma once

#include <memory>

#include "core/battle/troop_stat.h"
#include "core/enums/modes.h"
#include "core/json.h"

class UserData;
class UserUnit;

namespace BattlePlay {

struct BattleItem {
    int id = 0, exp = 0;  // 0: the slot is empty
    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;
};

struct BattleTreasure {
    std::uint64_t srl = 0;  // 0: the slot is empty
    int id = 0;
    // The values as the match's fair rule limits them; those with "db" are the unlimited ones.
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

    // Describes one of the player's own heroes, with what it wears now.
    static BattleUnit Of(const UserUnit& hero);
    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;

    // Makes the hero that fights. Its treasures and runes are stored in the belongings, which the hero refers
    // to.
    void MakeUserUnit(const std::shared_ptr<UserData>& belongings);
    std::shared_ptr<UserUnit> hero = {};
};

}  // namespace BattlePlay
