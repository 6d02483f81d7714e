/*
 * Splits a harvest into three steps that callers combine: the test for full stores, the request to
 * the server, and the effect for the goods that came in. None of the steps calls another, so a
 * caller that wants the test has to make it before CollectTown. The town's local amounts just
 * decide whether a request is worth sending; the amounts in the result come from the server's
 * reply.
 */
#include "world/map/harvest_town.h"

#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "data/town_util.h"
#include "engine/device/sound.h"
#include "net/http_request.h"
#include "player/land/user_towns.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "ui/application_popups.h"
#include "ui/effects.h"
#include "ui/popups/panel_popup_center_text.h"
#include "world/map/harvest_widgets.h"

using EnumData::GoodsType;
using EnumData::TownBuildingType;

bool Harvest::TellStoresAreFull() {
    const MyUserData& player = Mine();
    // Both stores have to be full: with food at 500 of 500 and silver at 300 of 400 the answer is
    // false, as silver can still come in.
    const bool areFull =
        player.info->food() >= player.GetUserMaxFood() && player.info->silver() >= player.GetUserMaxSilver();
    if (!areFull) return false;
    const int most = std::min(TownUtil::GetBuildingMaxLevel(0, TownBuildingType::USER_TOTAL_FOOD),
                              TownUtil::GetBuildingMaxLevel(0, TownBuildingType::USER_TOTAL_SILVER));
    // The lower of the two levels decides. If both buildings can reach level 10, levels 10 and 5
    // give 5 < 10 and the popup for enlarging; at 10 and 10 nothing is left to enlarge, and a
    // plain text is shown.
    if (std::min(player.info->maxFoodLev, player.info->maxSilverLev) < most)
        PanelPopupStorageFull::Show();  // leads to where the stores can be enlarged
    else
        PanelPopupCenterText::Show("군량과 은전이 가득 차서 수거가 불가능합니다",
                                   PanelPopupCenterText::toRead);
    return true;
}

engine::RoutineOf<std::optional<Harvest::Taxes>> Harvest::CollectTown(
    int townId, engine::Callback<void(EnumData::townStatusType)> onInvaded) {
    MyUserData& player = Mine();
    const auto town = (*player.towns)[townId];
    // One unit of either good is enough to go on. An unknown town ends here too, before anything
    // is sent.
    if (!town ||
        (town->GetHarvestAmount(GoodsType::Food) < 1 && town->GetHarvestAmount(GoodsType::Silver) < 1))
        co_return std::nullopt;
    const Reply reply = co_await HttpRequest::SendAndWait("/town/harvestTown", {{"townid", townId}});
    if (!reply.success()) co_return std::nullopt;
    // An invaded town ends the harvest before the match-up is removed, the sound is played and the
    // mission progresses.
    if (Util::TellTownInvaded(reply, std::move(onInvaded))) co_return std::nullopt;
    player.towns->RemoveMatchUp(townId);
    engine::SoundManager::PlaySE(SoundsLib::m_audioclip_unit_levup());
    // Progress is reported before the missions are checked, so that the check can count this
    // harvest.
    player.commonMissions->OnUpdateCommonMission(EnumData::CommonMissionCheckType::COLLECT_TAXES, 0, 1);
    CommonMissionsDistribution::CheckMissions();
    // An amount that the reply lacks becomes 0, which ShowOnTopGoods skips.
    co_return Taxes{reply.body().Get("addFood", 0), reply.body().Get("addSilver", 0)};
}

void Harvest::ShowOnTopGoods(Taxes taxes) {
    const auto show = [](int amount, GoodsType type, auto small, auto medium, auto large) {
        if (amount <= 0) return;
        // The higher threshold is tested first, and an amount equal to a threshold gets the larger
        // effect. The effects are passed as functions, so just the chosen one is called.
        Util::PlayOnTopGoods(amount >= ClientConst::resourceHigh  ? large()
                             : amount >= ClientConst::resourceLow ? medium()
                                                                  : small(),
                             type);
    };
    using namespace PrefabsLib;
    show(taxes.food, GoodsType::Food, m_harvest_food1, m_harvest_food2, m_harvest_food3);
    show(taxes.silver, GoodsType::Silver, m_harvest_silver1, m_harvest_silver2, m_harvest_silver3);
}
