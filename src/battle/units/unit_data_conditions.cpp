/*
 * Manages a unit's conditions and the auras that some of them spread, and sums up what stands
 * around the unit. An aura is noted on both sides: the bearer's appliedAuraUnits lists the units
 * reached for each condition id, and the receiver's appliedAuraPassive holds the passive under the
 * granting unit. The two must change together, so SpreadAura and RemoveCondAuraUnit both take
 * passives back through RemoveAppliedAuraPassive. LookAround reads the units on the map and
 * returns its findings as a UnitSurroundings.
 */
#include "battle/effects/effect_condition_release.h"
#include "battle/rules/range_shape.h"
#include "battle/rules/skill_util.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/troop_man.h"
#include "core/battle/running_battle.h"
#include "core/client_const.h"
#include "data/tables/conditions.h"
#include "data/tables/skills.h"

using EnumData::Conditions;

// Null when the id has no row; each caller has to allow for that.
static const Condition* RowOf(const UnitCondition& condition) {
    return Rows<Condition>()[condition.conditionId];
}

// ---- Questions

bool UnitData::HasAnyConditions(std::initializer_list<Conditions> ids) const {
    return std::ranges::any_of(ids, [this](Conditions id) { return HasConditions(id); });
}
bool UnitData::HasAnyConditionByType(EnumData::ConditionType type) const {
    return std::ranges::any_of(m_userUnit->conditions(), [type](const UnitConditions::Pointer& each) {
        const Condition* const row = RowOf(*each);
        return row && row->conditionType == ToInt(type);
    });
}
// Null without EXCITEMENT, and also when the unit that caused it is gone, dead or no UnitData, so
// a result that isn't null is alive.
const UnitData* UnitData::provoker() const {
    const auto& excitement = m_userUnit->FindUnitCondition(Conditions::EXCITEMENT);
    const auto* const trigger =
        excitement ? dynamic_cast<const UnitData*>(excitement->triggerUnit.get()) : nullptr;
    return trigger && trigger->isAlive() ? trigger : nullptr;
}
int UnitData::GetDebuffConditionCount() const {
    std::vector<int> ids;  // each condition counts once
    for (const UnitConditions::Pointer& each : m_userUnit->conditions()) {
        const Condition* const row = RowOf(*each);
        // A buffType of 0 marks what is counted. Three such conditions with the ids 5, 5 and 8
        // give 2.
        if (row && row->buffType == 0 && std::ranges::find(ids, row->id) == ids.end()) ids.push_back(row->id);
    }
    return static_cast<int>(ids.size());
}

// ---- Changes

UnitConditions::Change UnitData::AddUnitCondition(int triggerSkillId, int conditionId,
                                                  UnitData* triggerUnit) {
    // When units take their turns in an order of their own, the condition is stamped with this
    // unit's action turn, otherwise with the turn of the battle.
    const int turn = runningBattle.isOrderedUnitTurn ? actionTurn() : runningBattle.currentTurn;
    return m_userUnit->AddUnitCondition(conditionId,
                                        {triggerSkillId, turn, runningBattle.currentTurnOwner, triggerUnit});
}
// An aura that arrives this way reaches the units around at once, without waiting for
// UpdateMovedAuraAura.
void UnitData::AddUnitCondition(const std::shared_ptr<UnitCondition>& condition) {
    m_userUnit->AddUnitCondition(condition);
    if (condition->IsAura()) SpreadAura(*condition);
}
// Can be called for any condition: RemoveCondAuraUnit returns at once when the id has no aura
// noted.
void UnitData::RemoveUnitCondition(int conditionId) {
    m_userUnit->RemoveUnitCondition(conditionId);
    RemoveCondAuraUnit(conditionId);
}
void UnitData::RemoveUnitCondition(const UnitCondition& condition) {
    // Read before the removal, since the reference may point to an object that the removal
    // destroys.
    const int conditionId = condition.conditionId;
    m_userUnit->RemoveUnitCondition(condition);
    RemoveCondAuraUnit(conditionId);
}
void UnitData::RemoveAllUnitCondition() { m_userUnit->RemoveAllUnitConditions(); }

