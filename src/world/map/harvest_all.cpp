// Taxing all of the player's towns at once, and the wait until that is possible again.

#include "core/features.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "player/land/user_towns.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "player/user_options.h"
#include "ui/popups/panel_popup_center_text.h"
#include "world/map/world_map_control_flow.h"
#include "world/map/world_map_controller.h"

using EnumData::GoodsType;

namespace {

// The setting keeps the time of the last harvest: its ticks in the lower bits, its kind above them.
constexpr const char* harvestTimeKey = "HarvestTime";
// Ticks must fit into bits 0 to 61. A kind of 2 sets bit 63, so the stored number can be negative;
// it is written and read as signed for that reason.
constexpr int kindShift = 62;

void KeepHarvestTime(DateTime time) {
    const auto packed = static_cast<std::uint64_t>(time.ticks()) | static_cast<std::uint64_t>(time.kind())
                                                                       << kindShift;
    engine::Stored().SetText(harvestTimeKey, std::to_string(static_cast<std::int64_t>(packed)));
}
DateTime LastHarvestTime() {
    const std::string text = engine::Stored().GetText(harvestTimeKey, "0");
    // A missing or unreadable setting gives 0, the earliest time, so a first harvest need not
    // wait. The mask below drops the kind.
    const auto packed = static_cast<std::uint64_t>(text::Parse<std::int64_t>(text).value_or(0));
    return DateTime(static_cast<std::int64_t>(packed & ((std::uint64_t{1} << kindShift) - 1)));
}

}  // namespace

// A result of 1 or more is the number of seconds left; 0 or less allows a harvest. With an
// interval of 600, 45.7 seconds passed give 555 and 700 give -100. A small step back of the clock
// is tolerated: -30.5 gives 630, but below -60 the wait is dropped.
int WorldMapControlFlow::GetHarvestWaitTime() {
    constexpr double inaccuracy = 60;  // seconds by which the client's idea of the server's time can jump
    const double passed = (ServerTime::Now() - LastHarvestTime()).totalSeconds();
    if (passed < -inaccuracy) return 0;  // the clock was put back after the last harvest
    const double most = std::numeric_limits<int>::max();
    // Without a stored time the seconds passed can exceed an int, so the value is limited before
    // the cast, which would otherwise be undefined.
    return static_cast<int>(std::max(UserOptions::instance().harvestAllInterval - std::trunc(passed), -most));
}

std::vector<int> WorldMapControlFlow::GetHarvestAvailableTownIds(sortType order, bool isDescending,
                                                                 bool harvestFood, bool harvestSilver) {
    const MyUserData& player = Mine();
    // Only when both stores are full is there nothing to gain; with room for one of them the towns
    // are still listed.
    if (player.info->food() >= player.GetUserMaxFood() && player.info->silver() >= player.GetUserMaxSilver())
        return {};
    std::vector<int> ids;
    for (const auto& town : GetSortedTownList(order, isDescending)) {
        // One wanted good with something to collect is enough. Towns under attack are left out,
        // and the sorted order is kept.
        const bool isReady = (harvestFood && town->GetHarvestAmount(GoodsType::Food) > 0) ||
                             (harvestSilver && town->GetHarvestAmount(GoodsType::Silver) > 0);
        if (isReady && !town->isUnderAttack()) ids.push_back(town->id);
    }
    return ids;
}

engine::RoutineOf<bool> WorldMapControlFlow::HarvestAll(sortType order, bool isDescending) {
    // The sums are cleared before any early return, so that a caller does not read those of the
    // previous harvest after a refusal.
    instance().sumFood = instance().sumSilver = 0;
    if (const int wait = GetHarvestWaitTime(); wait >= 1) {
        PanelPopupCenterText::Show({"{0}초 뒤 다시 징세하실 수 있습니다.", wait},
                                   PanelPopupCenterText::toRead);
        co_return false;
    }
    const std::vector<int> ids = GetHarvestAvailableTownIds(order, isDescending, true, true);
    if (ids.empty()) {
        PanelPopupCenterText::Show("징세 가능한 거점이 없습니다.", PanelPopupCenterText::toRead);
        co_return false;
    }
    // The wait is checked only in this overload; the one called here checks whether the feature is
    // open.
    co_return co_await HarvestAll(ids);
}

// The ids are taken by value because the routine is suspended during the request and a caller's
// list could be gone by then.
engine::RoutineOf<bool> WorldMapControlFlow::HarvestAll(std::vector<int> townIds) {
    constexpr const char* feature = "전체징수";
    if (!Features::Manager::IsEnabled(feature)) {
        PanelPopupCenterText::Show(Features::Manager::GetLockedMessage(feature),
                                   PanelPopupCenterText::toRead);
        co_return false;
    }
    instance().sumFood = instance().sumSilver = 0;
    const Reply reply = co_await HttpRequest::SendAndWait("/town/harvestAllTowns", {{"townids", townIds}});
    if (!reply.success()) co_return false;
    instance().sumFood = reply.body().Get("addFood", 0);
    instance().sumSilver = reply.body().Get("addSilver", 0);
    reply.body().Read("interval", UserOptions::instance().harvestAllInterval);
    if (WorldMapController* const map = WorldMapController::instance()) map->UpdateAllTownTaxIcons();
    // The time is kept only after a success, so a failed request costs the player no wait.
    KeepHarvestTime(ServerTime::Now());
    using enum EnumData::CommonMissionCheckType;
    // Both missions advance once for each harvest, however many towns were taxed, and are checked
    // after both updates.
    for (const auto mission : {COLLECT_TAXES, COLLECT_TAXES_ALL})
        Mine().commonMissions->OnUpdateCommonMission(mission, 0, 1);
    CommonMissionsDistribution::CheckMissions();
    co_return true;
}
