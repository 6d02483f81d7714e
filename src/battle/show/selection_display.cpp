/*
 * Turns the rules' answers about a unit's options into tile marks, damage forecasts on gauges and
 * a list of units that stay undimmed. Each Show function first calls HideAllSelection, then marks
 * tiles while filling m_expected and m_exempted, and ends in Finish, which hands both to the
 * gauges and the dimmer. Some then let ShowBestTarget make one of the forecast units flicker. The
 * lists therefore describe only the latest selection, and targets() reads the same forecasts.
 */
#include "battle/show/selection_display.h"

#include "battle/ai/action_search.h"
#include "battle/effects/effect_use_item.h"
#include "battle/field/geo_man.h"
#include "battle/field/quick_path_finder_context.h"
#include "battle/flow/control_flow.h"
#include "battle/rules/attack_targets.h"
#include "battle/rules/expected_results.h"
#include "battle/rules/range_shape.h"
#include "battle/rules/skill_targets.h"
#include "battle/rules/skill_util.h"
#include "battle/rules/units_on_grid.h"
#include "battle/show/battle_dimmer.h"
#include "battle/show/unit_gauge.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "core/battle/running_battle.h"
#include "core/features.h"
#include "data/tables/jobs.h"
#include "data/tables/skills.h"

using Zorvik::UnitSide;

SelectionDisplay::SelectionDisplay() = default;
SelectionDisplay::~SelectionDisplay() = default;

void SelectionDisplay::OnCreated() {
    m_marks = object().Add<TileMarks>();
    m_marks->SetSortingLayer("Selection");
    object().SetLayer("Selection");  // which the mini map leaves out
}

// Undoes what the last selection put on gauges and figures. The gauges are found through
// m_expected and the flickering figure through m_bestTarget, so both must be used before they are
// emptied. The dimmer isn't told here; it gets a new list in Finish.
void SelectionDisplay::HideAllSelection() {
    m_marks->Clear();
    for (const ExpectDmg& expected : m_expected)
        if (expected.unitData->figure)
            if (auto* const gauge = expected.unitData->figure->object().GetInChildren<UnitGauge>(true))
                gauge->HideExpectDamage();
    m_expected.clear();
    m_exempted.clear();
    if (m_bestTarget && m_bestTarget->figure) m_bestTarget->figure->SetFlickering(false);
    m_bestTarget = nullptr;
}

// Follows the order of the forecasts. An item can add several forecasts for one unit, and that
// unit is then listed as often.
std::vector<const UnitData*> SelectionDisplay::targets() const {
    std::vector<const UnitData*> units;
    for (const ExpectDmg& expected : m_expected) units.push_back(expected.unitData);
    return units;
}

// Players of some rank are shown whom the computer would aim at.
void SelectionDisplay::ShowBestTarget(UnitData& unit, int skillId) {
    const bool isOurs = unit.unitSide() == UnitSide::OWN && !unit.isCompleteAction();
    if (!isOurs || m_expected.empty() || !runningBattle.isUserMode() ||
        !Features::Manager::IsEnabled("최적안내"))
        return;
    // The search may choose only among units that already have a forecast, so this has to run
    // after the marks of the selection are worked out.
    Units targets;
    for (const ExpectDmg& expected : m_expected) targets.push_back(expected.unitData);
    if (!m_search) m_search = std::make_unique<nAI::ActionSearch>();
    using ActionType = nAI::Action::ActionType;
    // Skill 0 stands for the normal attack. The last argument is false only while the unit is
    // still being selected, and true once the battle is in another state.
    m_search->FindBestVipAttackAction(unit, skillId == 0 ? ActionType::Attack : ActionType::Skill, skillId,
                                      targets, runningBattle.controlStatus != ControlStatus::SELECT_UNIT);
    const nAI::Action* const best = m_search->bestAction();
    m_bestTarget = best ? best->target : nullptr;
    // The best action may start from a tile on which another unit stands. In that case the target
    // of the secondary action is taken, if there is one; otherwise the first choice remains.
    const UnitData* const there = best ? best->tiles[0].node->unitData : nullptr;
    if (there && there != &unit)  // a unit that won't make room
        if (const auto second = m_search->GetSecondaryAction()) m_bestTarget = second->action->target;
    if (m_bestTarget && m_bestTarget->figure) m_bestTarget->figure->SetFlickering(true, 10);
}

