#pragma once

#include <vector>

#include "core/enums/shops.h"
#include "data/table.h"

// Goods and items that a player receives together.
struct Reward {
    Text name;
    int id;
    int setTimeBox;  // SetTimeBoxes id: the reward's time boxes
    int setGood;     // SetGoods id: the reward's goods
    Ints setItem;    // SetItems
    COLUMNS(name, id, setTimeBox, setGood, setItem)
};

// Rewards by the player's lord level: the last step that is reached.
struct RewardRank {
    Text name;
    int id;
    Ints reward;  // Rewards id for each of rank
    Ints rank;    // lord levels
    COLUMNS(name, id, reward, rank)
};

// Rewards by the player's VIP level: the last step that is reached.
struct RewardVip {
    Text name;
    int id;
    Ints reward;  // Rewards id for each of vipLv
    Ints vipLv;
    COLUMNS(name, id, reward, vipLv)
};

// Rewards by the average level of the units in a battle: every step that is reached.
struct RewardLv {
    Text name;
    int id;
    Ints reward;  // Rewards id for each of lv
    Ints lv;      // average levels of the heroes in a battle
    COLUMNS(name, id, reward, lv)
};

// Kinds of goods with the range of their amounts.
struct SetGood {
    Text name;
    int id, type, count;
    Ints good;
    Ints min;
    Ints max;
    Ints rate;
    COLUMNS(name, id, type, count, good, min, max, rate)
};

// Items with the range of their amounts.
struct SetItem {
    Text name;
    int id, type, count;
    Ints item;
    Ints min;
    Ints max;
    Ints rate;
    COLUMNS(name, id, type, count, item, min, max, rate)
};

// Time boxes with the range of their amounts.
struct SetTimeBox {
    Text name;
    int id, type, count;
    Ints timeBox;
    Ints min;
    Ints max;
    Ints rate;
    COLUMNS(name, id, type, count, timeBox, min, max, rate)
};

// A reward that comes with some missions, with its text.
struct CommonReward {
    Text name;
    int id, point, type0, reward0;
    Text desc;
    COLUMNS(name, id, point, type0, reward0, desc)
};

// A reward that an event of a map gives once.
struct EventReward {
    Text name;
    int id;
    int mapId;  // BattleMaps or Scenarios id
    int rewardType, rewardId;
    int saveFlag;  // SaveFlags id, at 1 or more once it was given
    int count;     // below 1: not told as a place to get its items
    COLUMNS(name, id, mapId, rewardType, rewardId, saveFlag, count)
};

// A day of an attendance calendar.
struct DailyGift {
    Text name;
    int id;
    int giftType;        // the gift's calendar, EnumData::AttendType
    int day;             // from 1
    int eventdailygift;  // EventDailyGifts id for days of an event
    int eventgiftgrade;  // EnumData::AttandanceRewardGrade
    Ints type;           // by Util::GetCountryCodeIndex, as reward
    Ints reward, mail;
    COLUMNS(name, id, giftType, day, eventdailygift, eventgiftgrade, type, reward, mail)
};

// A period of event attendance.
struct EventDailyGift {
    Text name;
    int id;
    Text startdate;  // first day, see Util::GetDateTime
    Text enddate;    // the day after the last
    Text title, desc;
    int country;
    COLUMNS(name, id, startdate, enddate, title, desc, country)
};

// A reward at a certain time of day.
struct HotTimeReward {
    int id, country;
    Text title, desc;
    int eventRewardType, eventRewardVal, eventRewardID;
    Ints timeBoxId, eventBoxId;
    COLUMNS(id, country, title, desc, eventRewardType, eventRewardVal, eventRewardID, timeBoxId, eventBoxId)
};

// An offer whose steps are collected as the lord level rises.
struct RankUpGift {
    int id;
    int needComplete;  // RankUpGifts id of the gift that must be complete before
    Text icon;
    Text iconText;
    Text faceTexture;
    Text dialog;
    int maxLordRank;  // lords above this level no longer get the offer
    Text aproxPrice;
    COLUMNS(id, needComplete, icon, iconText, faceTexture, dialog, maxLordRank, aproxPrice)
};

// The steps of a rank-up gift in some countries: the first row that is open counts.
struct RankUpGiftReward {
    int id;
    int rankupgiftid;  // RankUpGifts
    int country;
    Ints lordRank;    // lord level of each step
    Ints rewardType;  // EnumData::RewardType of each step
    Ints reward;      // reward of each step, as rewardType explains
    Texts atlas, texture;
    COLUMNS(id, rankupgiftid, country, lordRank, rewardType, reward, atlas, texture)
};

// The levels that decide which rewards a player gets.
struct RewardLevels {
    int lord = 0;
    int vip = 0;
    int averageUnit = 1;  // of the units in the battle
};

namespace Util {

// The Rewards ids that a reward type with an id stands for.
std::vector<int> GetRewardID(EnumData::RewardType rType, int id, const RewardLevels& levels);

}  // namespace Util
