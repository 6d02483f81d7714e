#pragma once

#include "data/columns.h"

// A season of the ranked competition. Of those that overlap, the first row counts.
struct Season {
    Text name;  // the season's name, shown on the competition button of the world map
    int id;
    Text round;  // the season's title, shown in the competition lobby and as the title of the time-box popup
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

// What a time box gives in place of a season item that the player has already.
struct SeasonReward {
    int id;
    int seasonId;          // Seasons id of the time box
    int treasureType;      // treasure type the owned item must have (its tresureType in Items)
    int slot;              // equipment slot the owned item must have (its slot in Items)
    int itemtier;          // item tier the owned item must have (its tier in Items)
    int replaceitemId;     // Items id given instead
    int replaceitemCount;  // how many of replaceitemId are given
    Ints itemId;
    COLUMNS(id, seasonId, treasureType, slot, itemtier, replaceitemId, replaceitemCount, itemId)
};

// The season pass of a month.
struct SeasonPass {
    int id, country;
    Text title;         // the pass's title (pass popup and world-map button)
    Text desc;          // the effect text on the elite-track purchase popup
    Text warningDesc;   // the period notice on the purchase popup
    Text startDate;     // first moment of the pass (inclusive)
    Text endDate;       // last moment of the pass (inclusive)
    int maxLevel;       // highest pass level; the pass popup shows one line per level from 1 to maxLevel
    int maxExp;         // pass experience per level
    int getTrainPoint;  // trainees gained per pass level: the currency of the normal track
    int getPaidPoint;   // elite soldiers gained per pass level: the currency of the elite (paid) track
    Text textMessage;   // the description on the pass popup
    COLUMNS(id, country, title, desc, warningDesc, startDate, endDate, maxLevel, maxExp, getTrainPoint,
            getPaidPoint, textMessage)
};

// A reward on one track of a pass.
struct SeasonPassReward {
    int id;
    int seasonPassID;  // SeasonPasses id the reward belongs to
    int rewardType;    // look of the reward (EnumData::SeasonPassRewardType: 1 Normal, 2 Paid, 3 Special)
    int rewardVal;     // pass level at which the reward opens, shown as "LV {0}"
    int costType;      // track of the reward: 1 the normal track, 2 the elite (paid) track
    int costVal;       // Soldiers of the track that claiming the reward uses up
    int rewardID;      // Rewards id: what the reward gives
    COLUMNS(id, seasonPassID, rewardType, rewardVal, costType, costVal, rewardID)
};