// Some units can't be aimed at: the tile counts as empty.
static UnitData* TargetAt(const UnitData& unit, IntVector2 gridPos) {
    // Looks only for units of the group opposed to this one, so an ally on the tile also yields
    // null.
    UnitData* const target =
        UnitCommonFunc::GetGridUnitData(gridPos, UnitCommonFunc::GetOppositGroup(unit.unitSide()));
    return target && !target->IsNoMoveUnit() ? target : nullptr;
}
// A provoked unit strikes only its provoker.
static bool IsFreeToStrike(const UnitData& unit, const UnitData& target) {
    const UnitData* const provoker = unit.provoker();
    return !provoker || provoker == &target;
}

void SelectionDisplay::Expect(UnitData& unit, UnitData& there, const UnitData& baseTarget, int count,
                              int index, bool isAddEffectGrid) {
    UnitData& target = there.baseUnit();  // a large unit is struck as a whole
    // The first forecast of a unit wins. ShowMoveSelection asks again for each tile from which a
    // target can be reached, and a large unit can be met on several tiles; without this check its
    // gauge would get several forecasts.
    if (std::ranges::find(m_expected, &target, &ExpectDmg::unitData) != m_expected.end()) return;
    m_expected.push_back(UnitCommonFunc::GetExpectAtkInfo(unit, target, baseTarget.baseUnit(),
                                                          EnumData::AttackType::normalAttack, count, index,
                                                          isAddEffectGrid));
    m_exempted.push_back(&target);
}

// Like Expect, but for a skill, and the rules may return no forecast. The unit is then not
// exempted here either, so a caller that wants it undimmed has to add it itself.
void SelectionDisplay::ExpectArtifice(UnitData& unit, UnitData& target, int skillId) {
    if (std::ranges::find(m_expected, &target, &ExpectDmg::unitData) != m_expected.end()) return;
    if (const auto expected = UnitCommonFunc::GetExpectArtInfo(unit, target, skillId)) {
        m_expected.push_back(*expected);
        m_exempted.push_back(&target);
    }
}

// Allies who would join in the attack don't fade.
void SelectionDisplay::Keep(const UnitData& unit, IntVector2 pincered) {
    const UnitData* const target = UnitCommonFunc::GetUnitDataByGridPos(pincered);
    if (!target) return;
    // Looks at the units around the target, not around the attacker. One stays undimmed if its job
    // can pincer, it hasn't finished its action and it isn't hostile to the attacker.
    for (UnitData* const near : UnitCommonFunc::Get9UnitOnZOC(*target))
        if (near->userUnit().job()->canPincers == 1 && !near->isCompleteAction() &&
            !UnitCommonFunc::IsHostile(near->unitSide(), unit.unitSide()))
            m_exempted.push_back(near);
}

// Has to come last in each Show function, since it passes on the finished lists. A null unit means
// that the acting unit isn't added to the exempted ones.
void SelectionDisplay::Finish(UnitData* unit) {
    int best = 0;
    // The highest atkPct is needed before any gauge is shown. Ties are all flagged: with 30, 45
    // and 45, both units at 45 count as best.
    for (const ExpectDmg& expected : m_expected) best = std::max(best, expected.atkPct);
    for (const ExpectDmg& expected : m_expected) {
        const UnitFigure* const figure = expected.unitData->figure;
        auto* const gauge = figure ? figure->object().GetInChildren<UnitGauge>(true) : nullptr;
        if (gauge) gauge->ShowExpectDamage(expected, expected.atkPct == best);
    }
    if (unit) m_exempted.push_back(&unit->baseUnit());
    BattleDimmer::instance().UpdateExemptedUnitsFromDimming(m_exempted);
    BattleDimmer::instance().StartUnitDimming();
}

