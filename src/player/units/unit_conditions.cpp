/*
 * Keeps the list of conditions on a unit and settles what a new one does to those already there.
 * Adding by id tries the outcomes in a fixed order: cancelling out, replacing a weaker one,
 * lessening an opposite, and last renewing the same condition or aura. The outcome is returned as
 * the pair of removed and added conditions. A removed condition remembers its place, so putting
 * the same object back restores the order of the list. Changes to the list or to stack counts made
 * here also raise the version that stats go by.
 */
#include "player/units/unit_conditions.h"

#include "core/enums/skills.h"
#include "data/condition_util.h"
#include "data/skill_util.h"
#include "data/tables/conditions.h"
#include "data/tables/skills.h"

using EnumData::Conditions;
using EnumData::SkillTypes;

namespace {

// Null when the cause names no skill of the table, so callers check before reading it.
const Skill* SkillOf(const ConditionCause& cause) { return Rows<Skill>()[cause.triggerSkillId]; }
bool IsOfSkill(const ConditionCause& cause, std::initializer_list<SkillTypes> types) {
    const Skill* const skill = SkillOf(cause);
    return skill && std::ranges::find(types, static_cast<SkillTypes>(skill->skillType)) != types.end();
}

// Steps before it looks, so the starting condition itself is never the answer. Members of the
// family that the unit lacks are passed over until one is held or the family ends with 0.
template <class Step>
int FirstHeld(const UnitConditions& unit, int conditionId, Step step) {
    // The limit keeps a family of conditions that goes in circles from looping forever.
    for (int i = 0; i < Rows<Condition>().size(); ++i) {
        conditionId = step(conditionId);
        if (conditionId == 0 || unit.HasConditions(conditionId)) return conditionId;
    }
    return 0;
}

}  // namespace

// ---- UnitCondition

UnitCondition::UnitCondition(int conditionId, const ConditionCause& cause)
    : ConditionCause(cause),
      conditionId(conditionId),
      m_maxStackCount(ConditionUtil::GetMaxStackCount(conditionId)) {}

int UnitCondition::GetDescValue() const {
    // Custom values of 2 and 5 show 3; the result doesn't go below 0. Other conditions show their
    // stack count.
    return conditionId == ToInt(Conditions::OVERCHARGED) ? std::max(0, customValues[1] - customValues[0])
                                                         : m_stackCount;
}
float UnitCondition::GetConditionPowerOfTriggerSkill() const {
    const Skill* const skill = SkillOf(*this);
    // The skill's power is in percent: 150 gives 1.5.
    return skill ? static_cast<float>(skill->skillPower) * 0.01f : 0;
}
bool UnitCondition::IsAura() const { return IsOfSkill(*this, {SkillTypes::SONG, SkillTypes::EMPEROR_AURA}); }

// ---- Lookups

const UnitConditions::Pointer& UnitConditions::FindUnitCondition(int conditionId) const {
    // The shared empty pointer lets a miss return a reference too. A reference to a found entry
    // points into the list, so copy the pointer before adding or removing conditions.
    static const Pointer none;
    const auto found =
        std::ranges::find(m_conditions, conditionId, [](const Pointer& each) { return each->conditionId; });
    return found == m_conditions.end() ? none : *found;
}
int UnitConditions::GetConditionStack(int conditionId) const {
    const Pointer& condition = FindUnitCondition(conditionId);
    return condition ? condition->StackCount() : 0;
}
int UnitConditions::GetHighHierarchyConditionId(int conditionId) const {
    return FirstHeld(*this, conditionId, ConditionUtil::GetHighHierarchyConditionId);
}
int UnitConditions::GetLowHierarchyConditionId(int conditionId) const {
    return FirstHeld(*this, conditionId, ConditionUtil::GetLowHierarchyConditionId);
}
bool UnitConditions::HasCancelDefensePassiveCondition() const {
    return std::ranges::any_of(m_conditions, [](const Pointer& each) {
        return IsOfSkill(*each, {SkillTypes::EMPEROR_CANCEL_PASSIVE});
    });
}
bool UnitConditions::CheckPreparationSkill(int skillId) const {
    int prepared = 0;
    for (const Pointer& condition : m_conditions)
        if (prepared == 0) prepared = SkillUtil::GetPreparationSkillId(condition->triggerSkillId);
    // With skill A prepared, only A passes, since another skill compares as its own id or 0. With
    // nothing prepared, prepared is 0, and only skills that need no preparation pass.
    return prepared == (SkillUtil::GetReadySkillId(skillId) != 0 ? skillId : 0);
}

// ---- Changes

template <class Matches>
UnitConditions::Pointer UnitConditions::RemoveFirst(const Matches& matches) {
    const auto found = std::ranges::find_if(m_conditions, matches);
    if (found == m_conditions.end()) return nullptr;
    // This copy keeps the condition alive after the erase, for the caller and for a reference that
    // the caller passed in.
    const Pointer removed = *found;
    removed->place = static_cast<std::size_t>(found - m_conditions.begin());
    m_conditions.erase(found);
    InvalidateStat();
    return removed;
}
UnitConditions::Pointer UnitConditions::RemoveUnitCondition(int conditionId) {
    return RemoveFirst([=](const Pointer& each) { return each->conditionId == conditionId; });
}
void UnitConditions::RemoveUnitCondition(const UnitCondition& condition) {
    // Compares by identity, so another object with the same condition id stays.
    RemoveFirst([&](const Pointer& each) { return each.get() == &condition; });
}
UnitConditions::Pointer UnitConditions::RemoveAuraUnitCondition() {
    return RemoveFirst(std::mem_fn(&UnitCondition::IsAura));
}
void UnitConditions::RemoveAllUnitConditions() {
    m_conditions.clear();
    InvalidateStat();
}

