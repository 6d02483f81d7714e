/*
 * Builds the recorded changes to a unit's weakness info and carries them out. The three factories
 * settle everything up front, the random pattern included, so _Apply only writes stored values.
 * _Apply copies the whole info before it changes anything, and _Revert puts that copy back
 * whichever kind of change it was. Both then refresh the conditions on the unit's figure, if it
 * has one.
 */
#include "battle/effects/effect_weakness.h"

#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "core/battle/random_generater.h"
#include "data/tables/passives.h"

std::shared_ptr<EffectWeakness> EffectWeakness::Setup(const UnitData& unit, int weakPassiveId) {
    // A missing row counts as one without patterns.
    const WeakPassive* const row = Rows<WeakPassive>()[weakPassiveId];
    const int count = row ? row->weakAttackType.size() : 0;
    if (count == 0) return nullptr;
    const std::shared_ptr<EffectWeakness> effect(new EffectWeakness(unit, EffectType::Setup));
    effect->m_weakPassiveId = weakPassiveId;
    if (count == 1) return effect;
    const int previous = unit.userUnit().WeaknessInfo.PrevWeakTypeIndex();
    // Leaving out the previous pattern shrinks the draw by one, and results at or above it move up
    // by one. With 3 patterns and previous 1, a draw of 0 stays 0 and a draw of 1 becomes 2.
    const int drawn = RandomGenerater::Next(previous < 0 ? count : count - 1, false);
    effect->m_weakTypeIndex = previous >= 0 && drawn >= previous ? drawn + 1 : drawn;
    return effect;
}
std::shared_ptr<EffectWeakness> EffectWeakness::Update(const UnitData& unit, int place, WeaknessType type,
                                                       bool revealed) {
    const std::shared_ptr<EffectWeakness> effect(new EffectWeakness(unit, EffectType::Update));
    effect->m_index = place;
    effect->m_weaknessType = type;
    effect->m_revealed = revealed;
    return effect;
}
std::shared_ptr<EffectWeakness> EffectWeakness::Remove(const UnitData& unit) {
    return std::shared_ptr<EffectWeakness>(new EffectWeakness(unit, EffectType::Remove));
}

void EffectWeakness::_Apply() {
    UnitWeaknessInfo& info = m_targetUnit->userUnit().WeaknessInfo;
    m_prevInfo = info.Export();
    if (m_type == EffectType::Setup) info.Setup(m_weakPassiveId, m_weakTypeIndex);
    if (m_type == EffectType::Remove) info.Clear();
    if (m_type == EffectType::Update) {
        info.SetWeakness(m_index, m_weaknessType);
        info.SetRevealedState(m_index, m_revealed);
    }
    if (UnitFigure* const figure = UnitFigure::Of(targetUnitData())) figure->ShowConditions(true);
}
void EffectWeakness::_Revert() {
    m_targetUnit->userUnit().WeaknessInfo.Import(m_prevInfo);
    if (UnitFigure* const figure = UnitFigure::Of(targetUnitData())) figure->ShowConditions(true);
}
