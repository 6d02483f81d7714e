/*
 * Keeps the player's daily records and works out what is left of the daily allowances. The
 * questions go through Used, which reads one count from the record with the greatest serial, and
 * Left takes that count off a feature's limit. When the player's own record changes, Deserialize
 * sets up a timer, whose check asks the server for a new record once the day is over.
 */
#include "player/user_daily_counts.h"

#include "core/central_timer.h"
#include "core/client_const.h"
#include "core/features.h"
#include "core/game_time.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "player/user_data.h"

PLAYER_PART(UserDailyCounts)

void UserDailyCount::Read(const JsonObject& json) {
    json.Read("user_id", userId);
    json.Read("yyyymmdd", yyyymmdd);
    json.Read("login_count", loginCount);
    json.Read("consequent", consequent);
    json.Read("free_undo", freeUndo);
    json.Read("free_fastforward", freeFastforward);
    json.Read("general_shop_reset", generalShopReset);
    json.Read("vip_shop_reset", vipShopReset);
    json.Read("auto_clear_instance", autoClearInstance);
    json.Read("mission_reset_count", missionResetCount);
    json.Read("free_enhance_count", freeEnhanceCount);
    json.Read("free_change_passive_count", freeChangePassiveCount);
}

void UserDailyCounts::Deserialize(const JsonObject& myData) {
    if (!Merge(myData)) return;
    deserializeCallback.Raise();
    const Pointer& newest = GetLastOne();
    // Another player's record must not start the timer.
    if (!newest || newest->userId != Mine().info->uid) return;
    const CentralTimer::Callback check = {this, &UserDailyCounts::TimerFuncDailyCheck};
    // The old timer goes first, so that repeated replies don't pile up checks.
    CentralTimer::instance().RemoveTimer(check);
    CentralTimer::instance().AddTimer(15, check);
}
void UserDailyCounts::TimerFuncDailyCheck() {
    // Without a record there is no day to wait for, so the request goes out at once. Otherwise it
    // waits until the record's day has ended.
    if (const Pointer& newest = GetLastOne()) {
        const DateTime end = Util::GetDateTime(newest->yyyymmdd) + TimeSpan::FromDays(1);
        if (newest->userId != Mine().info->uid || ServerTime::Now().ToUniversalTime() <= end) return;
    }
    HttpRequest::Send("/user/getDailyCount", {});
}

const UserDailyCounts::Pointer& UserDailyCounts::GetLastOne() const {
    // With no records the serial stays 0, and the lookup gives the null that callers must test
    // for.
    std::uint64_t newest = 0;
    for (const auto& [srl, count] : byKey()) newest = std::max(newest, srl);
    return (*this)[newest];
}
int UserDailyCounts::Used(int UserDailyCount::*count) const {
    const Pointer& newest = GetLastOne();
    return newest ? (*newest).*count : 0;
}
int UserDailyCounts::Left(const char* feature, int UserDailyCount::*count) const {
    // A limit can be lower than what was already used: 3 allowed and 5 used give 0, not -2.
    return std::max(0, Features::Manager::GetValue(feature) - Used(count));
}

int UserDailyCounts::GetFreeFastForwardCount() const {
    // The text is the feature's key, so it must stay exactly as it is.
    return Left("쾌속진행(한도)", &UserDailyCount::freeFastforward);
}
int UserDailyCounts::GetFreeUndoCount() const { return Left("한수무르기(무료)", &UserDailyCount::freeUndo); }
int UserDailyCounts::GetFreeEnhanceCount() const {
    return Left("무료 보물 강화", &UserDailyCount::freeEnhanceCount);
}
int UserDailyCounts::GetFreeChangePassiveCount() const {
    return Left("무료 강화 효과 부여", &UserDailyCount::freeChangePassiveCount);
}
int UserDailyCounts::GetMaxAutoClearInstanceCount() const { return Features::Manager::GetValue("무료토벌"); }
int UserDailyCounts::GetRemainedCommonMissionResetCount() const {
    // Without a record no reset is offered, unlike the counts from Left, which then give the full
    // limit.
    if (empty()) return 0;
    return std::max(0,
                    ClientConst::MAX_COMMON_MISSION_RESET_COUNT - Used(&UserDailyCount::missionResetCount));
}

int UserDailyCounts::GetCurrentRefreshCount(EnumData::ShopMode shopMode) const {
    if (shopMode == EnumData::ShopMode::TRADE) return Used(&UserDailyCount::generalShopReset);
    // Shop modes other than these two have no counter and give 0.
    return shopMode == EnumData::ShopMode::VIP ? Used(&UserDailyCount::vipShopReset) : 0;
}
int UserDailyCounts::GetConsequenceAttendanceSeqNum() const {
    if (empty()) return -1;
    // The last day of a round has the remainder 0 and becomes 7: day 14 gives 7, day 15 gives 1.
    const int day = Used(&UserDailyCount::consequent) % 7;
    return day == 0 ? 7 : day;
}
