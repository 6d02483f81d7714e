/*
 * Works out where a unit can strike or go, and whom it can hit. The shape of an attack comes from
 * the hero's range type, its extended reach and its short-distance archery, and is then laid
 * around a given tile. That tile need not be the unit's own, so a position can be judged before
 * the unit moves there. GetAttackable builds on GetAttackableGrid, which leaves out tiles that
 * walls protect, and looks for enemies on what remains.
 */
#include "battle/field/map_common_func.h"
#include "battle/field/quick_path_finder_context.h"
#include "battle/rules/range_shape.h"
#include "battle/rules/tech_effects.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/unit_data.h"
#include "core/features.h"
#include "data/kinds.h"
#include "data/permanent_data.h"
#include "data/tables/passives.h"

using EnumData::Conditions;
using UnitMetaData::RangeShape;

// The hero's type is a key into the table, whose value is the type that the shapes know. Without a
// row it is 0.
static int RangeType(const UnitData& unit) {
    const ExpandPassive* const row = Tables().expandPassiveMelees[unit.userUnit().normalAttackRangeType()];
    return row ? row->value : 0;
}
static RangeShape AttackShape(const UnitData& unit) {
    return UnitMetaData::GetAttackAreaShape(RangeType(unit), unit.userUnit().expendAttackRange(),
                                            unit.userUnit().hasShortDistanceArchery());
}

// Walls keep attacks off, whatever their range.
static std::vector<IntVector2> Reach(const UnitData& unit, const RangeShape& shape, IntVector2 from) {
    auto grids = shape.GridsAround(from);
    std::erase_if(grids,
                  [&](IntVector2 to) { return !BattlePolishUtil::CanAttackUnitInCastle(unit, from, to); });
    return {grids.begin(), grids.end()};  // a copy, which leaves the pooled memory to the next range
}
std::vector<IntVector2> UnitData::GetAttackableGrid(IntVector2 from) const {
    return Reach(*this, AttackShape(*this), from);
}
std::vector<IntVector2> UnitData::GetExpendedAttackableGrid(IntVector2 from) const {
    if (!m_userUnit->expendAttackRange()) return {};
    return Reach(*this, UnitMetaData::GetExpansionAttackAreaShape(RangeType(*this)), from);
}

std::vector<IntVector2> UnitData::GetMovableGrid() {
    QuickPathFinderContext context;
    // Init must come first, then the search, as nodes holds its result. Not all nodes are tiles to
    // stop on, hence the filter.
    context.Init(*this);
    context.BuildFindingArea();
    std::vector<IntVector2> grids;
    for (const TileNode& node : context.nodes())
        if (node.isMovableTile()) grids.push_back(node.gridPos);
    return grids;
}

bool UnitData::CanAttack() const {
    return !HasAnyConditions({Conditions::CONFUSE_ID, Conditions::NOATK_ID, Conditions::BIRD_PUSH_READY_ID,
                              Conditions::BIRD_PULL_READY_ID, Conditions::BIRD_FLY_READY_ID});
}

bool UnitData::IsAvailableAttack(IntVector2 from) const {
    return CanAttack() &&
           std::ranges::any_of(AttackShape(*this).GridsAround(from), [this](IntVector2 gridPos) {
               return UnitCommonFunc::ExistsUnitData(gridPos, UnitCommonFunc::GetOppositGroup(m_unitSide));
           });
}

bool UnitData::IsAvailableAttackByTargetObj(IntVector2 from, const UnitData& target, bool isCounter) const {
    if (isMapObjectUnit || isDead() || !CanAttack() || HasConditions(Conditions::FREEZING)) return false;
    if (target.isDead() || target.IsNoMoveUnit() || !UnitCommonFunc::IsHostile(m_unitSide, target.unitSide()))
        return false;
    if (isCounter) {
        // Compares with IsSameUnit, so a further tile of a large unit matches the unit itself.
        const auto isAmong = [&](const std::vector<UnitData*>& units) {
            return std::ranges::any_of(units, [&](const UnitData* unit) { return unit->IsSameUnit(target); });
        };
        // A counter-attack that passes here needs no reach. The passive allows it at any distance;
        // the two techs need a value above 0 and the target among the units that their ZOC lookup
        // finds. This stands before the test for further tiles, so such a tile can be countered.
        if (Has(spAction::UNLIMIT_COUNTER_ATK) ||
            (TechEffectJudgment::GetValue_2500014(*this, target) > 0 &&
             isAmong(UnitCommonFunc::Get4UnitOnZOC(*this, m_gridPos))) ||
            (TechEffectJudgment::GetValue_2500024(*this) > 0 &&
             isAmong(UnitCommonFunc::GetX4UnitOnZOC(*this, m_gridPos))))
            return true;
    }
    if (target.isExtraTile()) return false;  // only the large unit itself can be the target
    const RangeShape shape = AttackShape(*this);
    // One part in reach is enough. From (2,2), a large target on (5,2) with a part at (-1,0) gives
    // the offset (2,0), so it can be hit even where the shape lacks (3,0), the offset of its
    // middle.
    return std::ranges::any_of(target.unitGridList(), [&](IntVector2 part) {
        return shape.Contains(target.gridPos() + part - from);
    });
}

std::vector<UnitData*> UnitData::GetAttackable(IntVector2 from) const {
    std::vector<UnitData*> units;
    if (HasAnyConditions({Conditions::CONFUSE_ID, Conditions::NOATK_ID})) return units;
    for (const IntVector2 gridPos : GetAttackableGrid(from)) {
        UnitData* const unit =
            UnitCommonFunc::GetGridUnitData(gridPos, UnitCommonFunc::GetOppositGroup(m_unitSide));
        // A unit that comes up on several tiles is listed once, at the place of the first.
        if (unit && !unit->IsNoMoveUnit() && std::ranges::find(units, unit) == units.end())
            units.push_back(unit);
    }
    return units;
}

bool UnitData::CanApplyPenetrationShot(int targetCount, int targetIndex) const {
    // With three targets only index 0 can pass; a single target never does, as nothing stands
    // behind it.
    if (targetCount < 2 || targetIndex != 0) return false;
    const int jobType = m_userUnit->jobType();
    // For this job the tech replaces the passive. Without the tech it needs the passive like the
    // other three jobs below.
    if (jobType == 1210070 && Features::Manager::GetTechLevel(2500029, uid()) > 0) return true;
    return Has(spAction::PENETRATION_SHOT) && Util::IsAnyOf(jobType, {1210003, 1210004, 1210009, 1210070});
}
