/*
 * Keeps a label in step with the combat power of the defence. A change to the stored defence
 * groups or the picked heroes only marks the label as old; the next late update compares both
 * powers and writes the text once, however many changes came before it. The component listens from
 * enabling to disabling.
 */
#include "pvp/battlefield/defence_deck_total_combat_power.h"

#include "core/texts/number_util.h"
#include "player/my_user_data.h"
#include "pvp/battlefield/battle_field_defence_controller.h"
#include "ui/widget_util.h"

COMPONENT(DefenceDeckTotalCombatPower)

void DefenceDeckTotalCombatPower::OnEnabled() {
    m_isOld = true;
    const engine::Callback<void()> change{this, &DefenceDeckTotalCombatPower::OnChanged};
    Mine().battleFieldDefenseGroups->deserializeCallback.Add(change);
    if (auto* const defence = BattleFieldDefenceController::currentController())
        defence->onUpdatePickedUnitIdsCallback.Add(change);
}
void DefenceDeckTotalCombatPower::OnDisabled() {
    const engine::Callback<void()> change{this, &DefenceDeckTotalCombatPower::OnChanged};
    Mine().battleFieldDefenseGroups->deserializeCallback.Remove(change);
    if (auto* const defence = BattleFieldDefenceController::currentController())
        defence->onUpdatePickedUnitIdsCallback.Remove(change);
}

void DefenceDeckTotalCombatPower::OnLateUpdate() {
    const auto* const defence = BattleFieldDefenceController::currentController();
    // The flag is cleared even without a controller, so the label then keeps its text until the
    // next change or enabling.
    if (!std::exchange(m_isOld, false) || !defence) return;
    // With 900 stored and 800 picked the label shows both numbers, the second in red; with 950
    // picked it is green.
    const int stored = defence->CalcServerStoredDepenseGroupPower(),
              picked = defence->GetPickedUnitTotalCombatPower();
    if (stored == picked)
        Util::SetUILabel(&object(), {"방어 부대 전투력 : {0}", Util::Commify(stored)});
    else
        Util::SetUILabel(&object(), {"방어 부대 전투력 : {0}{1} -> {2}[-]", Util::Commify(stored),
                                     picked < stored ? "[FF0000]" : "[00FF00]", Util::Commify(picked)});
}
