#pragma once

#include "core/date_time.h"
#include "data/table.h"

// A season of the ranked competition. Of those that overlap, the first row counts.
struct Season {
    Text name;
    int id;
    Text round;
    Text seasonTexture;  // name of the season's icon texture
    int isRegular;
    Ints map, userSpell, fair;
    int cycleTerm;
    Text startDate;  // first moment of the season (inclusive)
    Text endDate;    // end of the season (exclusive)
    Text rotationStartDate;
    int country;
    Ints itemId;  // Items ids: the season's items
    COLUMNS(name, id, round, seasonTexture, isRegular, map, userSpell, fair, cycleTerm, startDate, endDate,
            rotationStartDate, country, itemId)
};

// The reward of a time box in place of a season item that the player has already.
struct SeasonReward {
    int id;
    int seasonId;          // Seasons id of the time box
    int treasureType;      // as in Items
    int slot;              // as in Items
    int itemtier;          // as in Items
    int replaceitemId;     // Items id given instead
    int replaceitemCount;  // how many of replaceitemId are given
    Ints itemId;
    COLUMNS(id, seasonId, treasureType, slot, itemtier, replaceitemId, replaceitemCount, itemId)
};

// The season pass of a month.
struct SeasonPass {
    int id, country;
    Text title;
    Text desc;
    Text warningDesc;  // the period notice on the purchase popup
    Text startDate;    // first moment of the pass (inclusive)
    Text endDate;      // last moment of the pass (inclusive)
    int maxLevel;
    int maxExp;         // pass experience per level
    int getTrainPoint;  // by level, for the free rewards
    int getPaidPoint;   // by level, for the paid ones
    Text textMessage;   // the description on the pass popup
    COLUMNS(id, country, title, desc, warningDesc, startDate, endDate, maxLevel, maxExp, getTrainPoint,
            getPaidPoint, textMessage)
};

// A reward on one track of a pass.
struct SeasonPassReward {
    int id;
    int seasonPassID;  // SeasonPasses id the reward belongs to
    int rewardType;    // EnumData::SeasonPassRewardType
    int rewardVal;     // level of the pass from which the reward can be taken
    int costType;      // 1: free, 2: paid
    int costVal;       // soldiers that taking the reward costs
    int rewardID;      // Rewards id: what the reward gives
    COLUMNS(id, seasonPassID, rewardType, rewardVal, costType, costVal, rewardID)
};

namespace PermanentDataUtil {

const Season* GetSeason(DateTime time);  // none between two seasons
// An item and its number, for players who own what the time box would bring. {0, 0}: nothing.
std::pair<int, int> GetSeasonReplacement(int seasonId, int itemId);

}  // namespace PermanentDataUtil
