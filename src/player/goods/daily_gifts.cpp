/*
 * Looks up gift rows by day, attendance type or country, and counts the days a player was away.
 * The lookups return pointers into the tables, or null when no row fits.
 */
#include "player/goods/daily_gifts.h"

#include "core/build.h"
#include "core/game_time.h"
#include "data/tables/rewards.h"
#include "net/server_time.h"
#include "player/goods/user_daily_gift_historys.h"
#include "player/my_user_data.h"

using EnumData::AttendType;

const DailyGift* Util::GetDailyGift(int day, AttendType attendType) {
    return Rows<DailyGift>().First(
        [&](const DailyGift& gift) { return gift.giftType == ToInt(attendType) && gift.day == day; });
}
const DailyGift* Util::GetNextConsecutiveDailyGift() {
    const MyUserData& mine = Mine();
    const int reached = mine.info->consecutiveAttendSeq;
    // The gift of the reached day is returned even when it was received; the history is asked only
    // about later days.
    if (const DailyGift* const gift = GetDailyGift(reached, AttendType::Consecutive)) return gift;
    const DailyGift* next = nullptr;
    // The rows needn't be sorted: with 3 reached and days 10, 7 and 5 still open, 5 wins.
    for (const DailyGift& gift : Rows<DailyGift>())
        if (gift.giftType == ToInt(AttendType::Consecutive) && gift.day > reached &&
            (!next || gift.day < next->day) && !mine.dailyGiftHistorys->Contain(gift.id))
            next = &gift;
    return next;
}
AttendType Util::GetAttendTypeBySpecialAttendType(EnumData::SpecialAttendType type) {
    return type == EnumData::SpecialAttendType::Newbie   ? AttendType::NewbieAttend2
           : type == EnumData::SpecialAttendType::Return ? AttendType::ReturnAttend2
                                                         : AttendType::Invalid;
}
int Util::GetAbsenceDays(std::string_view yyyymmdd) {
    // Both times go through GetGMTTime before they are subtracted. A started day doesn't count,
    // and a date in the future gives 0.
    const TimeSpan absence = GetGMTTime(ServerTime::Now()) - GetGMTTime(GetDateTime(yyyymmdd));
    return std::max(0, static_cast<int>(absence.totalDays()));
}

const RankUpGiftReward* Util::GetRankupGiftReward(int rankUpGiftId) {
    return Rows<RankUpGiftReward>().First([&](const RankUpGiftReward& row) {
        return row.rankupgiftid == rankUpGiftId && OpenedContentByCountryCode(row.country);
    });
}