void UnitConditions::AddUnitCondition(Pointer condition) {
    // A new condition has the highest possible place, which is cut to the size of the list and so
    // appends it. One that was removed at place 1 goes back to 1.
    const std::size_t place = std::min(condition->place, m_conditions.size());
    m_conditions.insert(m_conditions.begin() + static_cast<std::ptrdiff_t>(place), std::move(condition));
    InvalidateStat();
}
UnitConditions::Change UnitConditions::Add(int conditionId, const ConditionCause& cause) {
    const auto added = std::make_shared<UnitCondition>(conditionId, cause);
    AddUnitCondition(added);
    return {nullptr, added};
}

UnitConditions::Change UnitConditions::AddUnitCondition(int conditionId, const ConditionCause& cause) {
    if (const Condition* const row = Rows<Condition>()[conditionId]) {
        // The exact opposite and the new condition wipe each other out, so nothing is added.
        if (const Pointer cancelled = RemoveUnitCondition(row->cancelCondition)) return {cancelled, nullptr};
        if (const Pointer weaker = RemoveUnitCondition(row->prevCondition))
            return {weaker, Add(conditionId, cause).added};
        // The exact opposite isn't held at this point, so look for a stronger member of its
        // family, then for a weaker one.
        int opposite = GetHighHierarchyConditionId(row->cancelCondition);
        if (opposite == 0) opposite = GetLowHierarchyConditionId(row->cancelCondition);
        if (opposite != 0) return LessenOpposite(conditionId, opposite, cause);
    }
    const auto added = std::make_shared<UnitCondition>(conditionId, cause);
    // A new aura pushes out the aura already held, whatever its id; other conditions only replace
    // their own kind.
    const Pointer removed = added->IsAura() ? RemoveAuraUnitCondition() : RemoveUnitCondition(conditionId);
    // The new condition starts at 1 and takes over the old count: with 2 held and a maximum of 5
    // it ends at 3. The old object keeps its 2, so it can be put back as it was.
    if (removed && ConditionUtil::IsStackableCondition(conditionId))
        added->IncreaseStackCount(removed->StackCount());
    AddUnitCondition(added);
    return {removed, added};
}

// The stronger of two opposite conditions stays, weakened by the other's strength.
UnitConditions::Change UnitConditions::LessenOpposite(int conditionId, int oppositeId,
                                                      const ConditionCause& cause) {
    // A new condition of strength 3 against an opposite of 1 leaves strength 2 of the new one's
    // family; 1 against 3 leaves 2 of the opposite's.
    const int strength = ConditionUtil::GetHierarchyIndex(conditionId);
    const int opposing = ConditionUtil::GetHierarchyIndex(oppositeId);
    // Not null, because the caller has just found oppositeId on the unit; the choice of skill
    // below relies on that.
    const Pointer removed = RemoveUnitCondition(oppositeId);
    ConditionCause left = cause;
    const Skill* const skill = SkillOf(strength > opposing ? cause : *removed);
    if (skill && skill->prevSkill != 0) left.triggerSkillId = skill->prevSkill;
    const int survivor = ConditionUtil::GetConditionByHierachyIndex(
        strength > opposing ? conditionId : oppositeId, std::abs(strength - opposing));
    // A survivor of 0 means that neither side is left, and only the removal is reported.
    return {removed, survivor != 0 ? Add(survivor, left).added : nullptr};
}

UnitConditions::Pointer UnitConditions::IncreaseConditionStack(const Pointer& condition, int amount) {
    Pointer held = FindUnitCondition(condition->conditionId);
    // The given object itself joins the list, so its own count is the one raised below.
    if (!held) AddUnitCondition(held = condition);
    // Conditions are created with a count of 1, so 0 means one that was used up and now returns.
    // This has to be asked before the count is raised.
    if (condition->StackCount() == 0 && condition->IsAura() && unitData)
        unitData->UpdateAuraUnits(*condition);
    held->IncreaseStackCount(amount);
    InvalidateStat();
    return held;
}
UnitConditions::Pointer UnitConditions::DecreaseConditionStack(int conditionId, int amount) {
    // A copy, not a reference: the entry may leave the list below, and the condition is still
    // returned.
    const Pointer held = FindUnitCondition(conditionId);
    if (!held) return nullptr;
    held->DecreaseStackCount(amount);
    InvalidateStat();
    // The count stops at 0, so taking 3 from a stack of 2 removes the condition as well.
    if (held->StackCount() < 1) RemoveUnitCondition(*held);
    if (unitData) unitData->RemoveCondAuraUnit(conditionId);
    return held;
}

int Util::GetSpecialAdjustValueByCondition(int conditionId, int skillId) {
    const Skill* const skill = Rows<Skill>()[skillId];
    if (!skill) return 0;
    // This skill moves by fixed amounts instead of its power. The result carries no sign, so
    // MOVE_DOWN gives a positive number too.
    const bool isGod3 = skillId == ToInt(EnumData::Skills::GOD3);
    switch (static_cast<Conditions>(conditionId)) {
        case Conditions::MOVE_DOWN:
            return isGod3 ? 1 : skill->skillPower;
        case Conditions::MOVE_UP:
        case Conditions::MOVE_UP_2:
            return isGod3 ? 2 : skill->skillPower;
        default:
            return 0;
    }
}
