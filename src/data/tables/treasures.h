#pragma once

#include "data/columns.h"

// The recipe of a crafted treasure.
struct CraftTreasure {
    int id;
    int baseTreasure;       // Items id that it is made of
    int recipe;             // Items id of the book that the player must have
    int craftStoneCount;    // craft stones (item 3100269) that it takes
    int passiveStoneCount;  // … and that a change of its socket passive takes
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

// What a level of enhancement costs and gives.
struct TreasureEnhance {
    int id;
    int itemTier;     // the treasure tier (the item row's tier)
    int enhanceType;  // the enhance type, an EnumData::EnhanceType value
    int enhanceLv;    // the level that a successful enhancement reaches
    int atkSum;       // the treasure's total attack bonus at level L
    int defSum;       // total defence bonus
    int intSum;       // total intelligence bonus
    int agiSum;       // total agility bonus
    int morSum;       // total morale bonus
    int movSum;       // total movement bonus
    int atkAdd, defAdd, intAdd, agiAdd, morAdd, movAdd;
    int growPassiveListId;  // PassiveLists id of the passive at this level; 0: none
    int succeedRate;    // rate of the enhancement to L succeeding; using enhancement guarantees makes it 100
    int keepRate;       // rate of the level staying
    int failRate;       // rate of the level dropping by one
    int goodsType;      // the kind of goods an enhancement to L costs, an EnumData::GoodsType value
    int goodsValue;     // the amount of that cost
    int enhanceTicket;  // number of enhancement tickets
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
    int enhanceLv;      // the unlock level of the slot the row belongs to
    int passiveListId;  // the passive granted: a PassiveLists id, which gives its name, description
    int rate;           // the row's weight among the rows of the same tier
    COLUMNS(id, enhanceType, itemTier, enhanceLv, passiveListId, rate)
};

// The recipe by which treasures are joined into another.
struct TreasureMix {
    int id;
    int mixType;  // kind of recipe, an EnumData::TreasureMixType value
    int tierMin;  // lowest tier of the recipe
    int tierMax;  // highest tier of the recipe; read for Piece rows only
    int day;      // the day of the week on which a Craft or Compose row applies, Sunday 0 to Saturday 6
    int weaponPer, armorPer, accPer, tierPer1, tierPer2, tierPer3, tierPer4, tierPer5, tierPer6, tierPer7,
        doublePer;
    Text perDescription;  // the odds text shown with the recipe
    int eventRibbon;      // 1: an event tag on the craft or compose button
    int setGold;          // gold charged per craft (per compose, per exchange) for each result slot type
    int mixSilver;        // silver charged per craft, per exchange and per compose
    int retryUse;         // yes/no: the result view offers a retry of the outcome
    int retryGoldTier1;   // gold charged, on a retry, for each result treasure of tier 1
    int retryGoldTier2;   // the same for tier 2
    int retryGoldTier3;   // tier 3
    int retryGoldTier4;   // tier 4
    int retryGoldTier5;   // tier 5
    int retryGoldTier6;   // tier 6
    int retryGoldTier7;   // tier 7 (result treasures of other tiers add nothing)
    Ints mixId;           // the materials: Items ids
    Ints cnt;             // the count of each material, entry i belonging to entry i of mixId
    COLUMNS(id, mixType, tierMin, tierMax, day, weaponPer, armorPer, accPer, tierPer1, tierPer2, tierPer3,
            tierPer4, tierPer5, tierPer6, tierPer7, doublePer, perDescription, eventRibbon, setGold,
            mixSilver, retryUse, retryGoldTier1, retryGoldTier2, retryGoldTier3, retryGoldTier4,
            retryGoldTier5, retryGoldTier6, retryGoldTier7, mixId, cnt)
};

// What changing a treasure can give.
struct TreasureChange {
    int id;
    int tier;              // the tier of the treasures that the row changes, 1 to 7
    int changeCostType;    // the kind of goods paid per treasure changed, an EnumData::GoodsType value
    int changeCost;        // the amount paid per treasure changed
    int tierPlusPer;       // weight of the outcome next tier: a treasure of the next tier (tiers 1 to 6)
    int tierKeepPer;       // weight of the outcome same tier: a treasure of the same tier
    int tierKeepMinusPer;  // weight of the middle outcome, shown between same tier and lower tier
    int tierMinusPer;      // weight of the outcome lower tier: a treasure of a lower tier (tiers 2 to 7)
    int itemPer;           // weight of the first item outcome: the reward itemRewardType/itemReward (tier 1)
    int itemPer2;  // weight of the second item outcome: the reward itemRewardType2/itemReward2 (tier 1)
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
