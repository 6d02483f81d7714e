// Notices that the device shows when their time has come, though the game doesn't run. Each is set anew
// whenever what it waits for may have changed; nobody is woken at night.
#include "core/localization.h"
#include "core/rounding.h"
#include "data/permanent_data.h"
#include "data/tables/towns.h"
#include "engine/log.h"
#include "net/http_request.h"
#include "net/login_steps.h"
#include "net/platform.h"
#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "player/user_boxes.h"
#include "player/user_instance_expedition.h"
#include "player/user_options.h"
#include "player/user_towns.h"

namespace {

using EnumData::GoodsType;
using EnumData::TownBuildingType;

// Until the last store of the player's castles is full; not above zero when all are.
TimeSpan TimeToFullStores() {
    constexpr std::pair<GoodsType, TownBuildingType> produced[] = {{GoodsType::Food, TownBuildingType{4}},
                                                                   {GoodsType::Silver, TownBuildingType{3}}};
    int seconds = 0;
    for (const auto& town : *MyUserData::instance().towns) {
        if (!town->IsOwnCastle()) continue;
        for (const auto& [goods, plant] : produced) {
            const TownFunction* const function =
                PermanentData::instance().townFunctions[town->GetFunctionId(plant)];
            if (!function || function->resultValue <= 0) continue;
            const auto missing =
                static_cast<float>(town->GetTownStorageMax(goods) - town->GetHarvestAmount(goods));
            seconds =
                std::max(seconds, RoundToInt(missing / (static_cast<float>(function->resultValue) / 3600)));
        }
    }
    return TimeSpan::FromSeconds(seconds);
}
TimeSpan TimeToFreeBox() { return Util::GetTreasureBoxRemainTime() - ServerTime::Now(); }
TimeSpan TimeOfExpedition() { return MyUserData::instance().instanceExpedition->GetExpeditionRemainTime(); }

struct Notice {
    ZorvikPushType type;
    const char* text;
    Preference<bool> UserOptions::*option;
    TimeSpan (*GetTime)();
};
constexpr Notice notices[] = {
    {ZorvikPushType::HARVEST_FULL, "군주님! 거점의 모든 창고가 가득 찼습니다.", &UserOptions::taxMaxNoti,
     TimeToFullStores},
    {ZorvikPushType::FREE_TREASUREBOX_AVAILABLE, "군주님! 보물 상자가 수령 준비되었습니다.",
     &UserOptions::freeTreasureBoxNoti, TimeToFreeBox},
    {ZorvikPushType::INSTANCE_EXPEDITION_COMPLETE, "군주님! 사건 원정이 완료되었습니다! 전리품을 수령하세요.",
     &UserOptions::instanceExpeditionNoti, TimeOfExpedition},
};

template <int index>
void Schedule() {
    const Notice& notice = notices[index];
    if (!(UserOptions::instance().*notice.option)) return;
    PluginManager::CancelLocalPush(notice.type);
    const TimeSpan span = notice.GetTime();
    if (span <= TimeSpan()) return;
    const DateTime time = DateTime::Now() + span;
    if (time.hour() > 20 || time.hour() < 8) return;
    Platform::instance().Call("sendLocalPush", {json::object{{"notificationID", ToInt(notice.type)},
                                                             {"message", Localization::Get(notice.text)},
                                                             {"meta", ""},
                                                             {"time", time.ToString("yyyy-MM-dd HH:mm:ss")},
                                                             {"pushType", 0}}});
}

const bool schedules = Steps<LoginStep>::Fill(LoginStep::scheduleNotices, [] {
    HttpRequest& requests = HttpRequest::instance();
    const HttpRequest::ResponseCallback onHarvest = [](const Reply&) { Schedule<0>(); };
    for (const char* const path :
         {"/town/openTown", "/town/occupyTown", "/town/harvestTown", "/town/harvestAllTowns",
          "/town/upgradeBuilding", "/town/changeMayor", "/town/upgradeTownBuildings"}) {
        requests.RemoveResponseHandler(path, onHarvest);
        requests.AddResponseHandler(path, onHarvest);
    }
    const MyUserData& mine = MyUserData::instance();
    for (const auto& [event, schedule] :
         {std::pair{&mine.treasureBoxes->deserializeCallback, &Schedule<1>},
          std::pair{&mine.instanceExpedition->updateCallback, &Schedule<2>}}) {
        event->Remove(schedule);
        event->Add(schedule);
    }
});

}  // namespace
