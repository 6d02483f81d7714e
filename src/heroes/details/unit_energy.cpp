/*
 * Shows a hero's energy as a gauge, a number and a countdown, and offers to restore it. A timer
 * invalidates the view every second while it is enabled, which keeps the countdown moving through
 * UpdateUI. The button starts Recover, which checks the conditions again and leaves question and
 * payment to EnergyRecovery.
 */
#include "heroes/details/unit_energy.h"

#include "battle/deck/battle_modes.h"
#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/central_timer.h"
#include "core/loaded_scene_check_util.h"
#include "core/tutorial_util.h"
#include "data/tables/jobs.h"
#include "heroes/energy_recovery.h"
#include "player/goods/user_subscriptions.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"

COMPONENT(UnitEnergy)

using EnumData::BattleMode;

void UnitEnergy::Describe(engine::ComponentClass& type) {
    type.Operation("RecoverUnitEnergy", &UnitEnergy::RecoverUnitEnergy);
}
void UnitEnergy::OnEnabled() {
    // Must be matched by the removal in OnDisabled, or the timer would go on calling a disabled
    // view.
    CentralTimer::instance().AddTimer(CentralTimer::SEC, {this, &UnitEnergy::Invalidate});
}
void UnitEnergy::OnDisabled() {
    // The timer may already be gone when the view is disabled, for instance while the program
    // shuts down.
    if (CentralTimer::HasInstance()) CentralTimer::instance().RemoveTimer({this, &UnitEnergy::Invalidate});
}

// The energy that the coming battle costs the hero.
static int NeededEnergy(const UserUnit& hero) {
    // Battles are free in the tutorial, in the sham mode of the guild siege and during the energy
    // subscription. Otherwise the cost depends on the hero's level, and a level without a row
    // costs nothing.
    if (Util::IsTutorialMode() || TheBattle().isGuildSiegeWarShamMode() ||
        Mine().subScriptions->ActiveSelf(EnumData::SubScriptionType::Energy_Day_31))
        return 0;
    const LevelExp* const row = Rows<LevelExp>()[hero.level()];
    return row ? row->needEnergy : 0;
}

void UnitEnergy::UpdateUI() {
    const UserUnit& hero = *userUnit();
    // At least 1, because share divides by it.
    const int energy = hero.energy(), most = std::max(hero.maxEnergy(), 1);
    const auto share = [most](int value) { return static_cast<float>(value) / static_cast<float>(most); };
    engine::Object* const before = object().Find("Gauge/Before");
    engine::Object* const bar = object().Find("Gauge/Fill");
    engine::Object* const value = object().Find("Value");
    const BattleMode mode = TheBattle().battleMode();
    // A template without the "Before" bar never shows the cost, whatever the battle mode is.
    const bool isForBattle = before && mode != BattleMode::DefenseDeck && mode != BattleMode::Tutorial &&
                             mode != BattleMode::GuildWar;
    const bool costsEnergy = isForBattle && !Util::DoNotUseEnergy();
    Util::SetObjectVisible(before, costsEnergy);
    Util::SetUIGauge(before, share(energy));
    if (costsEnergy) {
        const int needed = NeededEnergy(hero);
        // "Before" shows the present energy and "Fill" what remains after the battle. With 30 of
        // 100 and a cost of 10 they stand at 0.3 and 0.2, and the label reads 30(-10). If the cost
        // exceeds the energy, the bar stops at 0.
        Util::SetUIGauge(bar, share(std::max(energy - needed, 0)));
        Util::SetUILabel(value, {"{0}(-{1})", energy, needed});
    } else {
        Util::SetUIGauge(bar, share(energy));
        Util::SetUILabel(value, isForBattle ? LocalizedText("{0}", energy)
                                            : LocalizedText("{0}/{1}", energy, hero.maxEnergy()));
    }
    // Fractions of a second are cut off: 125400 ms become 125 seconds, shown as 02:05.
    const auto seconds = static_cast<int>(hero.time2NextEnergyChargeMilliSecs() / 1000);
    Util::SetUILabel(object().Find("Time"), Format("{0:00}:{1:00}", seconds / 60, seconds % 60));
    Util::SetButtonEnable(object().Find("Recover"), hero.isMyUnit() && !hero.isMaxEnergy());
}

engine::Routine UnitEnergy::Recover() {
    const UnitPointer hero = userUnit();
    // Repeats the condition of the button, since the hero or its energy may have changed since the
    // last update.
    if (!hero || !hero->isMyUnit() || hero->isMaxEnergy()) co_return;
    // Once the battle has started, energy can't be restored, and the player is told so.
    if (LoadedSceneCheckUtil::isBattleState() && runningBattle.isBattleStart) {
        PanelPopupCenterText::Show("전투중에는 기력 회복이 불가능 합니다.", 1.6f,
                                   PanelPopupCenterText::Color::red);
        co_return;
    }
    co_await EnergyRecovery::Offer({hero->srl});
}
