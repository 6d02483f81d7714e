#include "battle/effects/effect_integer.h"

#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "core/scene_data_pipe.h"

using EnumData::Conditions;
using EnumData::spAction;
using EnumData::UnitResType;

void EffectInteger::Write(OptimizedBinaryWriter& writer) const {
    WriteTriggerAndTargetObjects(writer);
    writer.Write(m_delta);
}

EffectHP::EffectHP(BattleRecorder::UnitObject trigger, BattleRecorder::UnitObject target, int delta)
    : EffectInteger(trigger, target, delta) {
    const UnitData* const unit = targetUnitData();
    if (unit && unit->IsNoMoveUnit()) m_delta = std::max(m_delta, 0);
}

void EffectHP::_Apply() {
    UnitData* const target = targetUnitData();
    if (!target) return;
    UserUnit& hero = target->userUnit();
    m_fromValue = hero.res()[UnitResType::HP];
    m_toValue = std::clamp(m_fromValue + m_delta, 0, hero.maxRes()[UnitResType::HP]);
    if (m_delta > 0 && !m_kind.isHPDrain && target->HasConditions(Conditions::NOHEAL_ID))
        m_toValue = m_fromValue;
    if (m_toValue == 0 && target->HasConditions(Conditions::LAST_BREATH)) m_toValue = 1;
    hero.res().Set(UnitResType::HP, m_toValue);
    int& highest = SceneDataPipe::instance().highestDamage;
    highest = std::max(highest, -m_delta);
}

void EffectHP::_Revert() {
    UnitData* const target = targetUnitData();
    if (!target) return;
    target->userUnit().res().Set(UnitResType::HP, m_fromValue);
    if (target->figure) target->figure->Enqueue("FsmStart");
}
