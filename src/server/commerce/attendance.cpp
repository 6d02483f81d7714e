// Gifts for days on which players come, on the local game server.
#include "server/commerce/attendance.h"

#include "core/client_const.h"
#include "core/texts/languages.h"
#include "data/tables/rewards.h"
#include "player/goods/daily_gifts.h"
#include "player/goods/goods.h"
#include "server/goods.h"
#include "server/land/missions.h"
#include "server/land/towns.h"
#include "server/people/mail.h"

namespace {

using EnumData::AttendType;

std::string TextOf(DateTime day) { return day.ToString("yyyyMMdd"); }
std::string TextOf(const json::object& user, const char* member) { return JsonObject(user).Get(member, ""); }

const DailyGift* FindGift(std::int64_t type, std::int64_t day, int eventId = 0) {
    return Rows<DailyGift>().First([=](const DailyGift& gift) {
        return gift.giftType == type && gift.day == day && gift.eventdailygift == eventId;
    });
}
json::object DrawGift(Call& call, const DailyGift& gift) {
    const auto country = static_cast<std::size_t>(Util::GetCountryCodeIndex());
    return DrawReward(call.world, call.player, EnumData::RewardType{gift.type[country]},
                      gift.reward[country]);
}
void SendGift(Call& call, const char* title, json::object drawn) {
    SendMail(call.world, call.player,
             {{"type", mailOfTheGame},
              {"title", title},
              {"message", "꾸준히 찾아 주셔서 고맙습니다."},
              {"rewards", std::move(drawn)}});
}
// Nobody is asked to choose when the day's gift comes, but whoever opens a letter is.
void GiveGift(Call& call, const DailyGift* gift) {
    if (!gift) return;
    json::object drawn = DrawGift(call, *gift), rewards;
    if (HasChoice(drawn)) return SendGift(call, "출석 보상", std::move(drawn));
    GiveDrawn(call, drawn, rewards);
}

// ---- Days in a row: a missed one stops the count until the player has decided

void ReachMilestones(Call& call) {
    const std::int64_t days = NumberOf(call.player.user(), "consecutive_attend_seq");
    ServerRecords& histories = call.player["dailyGiftHistorys"];
    for (const DailyGift& gift : Rows<DailyGift>())
        if (gift.giftType == ToInt(AttendType::Consecutive) && gift.day <= days &&
            !histories.First("daily_gift_id", gift.id))
            histories.Add(
                {{"daily_gift_id", gift.id}, {"state", ToInt(EnumData::DailyGiftState::Achievemnt)}});
}
void SetDaysInARow(Call& call, std::int64_t days) {
    json::object& user = call.player.ChangeUser();
    user["consecutive_attend_seq"] = days;
    user["consecutive_attend_date"] = TextOf(call.world.Now());
    ReachMilestones(call);
}
// The days that were missed since the last visit; today doesn't count.
int MissedDays(Call& call) {
    const auto last = DateTime::ParseExact(TextOf(call.player.user(), "consecutive_attend_date"), "yyyyMMdd");
    return last ? std::max(0, static_cast<int>((call.world.Now().date() - *last).totalDays()) - 1) : 0;
}

// The gold that a gift brings; one of other goods counts as much as a large one of gold.
int WorthOf(Call& call, const DailyGift& gift) {
    const json::object drawn = DrawGift(call, gift);
    int gold = 0;
    for (const JsonObject good : JsonObject(drawn).Array("goods"))
        if (Util::IsGoldGoodsType(good.Get("goodsType", EnumData::GoodsType::None)))
            gold += good.Get("amount", 0);
    return gold > 0 ? gold : 1000;
}
// Whether the days in a row are worth more than the missed ones cost. They are a part of the way to every
// gift that is still to come, and worth as large a part of it.
bool IsWorthContinuing(Call& call, int missed) {
    const std::int64_t days = NumberOf(call.player.user(), "consecutive_attend_seq");
    std::int64_t worth = 0;
    for (const DailyGift& gift : Rows<DailyGift>())
        if (gift.giftType == ToInt(AttendType::Consecutive) && gift.day > days &&
            !call.player["dailyGiftHistorys"].First("daily_gift_id", gift.id))
            worth += WorthOf(call, gift) * days / gift.day;
    return worth > missed * ClientConst::attendanceContinueCostPerDay;
}
void ContinueDays(Call& call) {
    const int missed = MissedDays(call);
    Require(missed > 0, "no day was missed");
    Pay(call.player, EnumData::GoodsType::Gold, missed * ClientConst::attendanceContinueCostPerDay);
    SetDaysInARow(call, NumberOf(call.player.user(), "consecutive_attend_seq") + missed + 1);
}
void RestartDays(Call& call) {
    Require(MissedDays(call) > 0, "no day was missed");
    SetDaysInARow(call, 1);
}

void GetMilestone(Call& call) {
    const DailyGift* const gift = Rows<DailyGift>()[call.arguments.Get("daily_gift_id", 0)];
    ServerRecords& histories = call.player["dailyGiftHistorys"];
    const json::object* const reached = gift ? histories.First("daily_gift_id", gift->id) : nullptr;
    Require(reached && NumberOf(*reached, "state") == ToInt(EnumData::DailyGiftState::Achievemnt),
            "nothing to receive");
    histories.Change(histories.KeyOf(*reached))["state"] = ToInt(EnumData::DailyGiftState::Recieved);
    SendGift(call, "연속 출석 보상", DrawGift(call, *gift));
}

// ---- Calendars

// Gives the next day's gift of a sequence that begins anew after its last day.
void TakeNextDay(Call& call, const char* sequence, std::int64_t type) {
    json::object& user = call.player.ChangeUser();
    const std::int64_t next = NumberOf(user, sequence) + 1;
    user[sequence] = FindGift(type, next) ? next : 1;
    GiveGift(call, FindGift(type, NumberOf(user, sequence)));
}

void GetAttendReward(Call& call) {
    json::object& user = call.player.ChangeUser();
    const std::string today = TextOf(call.world.Now());
    Require(TextOf(user, "last_attend_date") != today, "already received");
    user["last_attend_date"] = today;
    auto calendar =
        TextOf(user, "attend_type") == "return" ? AttendType::ReturnAttend : AttendType::NormalAttend;
    if (calendar == AttendType::ReturnAttend &&
        !FindGift(ToInt(calendar), NumberOf(user, "attend_seq") + 1)) {
        calendar = AttendType::NormalAttend;  // the welcome is over
        user["attend_type"] = "normal";
        user["attend_seq"] = NumberOf(call.player["_calendar"].ChangeOrAdd(1), "day");
    }
    TakeNextDay(call, "attend_seq", ToInt(calendar));
    GiveGift(call, FindGift(ToInt(AttendType::Continuous),
                            (NumberOf(CountsOfToday(call), "consequent") - 1) % 7 + 1));
    const std::int64_t daysInARow = NumberOf(user, "consecutive_attend_seq");
    if (const int missed = MissedDays(call); daysInARow == 0 || missed == 0)
        SetDaysInARow(call, daysInARow + 1);
    else if (!IsWorthContinuing(call, missed))
        SetDaysInARow(call, 1);

    const auto special = static_cast<EnumData::SpecialAttendType>(NumberOf(user, "special_attend_type"));
    const std::int64_t type = ToInt(Util::GetAttendTypeBySpecialAttendType(special));
    const std::int64_t next = NumberOf(user, "special_attend_seq") + 1;
    if (FindGift(type, next))
        TakeNextDay(call, "special_attend_seq", type);
    else
        user["special_attend_type"] = 0;  // the sequence has ended
}

// Greets a player who has been away for long. The days in a row begin anew, so that the first words aren't
// about the price of those that were missed, and the ordinary calendar waits until the welcome's is over. The
// gift of the day, which comes next, ends the absence; a client that couldn't ask for it greets again, and is
// given nothing new.
void ChangeUserType(Call& call) {
    json::object& user = call.player.ChangeUser();
    const TimeSpan absence = TimeSpan::FromDays(ClientConst::CheckReturnUserConditionDays);
    const DateTime now = call.world.Now();
    if (now.date() - JsonObject(user).Get("return_date", DateTime::MinValue).date() < absence) return;
    const std::string never = "19000101", last = TextOf(user, "last_attend_date");
    const auto lastDay = DateTime::ParseExact(last, "yyyyMMdd");
    Require(lastDay && last != never && now - *lastDay >= absence, "not away");
    if (TextOf(user, "attend_type") != "return")
        call.player["_calendar"].ChangeOrAdd(1)["day"] = NumberOf(user, "attend_seq");
    user["attend_type"] = "return";
    user["consecutive_attend_date"] = TextOf(now);
    user["special_attend_type"] = ToInt(EnumData::SpecialAttendType::Return);
    SetAll(user, {"attend_seq", "special_attend_seq", "consecutive_attend_seq"}, 0);
    user["return_date"] = DateOf(call.world.Now());
    OpenMissionsOfReturn(call.world, call.player);
}

void GetEventAttendReward(Call& call) {
    json::object& user = call.player.ChangeUser();
    const DateTime now = call.world.Now();
    Require(TextOf(user, "event_attend_date") != TextOf(now), "already received");
    const EventDailyGift* const event = Rows<EventDailyGift>().First([&](const EventDailyGift& row) {
        const auto begin = DateTime::Parse(row.startdate), end = DateTime::Parse(row.enddate);
        return begin && end && *begin < now && now < *end;
    });
    Require(event, "no event");
    const std::int64_t day =
        NumberOf(user, "event_attend_id") == event->id ? NumberOf(user, "event_attend_seq") + 1 : 1;
    const DailyGift* const gift = FindGift(ToInt(AttendType::EventAttend), day, event->id);
    Require(gift, "all were received");
    user["event_attend_id"] = event->id;
    user["event_attend_seq"] = day;
    user["event_attend_date"] = TextOf(now);
    GiveGift(call, gift);
}

const Serves attendance({{"/user/getAttendReward", GetAttendReward},
                         {"/user/changeUserType", ChangeUserType},
                         {"/user/continueConsecutiveAttend", ContinueDays},
                         {"/user/restartConsecutiveAttend", RestartDays},
                         {"/user/getConsecutiveAttendReward", GetMilestone},
                         {"/user/getEventAttendReward", GetEventAttendReward}});

}  // namespace

void BeginAttendance(World& world, Holder& player) {
    json::object& user = player.ChangeUser();
    SetAll(user, {"last_attend_date", "event_attend_date"}, "19000101");
    user["consecutive_attend_date"] = TextOf(world.Now());  // no day was missed
    user["special_attend_type"] = ToInt(EnumData::SpecialAttendType::Newbie);
}
void SkipTodaysGifts(World& world, Holder& player) {
    SetAll(player.ChangeUser(), {"last_attend_date", "event_attend_date"}, TextOf(world.Now()));
}
void MendAttendance(Holder& player) {
    const json::value* const kind = player.user().if_contains("attend_type");
    if (kind && !kind->is_string()) player.ChangeUser()["attend_type"] = "return";
}
