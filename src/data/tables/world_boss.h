#pragma once

#include <vector>

#include "data/table.h"

struct WorldBoss {
    Text name;
    int id;
    int bossUnitID;  // Units id: the boss unit
    int seasonId;
    Text bossHP;
    int minReqTime;
    int maxReqTime;     // longest time for offerings, in seconds
    int waitingTime;    // seconds from the end of the offerings to the fight
    int coolTime;       // seconds until offerings begin
    int minActiveTime;  // a clear within this time after the start counts as early
    int activeTime;     // seconds for which the boss can be fought
    int totalUncoverCount;
    int personUncoverCount;  // most that one player can offer
    Ints uncoverItemID1, uncoverItemCount1, uncoverFixedReward, uncoverRndReward;
    int battleMapID;           // BattleMaps id: the boss battle's map
    int reward1;               // Rewards id: the clear reward
    int rewardGoods;           // how many items 3100271 the victory gives
    int earlyClearRewardRate;  // percent more for a quick victory
    Ints fixedBossPassive;     // WorldBossPassives
    Ints rndBossPassiveGroup;
    int successRewardId;
    Text desc;

    // The seconds of a whole phase: until the offerings, for them, until the fight, and for that.
    int phaseTime() const { return coolTime + maxReqTime + waitingTime + activeTime; }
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
    int maxPoint;  // most tokens that a player can earn
    int useFlag, country;
    COLUMNS(id, WorldBossID, monthKey, startTime, offfTime, endTime, reduceCnt, reduceTime, maxPoint, useFlag,
            country)
};

// An offering, and the points that it gives.
struct WorldBossOffering {
    int id;
    int goodsType;  // EnumData::GoodsType offered; 0: an item
    int itemId;     // Items id offered when goodsType is 0
    int count;      // for one offering
    Ints seasonId;  // 0: all seasons
    COLUMNS(id, goodsType, itemId, count, seasonId)
};

// The reward of one step of damage.
struct WorldBossDmgReward {
    int id;
    int bossId;       // WorldBosses id whose step this is
    int needDamage;   // damage that reaches the step
    int rewardGoods;  // how many items 3100271 the step gives
    COLUMNS(id, bossId, needDamage, rewardGoods)
};

// A tier of a season.
struct WorldBossTier {
    int id;
    int seasonId;  // WorldBossSeasons
    Text name;
    int grade;           // 1: the best
    int rankType;        // 0: rankMin to rankMax are places; 1: percentages, rankMin excluded
    int rankMin;         // lower bound of the range
    int rankMax;         // upper bound of the range
    int maxRewardStock;  // exchanges allowed in all among the shop entries of this grade; 0: any number
    COLUMNS(id, seasonId, name, grade, rankType, rankMin, rankMax, maxRewardStock)
};

// An offer of the season's shop.
struct WorldBossShop {
    int id;
    int seasonId;  // WorldBossSeasons
    int grade;     // grade of the tier that may buy the offer
    int mailId;
    int rewardId;  // Rewards
    int stock;     // how often each player can buy the offer; 0: any number
    int cost;      // tokens paid per unit bought
    COLUMNS(id, seasonId, grade, mailId, rewardId, stock, cost)
};

// A passive that a boss can have.
struct WorldBossPassive {
    Text name;
    int id;
    int passiveId;  // Passives id: the special action the boss receives
    int value;
    int group;  // random group of the passive
    int selectRatio;
    COLUMNS(name, id, passiveId, value, group, selectRatio)
};

namespace PermanentDataUtil {

// The rewards for damage to a boss, by ascending damage.
std::vector<const WorldBossDmgReward*> GetWorldbossDmgRewardList(int worldbossId);

}  // namespace PermanentDataUtil

namespace Worldboss::WorldBossUtil {

// The tier of a place in the season's ranking; place 0 means none.
const WorldBossTier* getMyTier(int seasonId, int rank, float percentage);

}  // namespace Worldboss::WorldBossUtil