// Marks what the unit could strike without a step, and the tiles on which auras of its group work.
void SelectionDisplay::ShowReach(const UnitData& unit) {
    const bool canAttack = !unit.HasConditions(EnumData::Conditions::NOATK_ID);
    for (const IntVector2 gridPos : unit.GetAttackableGrid(unit.gridPos())) {
        // For a unit of the player, tiles with an enemy are left out here, as the attack marks
        // deal with them. For other units such tiles are surrounded like the rest.
        const bool isTarget = unit.unitSide() == UnitSide::OWN &&
                              UnitCommonFunc::GetGridUnitData(gridPos, UnitSide::ENEMY) != nullptr;
        if (gridPos != unit.gridPos() && !isTarget) m_marks->Surround(gridPos, canAttack);
    }
    // The unit's own auras are always considered. Those of its living group members are added only
    // if HasAuraCondition is false for it.
    std::vector<const UnitData*> singers{&unit};
    if (!unit.HasAuraCondition())
        for (const UnitData* const each :
             TroopMan::instance().GetUnitsByGroup(UnitCommonFunc::GetUnitGroup(unit.unitSide())))
            if (each->isAlive()) singers.push_back(each);
    // Auras may overlap, and the unit can turn up again among its group. Collecting the tiles
    // first, each once, keeps a tile from being underlaid twice.
    std::vector<IntVector2> reached;
    for (const UnitData* const singer : singers)
        for (const auto& condition : singer->userUnit().conditions())
            if (condition->IsAura())
                for (const IntVector2 gridPos : singer->GetAuraRange(*condition))
                    if (std::ranges::count(reached, gridPos) == 0) reached.push_back(gridPos);
    for (const IntVector2 gridPos : reached) m_marks->Underlay(gridPos);
}

// Marks where a skill will strike that the unit has prepared in its last turn.
void SelectionDisplay::ShowPreparedSkill(const UnitData& unit) {
    using EnumData::Conditions;
    using EnumData::Skills;
    // Pairs a preparing skill with the condition that must still hold. If the condition is gone,
    // the prepared strike isn't shown; a preparing skill that isn't in this table is shown without
    // such a check.
    constexpr std::pair<Skills, Conditions> readiness[] = {
        {Skills::BIRD_FIRE_PULL_READY, Conditions::BIRD_PULL_READY_ID},
        {Skills::BIRD_FIRE_PUSH_READY, Conditions::BIRD_PUSH_READY_ID}};
    const Skill* const ready = Rows<Skill>()[unit.lastUsedSkillId];
    if (!ready || ready->skillType != ToInt(EnumData::SkillTypes::READYSKILL)) return;
    for (const auto& [skill, condition] : readiness)
        if (ready->id == ToInt(skill) && !unit.HasConditions(condition)) return;
    for (const int skillId : SkillUtil::CheckMultiSkill(SkillUtil::GetPreparationSkillId(ready->id))) {
        // A range type other than 0 gives a shape laid around the unit. With 0 the area of the
        // skill is used instead, with the unit as both caster and target.
        const int reach = UserUnit::GetSkillAttackRangeType(skillId);
        const auto grids = reach != 0 ? UnitMetaData::GetAttackAreaShape(reach).GridsAround(unit.gridPos())
                                      : UnitCommonFunc::GetSkillArea(unit, unit, skillId);
        for (const IntVector2 gridPos : grids) m_marks->Underlay(gridPos);
    }
}

// Works in two passes: first it gathers and marks the tiles the unit can reach, then it asks from
// each of them whom the unit could strike. Pincer targets are only collected in the second pass
// and marked after it, when all attack marks are set. Reach, prepared skill, dimming and best
// target follow.
void SelectionDisplay::ShowMoveSelection(UnitData& unit) {
    HideAllSelection();
    if (runningBattle.fastforward()) return;
    QuickPathFinderContext context;
    context.Init(unit);
    context.BuildFindingArea();
    std::vector<IntVector2> movable;
    for (const TileNode& node : context.nodes()) {
        if (!node.isMovableTile()) continue;
        movable.push_back(node.gridPos);
        m_marks->MarkAsMovable(unit, node.gridPos, context.moveDistance() - node.ignoreZocMovePower);
    }
    // Decides only about forecasts. The tiles of an enemy's possible targets are marked as well,
    // but no expected damage is worked out for them.
    const bool isOurs = runningBattle.isAllControlMode || unit.unitSide() == UnitSide::OWN ||
                        runningBattle.controlStatus == ControlStatus::ARENA_SETTING;
    if (!unit.isCompleteAction() && unit.CanAttack()) {
        std::vector<UnitData*> pincered;
        for (const IntVector2 from : movable) {
            for (UnitData* const target : unit.GetAttackable(from)) {
                if (!IsFreeToStrike(unit, *target)) continue;
                m_marks->MarkAsAttackable(unit, target->gridPos());
                if (isOurs) Expect(unit, *target, *target);
            }
            if (UnitCommonFunc::CanBeginPincer(unit))
                for (UnitData* const target : UnitCommonFunc::GetPincerableUnits(unit, from))
                    if (UnitCommonFunc::IsAroundAtTargetPos(target->gridPos(), from))
                        pincered.push_back(target);
        }
        for (const UnitData* const target : pincered) {
            if (!IsFreeToStrike(unit, *target)) continue;
            m_marks->MarkAsPincerable(target->gridPos());
            Keep(unit, target->gridPos());
        }
    }
    ShowReach(unit);
    ShowPreparedSkill(unit);
    Finish(&unit);
    ShowBestTarget(unit);
}

