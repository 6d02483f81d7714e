/*
 * Puts conditions on units and takes them off again. An EffectCondition settles in its constructor
 * who receives the condition, and in _Apply whether the target keeps it off. What was really
 * changed stays in m_change, from which Undo restores the earlier state. GetEffectCondition splits
 * the conditions that raise or lower everything into single effects. EffectConditionSong adds a
 * condition and spreads its aura, without asking about reflection or immunity.
 */
#include "battle/effects/effect_condition.h"

#include "battle/record/battle_recorder.h"
#include "battle/rules/sides.h"
#include "battle/rules/skill_util.h"
#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "core/battle/random_generater.h"
#include "data/condition_util.h"

using enum EnumData::Conditions;
using EnumData::Conditions;
using EnumData::Skills;
using EnumData::spAction;

static void ShowConditions(const UnitData& unit) {
    if (UnitFigure* const figure = UnitFigure::Of(&unit)) figure->ShowConditions(true);
}
// Puts back what a condition has changed.
static void Undo(UnitData& target, UnitConditions::Change& change) {
    // The new condition goes first, then the one that it had replaced comes back as the same
    // object, not as a fresh one.
    if (change.added) target.RemoveUnitCondition(*change.added);
    if (change.removed) target.AddUnitCondition(change.removed);
    // Emptied so that a second Undo finds nothing to add or remove.
    change = {};
    ShowConditions(target);
}

// ---- One condition

// Nothing can keep off the conditions of a boss's guard.
static bool IsGuardWeaknessCondition(Conditions condition) {
    return condition == GUARD_WEAKNESS_ACTIVE || condition == GUARD_WEAKNESS_BROKEN ||
           condition == GUARD_WEAKNESS_ACTIVE_NORMAL || condition == GUARD_WEAKNESS_BROKEN_NORMAL;
}

EffectCondition::EffectCondition(UnitData& trigger, UnitData& target, Conditions condition,
                                 int triggerSkillId, EffectConditionOptions options)
    : EffectBase(trigger, target),
      m_condition(condition),
      m_triggerSkillId(triggerSkillId),
      m_options(options) {
    // Throwing back swaps the units: if A poisons B and B reflects, the effect is built with B as
    // trigger and A as target. A condition that was reflected already isn't swapped again but
    // ignored, which ends the exchange.
    if (!IsThrownBack()) return;
    m_ignored = options.isReflected;
    if (!m_ignored) SwapUnit();
}

bool EffectCondition::IsThrownBack() const {
    const UnitData &trigger = *m_triggerUnit, &target = *m_targetUnit;
    if (IsGuardWeaknessCondition(m_condition) || m_condition == FREEZING ||
        m_triggerSkillId == ToInt(Skills::GOD3) || !target.Has(spAction::CONDITION_REFLECTION) ||
        !UnitCommonFunc::IsHostile(trigger.unitSide(), target.unitSide()) ||
        !ConditionUtil::IsDebuffCondition(ToInt(m_condition)) ||
        trigger.Has(spAction::CONDITION_REFLECTION_IGNORE))
        return false;
    const SpActionBase* const pierces = trigger.Get(spAction::CONDITION_REFLECTION_IGNORE_RATE);
    // The roll comes last, so a number is drawn only if everything else speaks for reflection and
    // the trigger has a piercing rate. With a rate of 30, a roll of 29 pierces and a roll of 30 is
    // thrown back. Moving this check forward would change how many random numbers a battle uses.
    return !pierces || RandomGenerater::Next(100, false) >= pierces->spActionValue();
}

// The exemptions come first and beat every defence below. The result says whether the condition is
// kept off; m_blocked is set only for CONDITION_DEF and the immunities, not for buildings or
// SACRED_DEF_CONDITION.
bool EffectCondition::IsKeptOff(const UnitData& trigger, UnitData& target) {
    if (IsGuardWeaknessCondition(m_condition) || trigger.Has(spAction::CONDITION_DEF_IGNORE) ||
        m_condition == DEADLY_WOUND)
        return false;
    const bool isDebuff = ConditionUtil::IsDebuffCondition(ToInt(m_condition));
    // This defence works against hostile triggers only, so a debuff from the unit's own side goes
    // on to the next checks.
    if (isDebuff && target.Has(spAction::CONDITION_DEF) &&
        UnitCommonFunc::IsHostile(trigger.unitSide(), target.unitSide()) &&
        !SkillUtil::IgnoreConditionDefSkill(m_triggerSkillId))
        return m_blocked = true;
    // Not limited to debuffs: castles and facilities refuse helpful conditions too.
    if (target.Has(spAction::CASTLE) || target.Has(spAction::FACILITY)) return true;
    if (isDebuff && target.HasConditions(SACRED_DEF_CONDITION)) return true;

    // A condition may have several rows, and one passive that holds is enough. CONFUSE_ID asks
    // CONFUSE_IMMUNE first, and DRAGON_GRACE only if that didn't hold.
    static constexpr struct {
        Conditions condition;
        spAction passive;
    } immunities[] = {
        {POISON_ID, spAction::POISON_IMMUNE},   {DEADLY_POISON_ID, spAction::POISON_IMMUNE},
        {CONFUSE_ID, spAction::CONFUSE_IMMUNE}, {CONFUSE_ID, spAction::DRAGON_GRACE},
        {NOMOVE_ID, spAction::NOMOVE_IMMUNE},   {NOART_ID, spAction::NOART_IMMUNE},
        {NOATK_ID, spAction::NOATK_IMMUNE},     {ELECTRIC_SHOCK_ID, spAction::IMMUNE_ELECTRIC_SHOCK}};
    UnitData* const targets[] = {&target};
    const bool isRead = BattleRecorder::Manager::Replay::isGoingOn;  // then nothing happens by chance
    m_blocked = std::ranges::any_of(immunities, [&](const auto& immunity) {
        SpActionBase* const passive =
            immunity.condition == m_condition ? target.Get(immunity.passive) : nullptr;
        return passive && passive->OnGetCalculatedBoolResult(isRead, targets);
    });
    return m_blocked;
}