// Runs on the unit that has died and ends the conditions it caused on others, as far as their row
// has a triggerMarker. The effects returned have been applied already, so the caller must not
// apply them again.
std::vector<EffectBase::Pointer> UnitData::ConditionTriggerUnitDied() {
    std::vector<EffectBase::Pointer> releases;
    for (UnitData* const unit : TroopMan::instance().allUnitData()) {
        if (unit->isExtraTile()) continue;
        const auto conditions = unit->userUnit().conditions();  // a copy, since conditions end here
        for (const UnitConditions::Pointer& each : conditions) {
            const Condition* const row = RowOf(*each);
            if (each->triggerUnit != this || !row || row->triggerMarker == 0) continue;
            releases.push_back(std::make_shared<EffectOneConditionRelease>(*this, *unit, each->conditionId));
            releases.back()->Apply();
        }
    }
    return releases;
}

// ---- Auras

std::vector<IntVector2> UnitData::GetAuraRange(const UnitCondition& condition) const {
    // The bearer's tile is passed for both positions, so the area of the causing skill travels
    // with the bearer.
    return UnitMetaData::GetEffectAreaGrid(UserUnit::GetSkillEffectRangeType(condition.triggerSkillId),
                                           m_gridPos, m_gridPos);
}

// The bearer comes first and isn't tested. The others must stand in the area, belong to its group
// and be valid targets of the causing skill; skipping the bearer there keeps it from being listed
// twice.
std::vector<UnitData*> UnitData::GetAuraTargets(const UnitCondition& condition) {
    std::vector<UnitData*> targets{this};
    for (const IntVector2 gridPos : GetAuraRange(condition)) {
        UnitData* const unit =
            UnitCommonFunc::GetGridUnitData(gridPos, UnitCommonFunc::GetUnitGroup(m_unitSide));
        if (unit && unit != this && SkillUtil::IsAvailableSkillTarget(*unit, condition.triggerSkillId))
            targets.push_back(unit);
    }
    return targets;
}

std::vector<UnitData::SpActionPointer> UnitData::SpreadAura(const UnitCondition& condition) {
    const Condition* const row = RowOf(condition);
    const Skill* const skill = Rows<Skill>()[condition.triggerSkillId];
    if (!row || !skill) return {};
    int value = skill->skillPower;
    // This condition takes its strength from the passive of the unit that caused it; if that unit
    // or its passive is missing, the skill's power stays.
    if (condition.conditionId == ToInt(Conditions::RESTORATION_WIND))
        if (const auto* const singer = static_cast<UnitData*>(condition.triggerUnit.get()))
            if (const SpActionBase* const wind = singer->Get(spAction::RESTORATION_WIND))
                value = wind->spActionValue();

    std::vector<UnitData*> targets = GetAuraTargets(condition);
    std::vector<UnitData*>& reached = appliedAuraUnits[condition.conditionId];
    // Compares the old reach with the new one. If X and A were reached and the targets are now X
    // and B, X is struck from the targets and keeps its passive, A loses its own, and B alone is
    // left to receive one.
    std::erase_if(reached, [&](UnitData* unit) {
        if (std::erase(targets, unit) > 0) return false;  // the unit keeps the passive that it has
        unit->RemoveAppliedAuraPassive(*this);
        return true;
    });
    // Holds just the passives that this call gives; units that kept theirs don't appear.
    std::vector<SpActionPointer> given;
    for (UnitData* const target : targets) {
        reached.push_back(target);
        // There is one place for each granting unit, so a second aura of the same bearer adds no
        // passive, though the target is still noted as reached.
        if (target->appliedAuraPassive.ContainsKey(this)) continue;
        const SpActionPointer passive =
            target->userUnit().AddSpAction(row->auraPassive, value, SpActionBase::Origin::Aura);
        // Noted even when it is null; RemoveAppliedAuraPassive allows for that.
        target->appliedAuraPassive.Add(this, passive);
        if (!passive) continue;
        passive->auraTriggerUnit = this;
        given.push_back(passive);
    }
    return given;
}
// The area is measured from m_gridPos, so the unit must have its new position before this call.
// Only auras borne by this unit are spread anew; when another unit walks into one, the call must
// go to the bearer.
std::vector<UnitData::SpActionPointer> UnitData::UpdateMovedAuraAura() {
    std::vector<SpActionPointer> given;
    if (!HasAuraCondition()) return given;
    for (const UnitConditions::Pointer& each : m_userUnit->conditions())
        if (each->IsAura()) std::ranges::move(SpreadAura(*each), std::back_inserter(given));
    return given;
}

