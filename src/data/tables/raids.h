#pragma once

#include "core/enums/world.h"
#include "data/table.h"

// A boss for one use at one difficulty.
struct Raid {
    Text name;  // nickname of the boss unit
    int id;
    int raidType;    // the boss, EnumData::RaidType
    int useType;     // EnumData::RaidUseType
    int difficulty;  // difficulty, EnumData::RaidDifficulty; sent as "difficulty"
    int entRank, unitCount, dayEnt;
    int entCost;         // cost of a summon
    int expireTime;      // seconds from the last summons
    Ints minActiveTime;  // by country: seconds for which a guild raid stays open though its boss fell
    int unitId;          // Units
    int unitLv;          // level of the boss unit
    int uiLv;
    int battleMap;  // BattleMaps id: the raid's battle map
    int type0, reward0, steleType, steleReward, steleBonus, soulType, soulReward, soulBonus;
    int entCount;  // entries allowed
    int recallType;
    int recallCost;   // gold for summoning the boss once more
    int recallCount;  // how often the boss can be summoned once more in a day
    int Rage, initFlag;
    int ticketCount;  // tickets for clearing the raid at once
    COLUMNS(name, id, raidType, useType, difficulty, entRank, unitCount, dayEnt, entCost, expireTime,
            minActiveTime, unitId, unitLv, uiLv, battleMap, type0, reward0, steleType, steleReward,
            steleBonus, soulType, soulReward, soulBonus, entCount, recallType, recallCost, recallCount, Rage,
            initFlag, ticketCount)
};

// The guide's explanation of a boss's skills and passives.
struct RaidGuide {
    int id;
    int raidType;  // the boss whose guide shows the row, EnumData::RaidType
    int unitId;    // Units
    Ints icon;
    Texts description;  // text beside each icon
    COLUMNS(id, raidType, unitId, icon, description)
};

struct RaidTier {
    Text name;
    int id, type, difficulty, rankType, minRank, maxRank, type0, reward0, reward1;
    COLUMNS(name, id, type, difficulty, rankType, minRank, maxRank, type0, reward0, reward1)
};

// The price of another entry.
struct ReentCost {
    Text name;
    int id;
    int rCount;  // the number of the new entry, from 1
    int reentType;
    int reentCost0;  // gold for a player's own raid
    int reentCost1;  // gold for a raid with the guild
    COLUMNS(name, id, rCount, reentType, reentCost0, reentCost1)
};

namespace PermanentDataUtil {

const Raid* GetRaidData(int raidType, int useType, int difficulty);
int GetRaidHighestDifficulty(int raidType, int useType);
// 1 when there is any achievement of raids, else 0.
int RaidAchievementCount();

}  // namespace PermanentDataUtil

namespace Util {

// Whether a raid's boss has to be healed: what is left of its strength then grows to the full.
constexpr bool IsRaidGoalReversed(int raidType) { return raidType == ToInt(EnumData::RaidType::WHITE_TIGER); }

}  // namespace Util
