// Notices that the device shows at their time, even while the game doesn't run. A notice is scheduled anew
// whenever its time may have changed, and never for the night.
#include "core/rounding.h"
#include "core/texts/localization.h"
#include "core/texts/localized_text.h"
#include "data/tables/towns.h"
#include "modes/world_boss/worldboss_data_set.h"
#include "net/http_request.h"
#include "net/login_steps.h"
#include "net/platform.h"
#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "player/goods/user_boxes.h"
#include "player/land/user_towns.h"
#include "player/missions/raid_util.h"
#include "player/missions/user_instance_expedition.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "ui/popups/panel_popup_center_text.h"

namespace {

using EnumData::GoodsType;
using EnumData::TownBuildingType;

// The time until the last store of the player's castles is full; not above zero when all are.
TimeSpan TimeToFullStores() {
    // Each kind of goods is paired with the building whose TownFunction row tells how fast it is
    // produced: type 4 for food, type 3 for silver.
    constexpr std::pair<GoodsType, TownBuildingType> produced[] = {{GoodsType::Food, TownBuildingType{4}},
                                                                   {GoodsType::Silver, TownBuildingType{3}}};
    // It stays zero when the player has no castle or no plant that produces, and Schedule takes
    // that as nothing to announce.
    int seconds = 0;
    for (const auto& town : *Mine().towns) {
        if (!town->IsOwnCastle()) continue;
        for (const auto& [goods, plant] : produced) {
            // A building without a row, or one that yields nothing, never fills its store.
            // Skipping it also keeps the division below from dividing by zero.
            const TownFunction* const function = Rows<TownFunction>()[town->GetFunctionId(plant)];
            if (!function || function->resultValue <= 0) continue;
            const auto missing =
                static_cast<float>(town->GetTownStorageMax(goods) - town->GetHarvestAmount(goods));
            // resultValue counts goods per hour. With 600 missing at 1200 an hour, a store needs
            // 600 / (1200 / 3600) = 1800 seconds. The maximum is kept because the notice speaks of
            // all stores, so the slowest one decides.
            seconds =
                std::max(seconds, RoundToInt(missing / (static_cast<float>(function->resultValue) / 3600)));
        }
    }
    return TimeSpan::FromSeconds(seconds);
}
// The difference drops to zero or below once the box can be opened, and Schedule then sets no
// notice.
TimeSpan TimeToFreeBox() { return Util::GetTreasureBoxRemainTime() - ServerTime::Now(); }
TimeSpan TimeOfExpedition() { return Mine().instanceExpedition->GetExpeditionRemainTime(); }
// The time until the morning of the last day on which merits buy something.
TimeSpan TimeToLastDayOfMerits() {
    const WorldBossServerSeason* const season = BossTrial().Season();
    if (!season) return {};
    // The minute past eight leaves a margin to the hour check in Schedule, which refuses a time of
    // 7:59.
    const TimeSpan morning = TimeSpan::FromMinutes(8 * 60 + 1);  // where the player is
    // Taking the morning off before cutting to the date picks the last 8:01 that isn't after the
    // end. A season ending on the 10th at 20:00 gives the 10th, one ending on the 10th at 5:00
    // gives the 9th.
    const DateTime lastDay = (season->endDate.ToLocalTime() - morning).date();
    return lastDay + morning - ServerTime::Now().ToLocalTime();
}

// GetTime returns a span counted from now, not a point in time; zero or less means that there is
// nothing to schedule.
struct Notice {
    ZorvikPushType type;
    const char* text;
    Preference<bool> UserOptions::*option;
    TimeSpan (*GetTime)();
};
// The position of a row is the index given to Schedule, so Schedule<0> is the harvest and
// Schedule<3> the merits. Inserting or reordering rows means changing those calls too.
constexpr Notice notices[] = {
    {ZorvikPushType::HARVEST_FULL, "군주님! 거점의 모든 창고가 가득 찼습니다.", &UserOptions::taxMaxNoti,
     TimeToFullStores},
    {ZorvikPushType::FREE_TREASUREBOX_AVAILABLE, "군주님! 보물 상자가 수령 준비되었습니다.",
     &UserOptions::freeTreasureBoxNoti, TimeToFreeBox},
    {ZorvikPushType::INSTANCE_EXPEDITION_COMPLETE, "군주님! 사건 원정이 완료되었습니다! 전리품을 수령하세요.",
     &UserOptions::instanceExpeditionNoti, TimeOfExpedition},
    {ZorvikPushType::WORLDBOSS_REWARD_END, "군주님! 논공행상이 오늘 종료됩니다! (남은 무훈은 소멸됩니다.)",
     &UserOptions::worldBossRewardEndNoti, TimeToLastDayOfMerits},
};

// With the index as a template argument, each notice gets a plain function without parameters,
// which can be added to an event and later removed again by its address.
template <int index>
void Schedule() {
    const Notice& notice = notices[index];
    const UserOptions& options = UserOptions::instance();
    if (!options.allNoti || !(options.*notice.option)) return;
    // The old notice goes before the new time is looked at. Otherwise one set earlier would still
    // appear at its outdated time when the checks below return early.
    PluginManager::CancelLocalPush(notice.type);
    const TimeSpan span = notice.GetTime();
    if (span <= TimeSpan()) return;
    const DateTime time = DateTime::Now() + span;
    // Hours 8 to 20 pass, so 20:59 is still announced, while 21:00 and 7:59 are not. A notice for
    // the night isn't moved to the morning; it is left out until something calls Schedule again.
    if (time.hour() > 20 || time.hour() < 8) return;
    const json::object when{{"year", time.year()}, {"month", time.month()},   {"day", time.day()},
                            {"hour", time.hour()}, {"minute", time.minute()}, {"sec", time.second()}};
    Platform::instance().Call("dispatchLocalPush", {json::object{{"notificationID", ToInt(notice.type)},
                                                                 {"message", Localization::Get(notice.text)},
                                                                 {"meta", ""},
                                                                 {"time", when},
                                                                 {"pushType", 0},
                                                                 {"badgeNumber", 0},
                                                                 {"groupID", ""}}});
}

// A player who hasn't fought has no merits to be reminded of.
void ScheduleMerits() {
    if (BossTrial().HasFought()) Schedule<3>();
}

// ---- Notices that arrive while the game runs: short texts on the screen, one after the other

// Texts by ZorvikPushType. Some name a boss.
constexpr const char* receivedTexts[] = {"",
                                         "거점의 모든 창고가 가득 찼습니다.",
                                         "보물 상자가 수령 준비되었습니다.",
                                         "중립 거점이 함락되었습니다!",
                                         "각성 {0}이 강림하였습니다.",
                                         "각성 {0} 토벌 성공 보상품이 도착하였습니다.",
                                         "각성 {0} 토벌 실패 보상품이 도착하였습니다.",
                                         "거점이 함락되었습니다! 빼앗긴 거점을 되찾을 명령을 내려주세요!",
                                         "사건 원정이 완료되었습니다.",
                                         "제물을 공납하여 참가권을 획득하세요!",
                                         "토벌에 동참하여 무훈을 획득하세요!",
                                         "논공행상에서 물품을 구입할 수 있습니다!",
                                         "논공행상에 오늘 종료됩니다! (남은 무훈은 소멸됩니다.)"};

// The end of the chain of received notices, for which the next one has to wait.
engine::RoutineHandle lastReceived;

// Each routine first waits for the one before it and then holds its own text for the full
// duration, so three notices arriving together take 4.5 seconds. The text is taken by value
// because the coroutine outlives the call that started it.
engine::Routine ShowReceived(LocalizedText text, engine::RoutineHandle before) {
    constexpr float duration = 1.5f;
    co_await before;
    PanelPopupCenterText::Show(text, duration);
    co_await engine::Seconds(duration);
}
// A notice reads {"notificationID": …, "message": …, "meta": …}; "meta" is the kind of raid.
void OnReceivePush(const std::string& told) {
    const json::value push = ParseJson(told);
    const JsonObject notice(push);
    const int id = notice.Get("notificationID", 0);
    // A missing id reads as 0 and is refused together with the empty text at that index. The
    // message only has to be present; what is shown comes from receivedTexts.
    if (notice.Get("message", "").empty() || id <= 0 || id >= std::ssize(receivedTexts)) return;
    const auto raid = text::Parse<int>(notice.Get("meta", ""));
    const bool isOfRaid =
        id >= ToInt(ZorvikPushType::RAIDAWAKEN_SUMMONED) && id <= ToInt(ZorvikPushType::RAIDAWAKEN_FAILED);
    // The texts about raids contain {0}, which can't be filled without knowing the boss. Other
    // notices may come with an empty meta, as those from Schedule do.
    if (isOfRaid && !raid) return;
    LocalizedText text = receivedTexts[id];
    if (isOfRaid)
        text = {receivedTexts[id], LocalizedText(Util::GetRaidBossNameByType(Util::RaidType{*raid})).Build()};
    // The new routine is given the old handle before the assignment replaces it, which links the
    // notices in order of arrival.
    lastReceived = HttpRequest::instance().StartRoutine(ShowReceived(std::move(text), lastReceived));
}

// Initializing this constant registers the step; the function itself runs later, when the login
// steps are carried out.
const bool schedules = Steps<LoginStep>::Fill(LoginStep::scheduleNotices, [] {
    HttpRequest& requests = HttpRequest::instance();
    const HttpRequest::ResponseCallback onHarvest = [](const Reply&) { Schedule<0>(); };
    for (const char* const path :
         {"/town/openTown", "/town/occupyTown", "/town/harvestTown", "/town/harvestAllTowns",
          "/town/upgradeBuilding", "/town/changeMayor", "/town/upgradeTownBuildings"}) {
        // The step can run again after another login. Removing the listener first keeps it from
        // being entered twice and from scheduling twice per reply; the events below are treated
        // alike.
        requests.RemoveResponseHandler(path, onHarvest);
        requests.AddResponseHandler(path, onHarvest);
    }
    Platform::instance().listeners["OnReceivePush"] = OnReceivePush;
    const MyUserData& mine = Mine();
    for (const auto& [event, schedule] : {std::pair{&mine.treasureBoxes->deserializeCallback, &Schedule<1>},
                                          std::pair{&mine.instanceExpedition->updateCallback, &Schedule<2>},
                                          std::pair{&BossTrial().deserializeCallback, &ScheduleMerits}}) {
        event->Remove(schedule);
        event->Add(schedule);
        schedule();  // the login has told of these things before anybody listened
    }
    Schedule<0>();
});

}  // namespace
