#pragma once

#include <vector>

#include "data/columns.h"

struct WorldBoss {
    Text name;  // the boss's name, shown in the boss list and on the result screen
    int id;
    int bossUnitID;  // Units id: the boss unit
    int seasonId;
    Text bossHP;
    int minReqTime;
    int maxReqTime;     // a part of the length of a phase
    int waitingTime;    // time from the end of a phase's offering window to the opening of the boss instance
    int coolTime;       // time before a phase's offering window opens
    int minActiveTime;  // a clear within this time after the start counts as early
    int activeTime;     // a part of the length of a phase
    int totalUncoverCount;
    int personUncoverCount;  // most offering points one player may pay in a phase
    Ints uncoverItemID1, uncoverItemCount1, uncoverFixedReward, uncoverRndReward;
    int battleMapID;           // BattleMaps id: the boss battle's map
    int reward1;               // Rewards id: the clear reward
    int rewardGoods;           // count of item 3100271 (an Items id) given with the clear reward
    int earlyClearRewardRate;  // percent added to the clear reward after an early clear
    Ints fixedBossPassive;     // WorldBossPassives ids that the boss always carries, in this order
    Ints rndBossPassiveGroup;
    int successRewardId;
    Text desc;  // the boss's description, shown in the boss info popup
    COLUMNS(name, id, bossUnitID, seasonId, bossHP, minReqTime, maxReqTime, waitingTime, coolTime,
            minActiveTime, activeTime, totalUncoverCount, personUncoverCount, uncoverItemID1,
            uncoverItemCount1, uncoverFixedReward, uncoverRndReward, battleMapID, reward1, rewardGoods,
            earlyClearRewardRate, fixedBossPassive, rndBossPassiveGroup, successRewardId, desc)
};

struct WorldBossSeason {
    int id;
    Ints WorldBossID;  // WorldBosses ids, by phase
    Text monthKey, startTime;
    int offfTime, endTime, reduceCnt, reduceTime;
    int maxPoint;  // the season's token maximum, shown in the season shop beside the player's tokens
    int useFlag, country;
    COLUMNS(id, WorldBossID, monthKey, startTime, offfTime, endTime, reduceCnt, reduceTime, maxPoint, useFlag,
            country)
};

// What players can offer, and the points that it gives.
struct WorldBossOffering {
    int id;
    int goodsType;  // EnumData::GoodsType offered; 0: an item
    int itemId;     // Items id offered when goodsType is 0
    int count;      // amount of the goods or items used up per offering point
    Ints seasonId;  // ids of the seasons in which the row may be offered; an entry 0 admits every season
    COLUMNS(id, goodsType, itemId, count, seasonId)
};

// The reward of one step of damage.
struct WorldBossDmgReward {
    int id;
    int bossId;       // WorldBosses id whose step this is
    int needDamage;   // damage that reaches the step
    int rewardGoods;  // count of item 3100271 paid for the step
    COLUMNS(id, bossId, needDamage, rewardGoods)
};

// A tier of a season.
struct WorldBossTier {
    int id;
    int seasonId;        // id of the season (WorldBossSeasons) the tier belongs to
    Text name;           // the tier's name, shown in the shop and the rules screen
    int grade;           // the tier's grade: 1 is the highest tier and a larger grade is a lower one
    int rankType;        // 0: rankMin to rankMax are places; 1: percentages, rankMin excluded
    int rankMin;         // lower bound of the range
    int rankMax;         // upper bound of the range
    int maxRewardStock;  // exchanges allowed in all among the shop entries of this grade; 0: any number
    COLUMNS(id, seasonId, name, grade, rankType, rankMin, rankMax, maxRewardStock)
};

// An offer of the season's shop.
struct WorldBossShop {
    int id;
    int seasonId;  // id of the season the entry belongs to
    int grade;     // tier grade of the entry: it is listed under the season's tier of the same grade
    int mailId;
    int rewardId;  // Rewards id: what the entry gives; an entry whose reward yields nothing is not listed
    int stock;     // how often a player may buy the entry; 0 or less = no limit of its own
    int cost;      // tokens paid per unit bought
    COLUMNS(id, seasonId, grade, mailId, rewardId, stock, cost)
};

// A passive that a boss can have.
struct WorldBossPassive {
    Text name;
    int id;
    int passiveId;  // Passives id: the special action the boss receives
    int value;      // the value that goes with that special action
    int group;      // random group of the passive
    int selectRatio;
    COLUMNS(name, id, passiveId, value, group, selectRatio)
};

namespace PermanentDataUtil {

// By ascending damage.
std::vector<const WorldBossDmgReward*> GetWorldbossDmgRewardList(int worldbossId);

}  // namespace PermanentDataUtil
