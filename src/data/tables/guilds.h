#pragma once

#include "core/enums/guild.h"
#include "data/table.h"

// A guild level. The rows stand in ascending order.
struct Guild {
    int id, level;
    int needExp;  // from here to the next level; below 1: the last
    int expSum;   // experience with which the level begins
    int maxUser;  // members that it can have
    int maxGuest;
    int guildShopGrade;  // from 1
    int supportGrade;
    Text bgTexture;  // picture of the guild's hall
    int canGuildWar, canGuildRaid;
    COLUMNS(id, level, needExp, expSum, maxUser, maxGuest, guildShopGrade, supportGrade, bgTexture,
            canGuildWar, canGuildRaid)
};

// An item of the guild's store that members can be given.
struct GuildPresent {
    int id;
    int item;           // Items id
    Ints contribution;  // upper bounds of the members' activity, inclusive; above all: the last
    Ints maxLimit;      // how many a member with each activity can be given
    COLUMNS(id, item, contribution, maxLimit)
};

// An offer of the guild's shop.
struct GuildShop {
    int id;
    int item;       // Items id
    int openGrade;  // guildShopGrade from which it can be bought
    int goodType;
    int cost;        // guild points for one
    Ints num;        // stock by the guild's shop grade, from grade 1
    int order;       // order in the shop
    Text startDate;  // start of the sale, inclusive
    Text endDate;    // end of the sale, inclusive
    COLUMNS(id, item, openGrade, goodType, cost, num, order, startDate, endDate)
};

struct GuildSupport {
    int id, item, openGrade;
    Ints maxNum;
    int pointPerMeasure, measure;
    COLUMNS(id, item, openGrade, maxNum, pointPerMeasure, measure)
};

// A mission that the members of a guild fulfil together in a week.
struct GuildWeeklyMission {
    Text name;
    int id, isUsed;
    int enableClassic;  // 0: reports from classic mode don't count
    int country;
    int checkType;      // EnumData::GuildMissionCheckType
    Ints checkVal;      // compared with the values of a report; 0: all values count
    Ints checkCompare;  // EnumData::CompareSign for each; the reported value stands on the left
    int countVal;       // the guild's target
    int maxCount;       // the most reports of one member that count; 0: all
    int soloRewardType;
    int soloReward;  // for members without an office
    int masterRewardType;
    int masterReward;  // for the commander
    int adminRewardType;
    int adminReward;  // for advisers and generals
    int guildRewardType;
    int guildReward;  // for the guild
    int slot;
    int order;  // order in lists
    Text desc, summary;
    COLUMNS(name, id, isUsed, enableClassic, country, checkType, checkVal, checkCompare, countVal, maxCount,
            soloRewardType, soloReward, masterRewardType, masterReward, adminRewardType, adminReward,
            guildRewardType, guildReward, slot, order, desc, summary)
};

struct Reward;
struct RewardLevels;

namespace PermanentDataUtil {

// The reward for a member with this job.
const Reward* GetGuildWeeklyMissionUserReward(const GuildWeeklyMission& missionData,
                                              EnumData::GuildJopType guildJopType,
                                              const RewardLevels& levels);

}  // namespace PermanentDataUtil
