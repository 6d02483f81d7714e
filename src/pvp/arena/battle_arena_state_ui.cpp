/*
 * Sums the HP of each side in an arena battle and shows it as a gauge with a percentage. The
 * gauges start full, are filled from the units when the battle starts, and then follow the changes
 * of the battle's status. The last shown totals are kept, so that a gauge is redrawn only when its
 * sum differs.
 */
#include "pvp/arena/battle_arena_state_ui.h"

#include "battle/flow/control_flow.h"
#include "battle/units/troop_man.h"
#include "core/battle/scene_data_pipe.h"
#include "engine/widgets/progress_bar.h"
#include "ui/widget_util.h"

COMPONENT(BattleArenaStateUI)

using Zorvik::UnitSide;

void BattleArenaStateUI::OnStarted() {
    if (!TheBattle().isArenaMode()) return object().SetActive(false);
    UpdateGauge("Player", m_own);
    UpdateGauge("Enermy", m_enemy);
    Turns().OnBattleStart.Add({this, &BattleArenaStateUI::OnBattleStart});
}

// Shows the gauges. In a new battle all units have full HP, which isn't set yet; in a continued one their
// current HP counts.
void BattleArenaStateUI::OnBattleStart() {
    CheckChangedHP(!TheBattle().isLoadedBattle);
    // Removing the handler first keeps it registered once, even if the battle start is announced
    // again.
    Turns().OnStatusChanged.Remove({this, &BattleArenaStateUI::OnStatusChanged});
    Turns().OnStatusChanged.Add({this, &BattleArenaStateUI::OnStatusChanged});
}
void BattleArenaStateUI::OnStatusChanged(ControlStatus status) {
    using enum ControlStatus;
    for (const ControlStatus harmless : {IDLE, SELECT_UNIT, MOVING, MOVED, TURN_TRANSITION})
        if (status == harmless) return;
    if (!runningBattle.isEndBattle) CheckChangedHP(false);
}

void BattleArenaStateUI::CheckChangedHP(bool isFresh) {
    for (const auto& [side, name, known] :
         {std::tuple(UnitSide::OWN, "Player", &m_own), {UnitSide::ENEMY, "Enermy", &m_enemy}}) {
        Total total{0, 0};
        for (const UnitData* const unit : TroopMan::instance().GetUnitsBySide(side)) {
            using enum EnumData::UnitResType;
            const int max = unit->userUnit().maxRes()[HP];
            total.max += max;
            total.hp += isFresh ? max : unit->userUnit().res()[HP];
        }
        // The new total is stored in either case; the old one only decides about the redraw.
        if (std::exchange(*known, total) != total) UpdateGauge(name, total);
    }
}

void BattleArenaStateUI::UpdateGauge(const char* side, Total total) const {
    const engine::Object* const bar = object().Find(side);
    // A side without units has a maximum of 0; its gauge keeps the last value, and nothing is
    // divided by zero.
    if (!bar || total.max < 1 || total.hp < 0) return;
    // For example, 1250 of 1500 HP fill the gauge to 0.833 and read "83.3%".
    const float share = std::min(1.0f, static_cast<float>(total.hp) / static_cast<float>(total.max));
    if (auto* const gauge = bar->Get<engine::ProgressBar>()) gauge->SetValue(share);
    Util::SetUILabel(bar->Find("Value"), {"{0:F1}%", 100 * share});
}