void SelectionDisplay::ShowAttackSelection(UnitData& unit, bool withPincerSelection) {
    HideAllSelection();
    if (runningBattle.fastforward()) return;
    const bool canAttack = unit.CanAttack();
    // a tap tells why it can't attack
    const bool isTold = unit.HasConditions(EnumData::Conditions::NOATK_ID);
    for (const IntVector2 gridPos : unit.GetAttackableGrid(unit.gridPos())) {
        UnitData* const target = TargetAt(unit, gridPos);
        // A target gets an attack mark if the unit can attack or is held back by NOATK_ID, but a
        // forecast only in the first case. If it can't attack for another reason, the target's
        // tile is marked as mere range, like an empty one. The unit's own tile gets no range mark.
        if (target && (canAttack || isTold)) {
            // For a provoked unit, the tile of any other target gets no mark at all, not even that
            // of the range.
            if (!IsFreeToStrike(unit, *target)) continue;
            if (canAttack) Expect(unit, *target, *target);
            m_marks->MarkAsAttackable(unit, gridPos);
        } else if (gridPos != unit.gridPos()) {
            m_marks->MarkAsAttackRange(gridPos, canAttack);
        }
    }
    if (withPincerSelection && UnitCommonFunc::CanBeginPincer(unit))
        for (const UnitData* const target : UnitCommonFunc::GetPincerableUnits(unit, unit.gridPos())) {
            if (!IsFreeToStrike(unit, *target)) continue;
            m_marks->MarkAsPincerable(target->gridPos());
            Keep(unit, target->gridPos());
        }
    Finish(&unit);
    ShowBestTarget(unit);
}

void SelectionDisplay::ShowPincerSelection(UnitData& unit) {
    HideAllSelection();
    if (runningBattle.fastforward()) return;
    for (UnitData* const target : UnitCommonFunc::GetPincerableUnits(unit, unit.gridPos())) {
        if (!IsFreeToStrike(unit, *target)) continue;
        m_marks->MarkAsPincerable(target->gridPos());
        Expect(unit, *target, *target);
        Keep(unit, target->gridPos());
    }
    // Without the acting unit: only the targets and the allies who could join in are exempted. No
    // best target is sought here either.
    Finish(nullptr);
}

void SelectionDisplay::ShowMultiTargetNormalAttackSelection(UnitData& unit, UnitData& target) {
    using enum EnumData::MultiTileStatus;
    HideAllSelection();
    if (runningBattle.fastforward()) return;
    std::vector<IntVector2> grid = UnitMetaData::GetEffectAreaGrid(
        unit.userUnit().normalAttackEffectRangeType(), unit.gridPos(), target.gridPos());
    // Tiles from this index on come from WHEELS_UP and not from the aimed area. Expect is told so
    // by i >= aimed, so the passed tiles must be appended behind the others.
    const std::size_t aimed = grid.size();
    if (unit.Has(EnumData::spAction::WHEELS_UP))
        for (const IntVector2 passed : UnitMetaData::GetWheelsEffectGrid(unit.gridPos(), target.gridPos()))
            grid.push_back(passed);
    // The number of struck tiles has to be known before the first forecast, as each one receives
    // both the total and its own index. With 5 aimed and 2 passed tiles and enemies at positions 1
    // and 6, count is 2, the indices are 0 and 1, and only the second is an added tile. Both
    // numbers go by tiles, even where Expect skips a unit it already has.
    const auto count = static_cast<int>(
        std::ranges::count_if(grid, [&](IntVector2 at) { return TargetAt(unit, at) != nullptr; }));
    // A strike isn't shown as a pincer if the status before the present one was ATTACK, even when
    // the positions would allow it.
    const bool isPincer = Turns().controlBeforeStatus() != ControlStatus::ATTACK &&
                          UnitCommonFunc::IsPincer(unit, target, unit.gridPos());
    int index = 0;
    for (std::size_t i = 0; i < grid.size(); ++i) {
        UnitData* const struck = TargetAt(unit, grid[i]);
        if (struck) Expect(unit, *struck, target, count, index++, i >= aimed);
        if (struck == &target && isPincer)
            m_marks->MarkAsPincerable(grid[i]);
        else
            m_marks->MarkAsMultiTarget(grid[i],
                                       struck == &target ? Center
                                       : struck          ? Enemy
                                                         : NormalRange,
                                       target.gridPos().ManhattanDistance(grid[i]));
    }
    Finish(&unit);
}

