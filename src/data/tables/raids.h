#pragma once

#include "core/enums/world.h"
#include "data/columns.h"

// A boss for one use at one difficulty.
struct Raid {
    Text name;  // nickname of the boss unit
    int id;
    int raidType;    // the boss, EnumData::RaidType
    int useType;     // who fights the boss, EnumData::RaidUseType: 0 PERSONAL (personal raid), 1 GUILD
    int difficulty;  // difficulty, EnumData::RaidDifficulty; sent as "difficulty"
    int entRank, unitCount, dayEnt;
    int entCost;         // cost of a summon
    int expireTime;      // seconds after the last summon at which the summoned boss expires
    Ints minActiveTime;  // by country: seconds for which a guild raid stays open though its boss fell
    int unitId;          // id of the boss's Units row: the spawned boss unit, and the face
    int unitLv;          // level of the boss unit
    int uiLv;            // level shown for the boss in the raid lists and on the spawned boss
    int battleMap;       // BattleMaps id: the raid's battle map
    int type0, reward0, steleType, steleReward, steleBonus, soulType, soulReward, soulBonus;
    int entCount;  // entries allowed
    int recallType;
    int recallCost;   // gold (goods type Gold) for an additional summon of a personal raid's boss
    int recallCount;  // additional summons allowed while the summoned boss has not expired
    int Rage, initFlag;
    int ticketCount;  // auto clears that one auto clear of a personal raid uses up
    COLUMNS(name, id, raidType, useType, difficulty, entRank, unitCount, dayEnt, entCost, expireTime,
            minActiveTime, unitId, unitLv, uiLv, battleMap, type0, reward0, steleType, steleReward,
            steleBonus, soulType, soulReward, soulBonus, entCount, recallType, recallCost, recallCount, Rage,
            initFlag, ticketCount)
};

// What the guide explains of a boss's skills and passives.
struct RaidGuide {
    int id;
    int raidType;  // the boss whose guide shows the row, EnumData::RaidType
    int unitId;    // Units id: the guide entry's head shows its face, name, grade frame and hero description
    Ints icon;     // ids of the entries explained under the unit
    Texts description;  // explanation of each entry: entry k of description goes with entry k of icon
    COLUMNS(id, raidType, unitId, icon, description)
};

struct RaidTier {
    Text name;
    int id, type, difficulty, rankType, minRank, maxRank, type0, reward0, reward1;
    COLUMNS(name, id, type, difficulty, rankType, minRank, maxRank, type0, reward0, reward1)
};

// The price of one reset of a raid's entries.
struct ReentCost {
    Text name;
    int id;
    int rCount;  // which reset the row prices: 1 for the first reset of the raid's entry count
    int reentType;
    int reentCost0;  // gold (goods type Gold) for the reset in a personal raid (EnumData::RaidUseType 0)
    int reentCost1;  // gold for the reset in a guild raid (EnumData::RaidUseType 1)
    COLUMNS(name, id, rCount, reentType, reentCost0, reentCost1)
};

namespace PermanentDataUtil {

const Raid* GetRaidData(int raidType, int useType, int difficulty);
int GetRaidHighestDifficulty(int raidType, int useType);
// 1 when there is any achievement of raids, else 0.
int RaidAchievementCount();

}  // namespace PermanentDataUtil

namespace Util {

// This boss has to be healed: what is left of its strength grows to the full.
constexpr bool IsRaidGoalReversed(int raidType) { return raidType == ToInt(EnumData::RaidType::WHITE_TIGER); }

}  // namespace Util
