/*
 * Adds a push to the blow of EffectHP. _Apply deals the blow, then decides whether the target can
 * stand on m_toGrid, and m_beSweptByAttacker keeps the answer so that _Revert moves back only a
 * target that was moved.
 */
#include "battle/effects/effect_charge_atk.h"

#include "battle/effects/effect_create_object.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/unit_data.h"

EffectChargeAtk::EffectChargeAtk(AttackBase* attack, const UnitData& trigger, UnitData& target,
                                 IntVector2 toGrid, int delta, bool isArtificeAttack)
    : EffectHP(attack, trigger, target, delta, {.isArtificeAttack = isArtificeAttack}), m_toGrid(toGrid) {}

void EffectChargeAtk::Place(IntVector2 gridPos) {
    UnitData& target = *m_targetUnit;
    target.SetGridPos(gridPos);
    // Needed for moves in both directions, as the cached stats were worked out on the tile just
    // left.
    target.userUnit().InvalidateStat();
    CheckBattleMapObject(target);
}

void EffectChargeAtk::_Apply() {
    EffectHP::_Apply();
    const UnitData& target = *m_targetUnit;
    const UnitData* const occupant = UnitCommonFunc::GetUnitDataByGridPos(m_toGrid);
    m_prevPos = target.gridPos();
    // An occupant blocks the tile only if it has reserved it: for m_toGrid (4, 2), one with
    // reservedPos (5, 2) doesn't count.
    m_beSweptByAttacker = UnitCommonFunc::IsUnitMoveableGrid(m_toGrid, target.userUnit().jobType()) &&
                          (!occupant || occupant->reservedPos != m_toGrid);
    if (m_beSweptByAttacker) Place(m_toGrid);
}
void EffectChargeAtk::_Revert() {
    EffectHP::_Revert();
    if (m_beSweptByAttacker) Place(m_prevPos);
}
