#pragma once

#include "data/table.h"

// The recipe of a crafted treasure.
struct CraftTreasure {
    int id;
    int baseTreasure;       // Items id that it is made of
    int recipe;             // Items id of the book that the player must have
    int craftStoneCount;    // craft stones (item 3100269) that it takes
    int passiveStoneCount;  // craft stones that a change of its socket passive takes
    int resultTreasure;     // Items id
    COLUMNS(id, baseTreasure, recipe, craftStoneCount, passiveStoneCount, resultTreasure)
};

struct CraftTreasurePassive {
    int id;
    int enhanceType;    // Item::enhanceType of the treasures that can have it
    int passiveListId;  // PassiveLists id
    int rate;
    COLUMNS(id, enhanceType, passiveListId, rate)
};

// The price and the bonuses of an enhancement level.
struct TreasureEnhance {
    int id;
    int itemTier;
    int enhanceType;  // the enhance type, an EnumData::EnhanceType value
    int enhanceLv;    // the level that a successful enhancement reaches
    int atkSum;       // total attack bonus of all levels up to this one
    int defSum;       // total defence bonus
    int intSum;       // total intelligence bonus
    int agiSum;       // total agility bonus
    int morSum;       // total morale bonus
    int movSum;       // total movement bonus
    int atkAdd, defAdd, intAdd, agiAdd, morAdd, movAdd;
    int growPassiveListId;  // PassiveLists id of the passive at this level; 0: none
    int succeedRate;        // percent
    int keepRate;           // rate of the level staying
    int failRate;           // rate of the level dropping by one
    int goodsType;          // EnumData::GoodsType
    int goodsValue;         // the amount of that cost
    int enhanceTicket;      // number of enhancement tickets
    int paybackKeeperMin, paybackKeeperMax, paybackTicketMin, paybackTicketMax;
    int needKeeper;  // number of enhancement keepers
    int paybackGuarantee;
    int needGuarantee;  // number of enhancement guarantees
    int enhancePassiveTicket;
    COLUMNS(id, itemTier, enhanceType, enhanceLv, atkSum, defSum, intSum, agiSum, morSum, movSum, atkAdd,
            defAdd, intAdd, agiAdd, morAdd, movAdd, growPassiveListId, succeedRate, keepRate, failRate,
            goodsType, goodsValue, enhanceTicket, paybackKeeperMin, paybackKeeperMax, paybackTicketMin,
            paybackTicketMax, needKeeper, paybackGuarantee, needGuarantee, enhancePassiveTicket)
};

struct TreasureEnhancePassive {
    int id, enhanceType;
    int itemTier;       // the treasure tier the row belongs to
    int enhanceLv;      // enhancement level that opens the place
    int passiveListId;  // PassiveLists
    int rate;           // weight within its tier
    COLUMNS(id, enhanceType, itemTier, enhanceLv, passiveListId, rate)
};

// The recipe by which treasures are joined into another.
struct TreasureMix {
    int id;
    int mixType;  // kind of recipe, an EnumData::TreasureMixType value
    int tierMin;  // lowest tier of the recipe
    int tierMax;  // highest tier, for recipes that make treasures from pieces
    int day;      // 0: Sunday
    int weaponPer, armorPer, accPer, tierPer1, tierPer2, tierPer3, tierPer4, tierPer5, tierPer6, tierPer7,
        doublePer;
    Text perDescription;  // the odds text shown with the recipe
    int eventRibbon;
    int setGold;  // gold for each slot that the player excludes from the results
    int mixSilver;
    int retryUse;        // 1: the result can be drawn again
    int retryGoldTier1;  // gold for drawing a result of tier 1 again
    int retryGoldTier2;  // the same for tier 2
    int retryGoldTier3;  // tier 3
    int retryGoldTier4;  // tier 4
    int retryGoldTier5;  // tier 5
    int retryGoldTier6;  // tier 6
    int retryGoldTier7;
    Ints mixId;  // the materials: Items ids
    Ints cnt;    // how much of each material
    COLUMNS(id, mixType, tierMin, tierMax, day, weaponPer, armorPer, accPer, tierPer1, tierPer2, tierPer3,
            tierPer4, tierPer5, tierPer6, tierPer7, doublePer, perDescription, eventRibbon, setGold,
            mixSilver, retryUse, retryGoldTier1, retryGoldTier2, retryGoldTier3, retryGoldTier4,
            retryGoldTier5, retryGoldTier6, retryGoldTier7, mixId, cnt)
};

// The price and the chances of changing a treasure.
struct TreasureChange {
    int id;
    int tier;              // tier of the treasure that is changed
    int changeCostType;    // EnumData::GoodsType
    int changeCost;        // the amount paid per treasure changed
    int tierPlusPer;       // weight of a better result
    int tierKeepPer;       // weight of a result that is as good
    int tierKeepMinusPer;  // weight of a result that is hardly worse
    int tierMinusPer;      // weight of a worse result
    int itemPer;           // weight of something else as the result
    int itemPer2;
    int minusRewardType;  // reward type of the lower-tier compensation
    int minusReward;      // reward id of the lower-tier compensation
    int itemRewardType;   // reward type of the first item outcome
    int itemReward;       // reward id of the first item outcome
    int itemRewardType2;  // reward type of the second item outcome
    int itemReward2;      // reward id of the second item outcome
    COLUMNS(id, tier, changeCostType, changeCost, tierPlusPer, tierKeepPer, tierKeepMinusPer, tierMinusPer,
            itemPer, itemPer2, minusRewardType, minusReward, itemRewardType, itemReward, itemRewardType2,
            itemReward2)
};

namespace PermanentDataUtil {

const TreasureEnhance* GetTreasureEnhanceData(int tier, int enhanceType, int enhanceLevel);
int MaxTreasureEnhanceLevel();

}  // namespace PermanentDataUtil