void EffectCondition::_Apply() {
    if (m_ignored || m_condition == NONE) return;
    UnitData &trigger = *m_triggerUnit, &target = *m_targetUnit;
    const int stronger = ConditionUtil::GetHighHierarchyConditionId(ToInt(m_condition));
    // The weaker condition isn't added beside its stronger form. This comes before the question of
    // immunity, so nothing is rolled or remembered in that case.
    if (target.userUnit().HasConditions(stronger)) return;
    // Decided once and then remembered. An immunity can depend on chance, and an effect that is
    // reverted and applied again has to end the same way.
    if (!m_isKeptOff) m_isKeptOff = IsKeptOff(trigger, target);
    if (*m_isKeptOff) return;
    m_change = target.AddUnitCondition(m_triggerSkillId, ToInt(m_condition), &trigger);
    // The condition just added counts as the first of the stack, so a stackCount of 3 adds 2 more.
    if (m_change.added && m_options.stackCount > 1)
        target.userUnit().IncreaseConditionStack(m_change.added, m_options.stackCount - 1);
    if (m_options.updatesSpActions) target.userUnit().InvalidateSpAction();
    ShowConditions(target);
    ImmediatelyAnimateCondition();
}
void EffectCondition::_Revert() {
    if (m_ignored) return;
    // If the condition was kept off, m_change is empty and this only refreshes the display.
    Undo(*m_targetUnit, m_change);
    if (m_options.updatesSpActions) m_targetUnit->userUnit().InvalidateSpAction();
}

// ---- Several conditions

std::vector<EffectBase::Pointer> EffectCondition::GetEffectCondition(UnitData& trigger, UnitData& target,
                                                                     Conditions condition,
                                                                     int triggerSkillId) {
    // Each entry is an effect of its own with default options, so one part can be thrown back or
    // kept off while the others take hold. NONE gives an empty list.
    std::vector<Pointer> effects;
    const auto add = [&](Conditions each) {
        effects.push_back(std::make_shared<EffectCondition>(trigger, target, each, triggerSkillId));
    };
    if (condition != ALL_UP_ID && condition != ALL_DOWN_ID) {
        if (condition != NONE) add(condition);
        return effects;
    }
    const bool up = condition == ALL_UP_ID;
    using EnumData::unitType;
    const unitType style = target.userUnit().jobStyle();
    if (style == unitType::building || style == unitType::obj) return effects;
    // The style decides which attack value is touched: ALL_UP_ID gives a militaryOfficial ATK_UP,
    // DEF_UP, AGI_UP and MOR_UP, while an Almighty also gets INT_UP. Buildings and objects have
    // left already with nothing.
    if (style == unitType::Almighty || style == unitType::militaryOfficial) add(up ? ATK_UP : ATK_DOWN);
    if (style == unitType::Almighty || style == unitType::civilOfficial) add(up ? INT_UP : INT_DOWN);
    add(up ? DEF_UP : DEF_DOWN);
    add(up ? AGI_UP : AGI_DOWN);
    add(up ? MOR_UP : MOR_DOWN);
    return effects;
}

// ---- Auras

EffectConditionSong::EffectConditionSong(UnitData& trigger, UnitData& target, Conditions condition,
                                         int triggerSkillId, bool isSpeedyAnmation)
    : EffectBase(trigger, target),
      m_condition(condition),
      m_triggerSkillId(triggerSkillId),
      m_isSpeedyAnmation(isSpeedyAnmation) {}

void EffectConditionSong::_Apply() {
    if (m_condition == NONE) return;
    UnitData& target = *m_targetUnit;
    m_change = target.AddUnitCondition(m_triggerSkillId, ToInt(m_condition), m_triggerUnit.unitData());
    // The aura of a replaced condition has to go before the new one spreads.
    if (m_change.removed) target.RemoveCondAuraUnit(m_change.removed->conditionId);
    // Cleared first, so that passives from an earlier _Apply don't remain when nothing is added
    // this time.
    m_auraPassives.clear();
    if (m_change.added) m_auraPassives = target.SpreadAura(*m_change.added);
    ShowConditions(target);
    ImmediatelyAnimateCondition();
}
void EffectConditionSong::_Revert() { Undo(*m_targetUnit, m_change); }
