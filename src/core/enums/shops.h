// Shops, passes, attendance, events and rewards.
#pragma once

#include "core/enum.h"

namespace EnumData {

// Shops, boxes, passes, subscriptions and attendance.
ENUM(ShopMode, MARKET, TRADE, VIP, SELL, PACKMAN, GUILD, HONOR, MATERIAL, NUM, BUY, EXCHANGE, INVENTORY)
ENUM(ExchangeShopSlotType, NONE, SPECIAL, EVENT, VIP)
ENUM(SelectBoxStatus, Refresh, Purchase)
ENUM(TimeBoxStatus, Get, Open, Decide)
ENUM(TimeBoxInfoType, None, Competition, Arena)
ENUM(SeasonPassCostType, None, Normal, Elite)
ENUM(SeasonPassRewardType, Normal = 1, Paid = 2, Special = 3)
ENUM(SubScriptionType, RightAway, Day_7, Day_14, Day_28, Day_30, RankUpGift, FastForward_Day_31,
     Energy_Day_31, Instance_31)
// Ids of gift packages.
ENUM(RankGiftType, RankUpGift = 9900001, LordGift = 9900002, LordGift2 = 9900003)
ENUM(UserStatus, NormalUser = 1, NewbieUser = 2, ReturnUser = 3)
ENUM(AttendType, Invalid, NormalAttend, NewbieAttend, ReturnAttend, EventAttend, Continuous, NewbieAttend2,
     ReturnAttend2, Consecutive)
ENUM(SpecialAttendType, None, Newbie, Return)
ENUM(AttandanceRewardGrade, Normal, Special)
ENUM(DailyGiftState, None, Achievemnt, Recieved)

// Events, rewards, boards and bans.
ENUM(EventType, None = -1, Normal = 0, Special = 1, Limited = 2, Tutorial = 3, Dummy = 4)
ENUM(EventFilterType, EnemyLevel, Reward, Max)
ENUM(RewardType, Normal, UserLev, Vip, AvgUnitLev)
ENUM_DESCRIPTIONS(RewardType, "일반", "군주랭크", "VIP등급", "평균유닛Lv")
ENUM(BoardType, Unit = 1, Treasure = 2)
ENUM(BanContentsType, Board, Chat)

}  // namespace EnumData
