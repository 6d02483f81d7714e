/*
 * Runs harvests without a tap, through one shared routine with two triggers: the first
 * StartVipHarvest call at which a harvest is possible, and a timer that looks once a minute
 * whether the interval is over. WorldMapControlFlow picks the towns, does the harvest and holds
 * the sums that are shown afterwards. Two flags let StartVipHarvest be called repeatedly without
 * starting either trigger twice.
 */
#include "world/map/periodic.h"

#include "core/central_timer.h"
#include "core/features.h"
#include "core/loaded_scene_check_util.h"
#include "core/texts/number_util.h"
#include "engine/application.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "ui/effects.h"
#include "ui/popups/panel_popup_center_text.h"
#include "world/map/world_map_control_flow.h"

COMPONENT(Periodic)

static constexpr const char *harvests = "전역징세", *repeats = "전역징세_접속중";
static double Now() { return engine::Application::instance().time().sinceStart; }

bool Periodic::CanHarvest() {
    // OnMinute asks this again each time, because the option, the connection and the battle state
    // can change while the timer runs. Mine() is used after the test that the user data exists.
    return Features::Manager::IsEnabled(harvests) && UserOptions::instance().vipAutoHarvest &&
           MyUserData::hasInstance() && Mine().online && !LoadedSceneCheckUtil::isBattleState();
}

void Periodic::StartVipHarvest() {
    if (!Features::Manager::IsEnabled(harvests) || !UserOptions::instance().vipAutoHarvest) return;
    // The flag is set just when CanHarvest holds, so a call during a battle leaves the first
    // harvest to a later call.
    if (CanHarvest() && !std::exchange(m_hasHarvested, true)) StartRoutine(_VipHarvest());
    if (!Features::Manager::IsEnabled(repeats) || std::exchange(m_isRepeating, true)) return;
    CentralTimer::instance().AddTimer(CentralTimer::MIN, {this, &Periodic::OnMinute});
}

void Periodic::OnMinute() {
    // The feature's value is a number of minutes: 30 means that 30 * MIN seconds must have passed
    // since the last attempt ended.
    const int interval = Features::Manager::GetValue(repeats) * CentralTimer::MIN;
    if (CanHarvest() && Now() - m_lastCheckTime >= interval) StartRoutine(_VipHarvest());
}

// The player hasn't asked for these taxes, and isn't told when there are none.
engine::Routine Periodic::_VipHarvest() {
    const std::vector<int> towns = WorldMapControlFlow::GetHarvestAvailableTownIds(
        WorldMapControlFlow::sortType::status, true, true, true);
    if (!towns.empty() && WorldMapControlFlow::GetHarvestWaitTime() < 1) {
        co_await WorldMapControlFlow::HarvestAll(towns);
        const WorldMapControlFlow& taxes = WorldMapControlFlow::instance();
        // The sums are read after the wait, when the harvest has finished.
        if (taxes.sumSilver > 0 || taxes.sumFood > 0) {
            PanelPopupCenterText::Show({"각 도시에서 세금을 자동 징수했습니다.",
                                        Util::Commify(taxes.sumSilver), Util::Commify(taxes.sumFood)},
                                       1);
            Util::ShowHarvestAll(taxes.sumFood, taxes.sumSilver);
        }
    }
    // The time is noted even if there was nothing to collect, so an attempt without taxes also
    // starts a new interval.
    m_lastCheckTime = Now();
}
