/*
 * Changes a unit's points and restores them. EffectPointsBase notes the old value, asks ValueAfter
 * for the new one, sets it and tells its listeners; EffectHP adds the rules for heals and for
 * surviving. Damage is converted once, as the effect is made, while the limits are worked out
 * whenever it is applied. _Revert sets the noted value, so it needs an _Apply before it.
 */
#include "battle/effects/effect_integer.h"

#include "battle/rules/attack_result.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_figure.h"
#include "core/battle/scene_data_pipe.h"
#include "player/user_data_set.h"

using EnumData::BattleMode;
using EnumData::Conditions;
using EnumData::spAction;
using EnumData::UnitResType;

// ---- Points

int EffectPointsBase::ValueAfter(const UnitData& target) const {
    // Keeps the result between 0 and the maximum: 30 points and a delta of -50 give 0, and 90 of
    // 100 with +20 give 100. m_delta itself isn't cut.
    return std::clamp(m_fromValue + m_delta, 0, target.userUnit().maxRes()[resType()]);
}
void EffectPointsBase::_Apply() {
    UnitData* const target = targetUnitData();
    if (!target) return;
    UserUnit::UnitRes& points = target->userUnit().res();
    m_fromValue = points[resType()];
    m_toValue = ValueAfter(*target);
    points.Set(resType(), m_toValue);
    // Raised after the points are set, so listeners find the new value on the unit.
    onPointsChanged.Raise(*this, false);
}
void EffectPointsBase::_Revert() {
    UnitData* const target = targetUnitData();
    if (!target) return;
    target->userUnit().res().Set(resType(), m_fromValue);
    onPointsChanged.Raise(*this, true);
}

// ---- Hit points

static int Convert(const UnitData& trigger, const UnitData& target, int delta) {
    // Must come first: the loss of a unit that can't move becomes 0 before ARBITATION could turn
    // it into a heal.
    if (delta < 0 && target.IsNoMoveUnit()) return 0;
    if (delta < 0 && !trigger.IsSameUnit(target) && trigger.HasConditions(Conditions::ARBITATION))
        delta = -delta;
    // Also covers damage that was just turned round: -40 becomes 40 and then passes through the
    // passive, which leaves at least 1.
    if (delta > 0 && target.Has(spAction::HEALING_ADVANTAGE))
        delta = std::max(1, target.OnGetCalculatedInt(spAction::HEALING_ADVANTAGE, delta));
    return delta;
}

EffectHP::EffectHP(AttackBase* attack, const UnitData& trigger, UnitData& target, int delta, Kind kind)
    : EffectPointsBase(trigger, target, Convert(trigger, target, delta)), m_kind(std::move(kind)) {
    // The attack counts damage as a positive number, so a delta of -40 adds 40.
    if (attack) attack->AddHPDamage(target, -delta);
}
EffectHP::EffectHP(AttackBase* attack, const UnitData& trigger, UnitData& target, int delta)
    : EffectHP(attack, trigger, target, delta, Kind()) {}

// Only heals that worked are recorded, so nothing may forbid them when they are read.
EffectHP::EffectHP(OptimizedBinaryReader& reader) : m_kind{.isHPDrain = true, .isSurvivalHP = true} {
    // The recorded delta has been through Convert already. Converting it again would apply
    // HEALING_ADVANTAGE twice.
    reader.ReadAll(m_triggerUnit, m_targetUnit, m_delta);
}
void EffectHP::Write(OptimizedBinaryWriter& writer) const {
    writer.WriteAll(m_triggerUnit, m_targetUnit, m_delta);
}