void SelectionDisplay::ShowArtificeSelection(UnitData& unit, int skillId) {
    HideAllSelection();
    const Skill* const skill = Rows<Skill>()[skillId];
    if (!skill || runningBattle.fastforward()) return;
    // Provocation binds only skills aimed at enemies. With other skills provoker stays null, and
    // every unit in range is considered.
    const UnitData* const provoker =
        skill->targetType == ToInt(EnumData::TargetType::ENEMY) ? unit.provoker() : nullptr;
    const auto range = UnitMetaData::GetAttackAreaShape(unit.GetSkillAttackRangeType(skillId));
    for (const IntVector2 gridPos : range.GridsAround(unit.gridPos())) {
        UnitData* const target = UnitCommonFunc::GetUnitDataByGridPos(gridPos, true);
        // Passes over other units only; empty tiles in range are still marked.
        if (provoker && target && target != provoker) continue;
        // An empty refusal means that the skill can be used here. The lines below dereference
        // target, so they rely on a tile without a unit being refused.
        const bool canUse = UnitCommonFunc::GetSkillRefusal(unit, gridPos, skillId).empty();
        m_marks->MarkAsArtificial(gridPos, canUse, unit.gridPos().ManhattanDistance(gridPos));
        if (!canUse) continue;
        ExpectArtifice(unit, *target, skillId);
        // Added even if there is no forecast, so that each possible target of the skill stays
        // undimmed. An entry may thus occur twice.
        m_exempted.push_back(target);
    }
    Finish(&unit);
    ShowBestTarget(unit, skillId);
}

void SelectionDisplay::ShowMultiTargetArtificeSelection(UnitData& unit, UnitData& target, int skillId) {
    using enum EnumData::MultiTileStatus;
    HideAllSelection();
    if (runningBattle.fastforward()) return;
    // One skill may consist of several casts with areas of their own. The targets are gathered
    // cast by cast, but forecast with the skill that was chosen, and ExpectArtifice keeps one
    // forecast for a unit reached by more than one cast.
    for (const int cast : SkillUtil::CheckMultiSkill(skillId)) {
        for (UnitData* const reached : UnitCommonFunc::GetSkillTargets(unit, target, cast, true))
            ExpectArtifice(unit, *reached, skillId);
        for (const IntVector2 gridPos : UnitCommonFunc::GetSkillArea(unit, target, cast)) {
            const UnitData* const there = UnitCommonFunc::GetUnitDataByGridPos(gridPos, true);
            const bool isHostile = there && UnitCommonFunc::IsHostile(there->unitSide(), unit.unitSide());
            m_marks->MarkAsMultiTarget(gridPos, isHostile ? Enemy : NormalRange,
                                       target.gridPos().ManhattanDistance(gridPos));
        }
    }
    // Marked after the areas, which may contain this tile as an ordinary or enemy one. The target
    // is exempted even if no cast reaches it.
    m_marks->MarkAsMultiTarget(target.gridPos(), Center, 0);
    m_exempted.push_back(&target);
    Finish(&unit);
}

void SelectionDisplay::ShowItemSelection(UnitData& unit, int itemId) {
    HideAllSelection();
    if (itemId == 0 || runningBattle.fastforward()) return;
    const auto range = UnitMetaData::GetAttackAreaShape(unit.GetItemRangeType(itemId));
    for (const IntVector2 gridPos : range.GridsAround(unit.gridPos())) {
        UnitData* const target = UnitCommonFunc::GetUnitDataByGridPos(gridPos, true);
        m_marks->MarkAsAvailableToUseItem(gridPos);
        if (!target || !UnitCommonFunc::CheckAvailableItemTarget(unit, *target, itemId)) continue;
        m_exempted.push_back(target);
        // A hostile target stays undimmed but gets no forecast. For others the forecasts are
        // appended directly, without the check for duplicates in Expect, because one item may
        // bring several for the same unit.
        if (!UnitCommonFunc::IsHostile(unit.unitSide(), target->unitSide()))
            std::ranges::move(UnitCommonFunc::GetExpectItemInfo(*target, itemId),
                              std::back_inserter(m_expected));
    }
    Finish(&unit);
}
