/*
 * Gives special actions to a unit, uses them up and takes them away, in steps that can be undone.
 * Each effect keeps what its revert needs: the object given, the term before a use, or the origin
 * and term of what was lost. Where nothing was given or found, revert does nothing.
 */
#include "battle/effects/effect_sp_action.h"

#include "battle/units/unit_data.h"

static UserUnit& HeroOf(const BattleRecorder::UnitObject& unit) { return unit->userUnit(); }

// ---- Giving passives

std::shared_ptr<SpActionBase> EffectGiveSpAction::Make(UserUnit& hero) const {
    return SpActionBase::Create(hero, ToInt(m_gift.id), static_cast<float>(m_gift.value), m_gift.origin);
}
void EffectGiveSpAction::_Apply() {
    UserUnit& hero = HeroOf(m_targetUnit);
    if (!m_given) m_given = Make(hero);
    if (!m_given) return;
    // The same object serves a second apply, so its term is set back to full each time. With 3
    // turns it lives through takes to 2, 1 and 0, and goes at -1.
    m_given->term = {m_gift.turnDuration, m_gift.turnDuration, m_gift.applyCountLimit,
                     m_gift.applyCountLimit};
    hero.AddSpAction(m_given);
}
void EffectGiveSpAction::_Revert() {
    if (m_given) HeroOf(m_targetUnit).RemoveSpAction(m_given.get());
}

std::shared_ptr<SpActionBase> EffectGiveSpActionExp::Make(UserUnit& hero) const {
    // The base is named outright, since a plain call to Make would come back to this override
    // without end.
    const auto made = EffectGiveSpAction::Make(hero);
    if (!made) return nullptr;
    made->triggerRateValue = m_terms.triggerRateValue;
    made->SetConditions(m_terms.conditionVal1, m_terms.conditionVal2);
    return made;
}
void EffectGiveSpActionExp::_Apply() {
    EffectGiveSpAction::_Apply();
    if (m_terms.setStat) HeroOf(m_targetUnit).SetStat(true);
}

// ---- Using up passives

EffectSpActionConsume::EffectSpActionConsume(const UnitData& unit, const SpActionBase& spAction)
    : EffectBase(unit, unit),
      m_spActionId(spAction.id()),
      m_spActionValue(spAction.spActionValue()),
      m_origin(spAction.origin()),
      m_term(spAction.term) {}

void EffectSpActionConsume::_Apply() {
    UserUnit& hero = HeroOf(m_targetUnit);
    // The search includes the term from before the use, which Consume then changes, so the passive
    // found is kept for the next apply and for revert.
    if (!m_target) m_target = hero.FindSpAction(m_spActionId, m_spActionValue, m_origin, m_term);
    if (!m_target) return;
    m_wasLast = Consume(m_target->term);
    if (m_wasLast) hero.RemoveSpAction(m_target.get());
}
void EffectSpActionConsume::_Revert() {
    if (!m_target) return;
    m_target->term = m_term;
    if (m_wasLast) HeroOf(m_targetUnit).AddSpAction(m_target);
}

// ---- Losing passives

void EffectRemoveSpAction::_Apply() {
    UserUnit& hero = HeroOf(m_targetUnit);
    const auto found = hero.GetSpAction(ToInt(m_spActionId), m_spActionValue);
    m_removed = found != nullptr;
    if (!found) return;
    m_prevOrigin = found->origin();
    m_prevTerm = found->term;
    hero.RemoveSpAction(found.get());
}
void EffectRemoveSpAction::_Revert() {
    if (!m_removed) return;
    const auto back = HeroOf(m_targetUnit).AddSpAction(ToInt(m_spActionId), m_spActionValue, m_prevOrigin);
    if (back) back->term = m_prevTerm;
}