int EffectHP::ValueAfter(const UnitData& target) const {
    const SpActionBase* const unhealed = target.Get(spAction::NORIVAL_HISTORY);
    // The passive and the condition forbid heals separately, and each flag lifts only its own ban,
    // so a heal has to get past both.
    const bool canHeal = (m_kind.isSurvivalHP || !unhealed || unhealed->canApply()) &&
                         (m_kind.isHPDrain || !target.HasConditions(Conditions::NOHEAL_ID));
    // A forbidden heal returns the old value, which also keeps it out of the records. This needs
    // m_fromValue, which _Apply sets before it asks.
    const int after = m_delta > 0 && !canHeal ? m_fromValue : EffectPointsBase::ValueAfter(target);
    // With LAST_BREATH a hit of 50 on a unit with 20 points leaves 1 instead of 0.
    return after == 0 && target.HasConditions(Conditions::LAST_BREATH) ? 1 : after;
}
void EffectHP::_Apply() {
    EffectPointsBase::_Apply();
    int& highest = TheBattle().highestDamage;
    // Goes by the damage dealt and not by the points lost: 50 on a unit with 20 points counts as
    // 50. Heals are negative here and don't raise it.
    highest = std::max(highest, -m_delta);
}
void EffectHP::_Revert() {
    EffectPointsBase::_Revert();
    if (UnitFigure* const figure = UnitFigure::Of(targetUnitData())) figure->Enqueue("FsmStart");
}

// The target's hit points are noted as they are when the effect is made, to be set against the
// attack's damage in SparesTheLast.
EffectHPByImpute::EffectHPByImpute(AttackBase& attack, const UnitData& trigger, UnitData& target, int delta,
                                   bool isArtificeAttack)
    : EffectHP(&attack, trigger, target, delta, {.isArtificeAttack = isArtificeAttack}),
      m_attack(&attack),
      m_imputeTargetHp(target.userUnit().res()[UnitResType::HP]) {}

bool EffectHPByImpute::SparesTheLast() const {
    const UnitData* const trigger = triggerUnitData();
    UnitData* const target = targetUnitData();
    constexpr BattleMode modes[] = {BattleMode::AnnihilationWar, BattleMode::Competition_Annihilation,
                                    BattleMode::Competition_Brawl, BattleMode::Arena};
    if (!trigger || !target || std::ranges::find(modes, TheBattle().battleMode()) == std::end(modes))
        return false;
    const TroopMan& troops = TroopMan::instance();
    // Both sides together may have at most one unit alive, and the attack's whole damage to the
    // target must use up the noted points: 30 points and 30 damage leave 0, which is below 1.
    return troops.GetAliveUnitCnt(target->unitSide()) + troops.GetAliveUnitCnt(trigger->unitSide()) <= 1 &&
           m_imputeTargetHp - m_attack->GetTargetDamage(*target) < 1;
}
void EffectHPByImpute::_Apply() {
    // Decided on the first run only, while m_attack is still there. A later run reuses the answer,
    // since the pointer is dropped on the next line.
    if (!m_apply) m_apply = !SparesTheLast();
    m_attack = nullptr;
    if (*m_apply) EffectHP::_Apply();
}
void EffectHPByImpute::_Revert() {
    // If the unit was spared nothing was set, so there is no noted value to go back to.
    if (apply()) EffectHP::_Revert();
}

// None for a unit whose player is unknown.
static UserUnit::UnitRes* PointsOfPlayer(const UnitData* unit) {
    const bool isKnown = unit && UserDataSet::instance().GetUserData(unit->uid());
    return isKnown ? &unit->userUnit().res() : nullptr;
}
void EffectCoin::_Apply() {
    UserUnit::UnitRes* const points = PointsOfPlayer(targetUnitData());
    if (!points) return;
    m_fromValue = (*points)[UnitResType::HP];
    // Takes one point whatever m_delta says, and stops at 0: 5 becomes 4, and 0 stays 0.
    m_toValue = std::max(m_fromValue - 1, 0);
    points->Set(UnitResType::HP, m_toValue);
}
void EffectCoin::_Revert() {
    if (UserUnit::UnitRes* const points = PointsOfPlayer(targetUnitData()))
        points->Set(UnitResType::HP, m_fromValue);
}
