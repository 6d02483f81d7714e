// Gifts for days of attendance, for coming back, and for a growing rank.
#pragma once

#include <string_view>

#include "core/enums/shops.h"

struct DailyGift;
struct RankUpGiftReward;

namespace Util {

const DailyGift* GetDailyGift(int day, EnumData::AttendType attendType);
// The gift for the days in a row that the player has reached, or else the next one that wasn't received.
const DailyGift* GetNextConsecutiveDailyGift();
EnumData::AttendType GetAttendTypeBySpecialAttendType(EnumData::SpecialAttendType type);
int GetAbsenceDays(std::string_view yyyymmdd);  // days since that date; never below 0

const RankUpGiftReward* GetRankupGiftReward(int rankUpGiftId);  // the gift's reward in this build's country

}  // namespace Util