void UnitData::RemoveCondAuraUnit(int conditionId) {
    const std::vector<UnitData*>* const reached = appliedAuraUnits.Find(conditionId);
    if (!reached) return;
    // The entry may go only after this loop, because reached points into it.
    for (UnitData* const unit : *reached) unit->RemoveAppliedAuraPassive(*this);
    appliedAuraUnits.Remove(conditionId);
}
void UnitData::RemoveAppliedAuraPassive(const UnitData& granting) {
    // Taken out before the entry goes, since the UserUnit needs the pointer to find the passive.
    const SpActionPointer passive = appliedAuraPassive.Get(&granting);
    appliedAuraPassive.Remove(&granting);
    if (passive) m_userUnit->RemoveSpAction(passive.get());
}

// ---- Units around the unit

static int Cohesion(const UnitData& unit) {
    if (!unit.Has(UnitData::spAction::UNION)) return 0;
    const auto around = UnitCommonFunc::Get9UnitOnZOC(unit);
    // Counts neighbours of the same side, not of the whole group, and caps the result at
    // cohesionMaxRate.
    const auto comrades = std::ranges::count(around, unit.unitSide(), &UnitData::unitSide);
    return std::min(ClientConst::cohesionPerUnitRate * static_cast<int>(comrades),
                    ClientConst::cohesionMaxRate);
}

UnitSurroundings UnitData::LookAround() const {
    using namespace UnitCommonFunc;
    const UnitGroup ownGroup = GetUnitGroup(m_unitSide), enemies = GetOppositGroup(m_unitSide);
    const TroopMan& troops = TroopMan::instance();
    UnitSurroundings around;
    around.isOwnTurn = runningBattle.currentTurnOwner == m_unitSide;

    // Friends are the whole group, comrades only those of the unit's own side, so comradesBeside
    // is never above friendsBeside.
    const auto friends = Get9UnitOnZOC(*this, false, ownGroup);
    around.friendsBeside = static_cast<int>(friends.size());
    around.comradesBeside = static_cast<int>(std::ranges::count(friends, m_unitSide, &UnitData::unitSide));
    around.enemiesBeside = CountUnitOn9ZOC(*this, enemies);

    // The best value of each side counts, not the sum: friendly units with 6 and 9 against a
    // hostile one with 4 give 9 - 4 = 5. The result can be negative.
    int friendly = 0, hostile = 0;
    for (const UnitData* const unit : Get9UnitOnZOC(*this, true)) {
        if (unit->unitSide() == m_unitSide) friendly = std::max(friendly, Cohesion(*unit));
        if (IsHostile(unit->unitSide(), m_unitSide)) hostile = std::max(hostile, Cohesion(*unit));
    }
    around.cohesion = friendly - hostile;

    for (UnitData* const unit : troops.allUnitData()) {
        constexpr int reach = 2;
        // Steps are counted along the axes: an offset of (1, 1) is 2 and within reach, (2, 1) is 3
        // and isn't. The unit itself, at distance 0, isn't left out.
        if (unit->IsDead() || unit->gridPos().ManhattanDistance(m_gridPos) > reach) continue;
        const bool isHostile = IsHostile(unit->unitSide(), m_unitSide);
        if (const SpActionBase* const passive = unit->Get(spAction::THE_GREAT_ARNVALDI); passive && isHostile)
            around.powerDown = std::max(around.powerDown, passive->GetExpectedSpActionValue());
        // A banner of any side sets hasBanner. One of the own side gives a fixed 10, and among
        // hostile ones the highest value wins, so banners don't add up.
        if (const SpActionBase* const banner = unit->Get(spAction::BURNING_BOOKS_BURYING_SCHOLARS)) {
            around.hasBanner = true;
            if (unit->unitSide() == m_unitSide) around.bannerAtk = 10;
            if (isHostile)
                around.bannerInte = std::max(around.bannerInte, banner->GetExpectedSpActionValue());
        }
    }
    // Has no limit of distance, unlike the loop above: a single enemy with the passive is enough.
    around.isIntimidated = std::ranges::any_of(troops.GetUnitsByGroup(enemies), [](const UnitData* unit) {
        return unit->Has(spAction::ALL_STAT_DOWN);
    });

    around.livingEnemies = troops.GetAliveUnitCnt(enemies);
    around.livingComrades = troops.GetAliveUnitCnt(m_unitSide);
    // One entry for each unit, so a job type can occur several times.
    for (const UnitData* const unit : troops.GetUnitsBySide(m_unitSide))
        around.jobTypes.push_back(unit->userUnit().jobType());
    return around;
}
