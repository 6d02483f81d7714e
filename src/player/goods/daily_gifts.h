// Gifts for days of attendance, for coming back, and for a growing rank.
#pragma once

#include <string_view>

#include "core/enums/shops.h"

struct DailyGift;
struct RankUpGiftReward;

namespace Util {

const DailyGift* GetDailyGift(int day, EnumData::AttendType attendType);
// For days in a row: that of the day that the player has reached, or else the next that wasn't received.
const DailyGift* GetNextConsecutiveDailyGift();
EnumData::AttendType GetAttendTypeBySpecialAttendType(EnumData::SpecialAttendType type);
int GetAbsenceDays(std::string_view yyyymmdd);  // since that day; never below 0

const RankUpGiftReward* GetRankupGiftReward(int rankUpGiftId);  // as this build's country has it

}  // namespace Util
