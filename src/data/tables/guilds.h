#pragma once

#include "core/enums/guild.h"
#include "data/columns.h"

// A guild level. The rows stand in ascending order.
struct Guild {
    int id;
    int level;    // the guild level the row describes
    int needExp;  // experience needed from the start of this level to the next
    int expSum;   // total guild experience at which this level begins (cumulative from level 1)
    int maxUser;  // maximum number of members at this level
    int maxGuest;
    int guildShopGrade;  // guild shop grade of this level, 1 or more
    int supportGrade;
    Text bgTexture;  // name of the guild lobby background picture for this level
    int canGuildWar, canGuildRaid;
    COLUMNS(id, level, needExp, expSum, maxUser, maxGuest, guildShopGrade, supportGrade, bgTexture,
            canGuildWar, canGuildRaid)
};

// An item of the guild's store that members can be given.
struct GuildPresent {
    int id;
    int item;           // item id (the Items table) of the storage item that the row governs
    Ints contribution;  // contribution tiers: ascending upper bounds, inclusive
    Ints maxLimit;      // how many units of the item a member of each tier may receive as presents
    COLUMNS(id, item, contribution, maxLimit)
};

struct GuildShop {
    int id;
    int item;       // item id (Items table) of the goods sold; an entry whose item has no row is not listed
    int openGrade;  // guild shop grade (Guild.guildShopGrade) from which the entry can be bought
    int goodType;
    int cost;        // price of one unit in guild points; a purchase of n units costs n × cost
    Ints num;        // stock by the guild's shop grade, from grade 1
    int order;       // ascending sort key of the guild tab
    Text startDate;  // beginning of the sale period, as a date and time text
    Text endDate;    // end of the sale period, as a date and time text
    COLUMNS(id, item, openGrade, goodType, cost, num, order, startDate, endDate)
};

struct GuildSupport {
    int id;
    int item;
    int openGrade;
    Ints maxNum;
    int pointPerMeasure;
    int measure;
    COLUMNS(id, item, openGrade, maxNum, pointPerMeasure, measure)
};

struct GuildWeeklyMission {
    Text name;  // the mission's title
    int id, isUsed;
    int enableClassic;  // 0: reports from classic mode don't count
    int country;
    int checkType;      // what the mission counts, an EnumData::GuildMissionCheckType value
    Ints checkVal;      // by position: what the values of a report are compared with
    Ints checkCompare;  // EnumData::CompareSign for each; the reported value stands on the left
    int countVal;       // the guild's target: the mission is complete when the guild's count reaches countVal
    int maxCount;       // how many of one member's reports count for the mission
    int soloRewardType;    // EnumData::RewardType of soloReward
    int soloReward;        // for every other member
    int masterRewardType;  // EnumData::RewardType of masterReward
    int masterReward;      // for the commander
    int adminRewardType;   // EnumData::RewardType of adminReward
    int adminReward;       // for advisers and generals
    int guildRewardType;   // EnumData::RewardType of guildReward
    int guildReward;       // reward for the guild, shown with the guild's experience label
    int slot;
    int order;  // ascending display order of the guild's missions
    Text desc, summary;
    COLUMNS(name, id, isUsed, enableClassic, country, checkType, checkVal, checkCompare, countVal, maxCount,
            soloRewardType, soloReward, masterRewardType, masterReward, adminRewardType, adminReward,
            guildRewardType, guildReward, slot, order, desc, summary)
};

struct Reward;
struct RewardLevels;

namespace PermanentDataUtil {

// What a member with this job gets for the mission.
const Reward* GetGuildWeeklyMissionUserReward(const GuildWeeklyMission& missionData,
                                              EnumData::GuildJopType guildJopType,
                                              const RewardLevels& levels);

}  // namespace PermanentDataUtil
