/*
 * Lists what one unit could do in its turn, as actions that carry the tiles they can be done from,
 * then has them scored and puts the best first. Prepare readies the unit, the path search and the
 * scorer; the listing methods add actions, and ComputeActions rates and sorts them. The actions in
 * use are the first m_count of m_actions. Their tiles point to nodes of m_context, so they hold
 * only until the next search sets it up anew. Afterwards a caller can reject a tile or the best
 * action, which sorts the rest again without a new rating.
 */
#include "battle/ai/action_search.h"

#include "battle/ai/skill_choice.h"
#include "battle/effects/effect_use_item.h"
#include "battle/field/battle_missions.h"
#include "battle/field/geo_man.h"
#include "battle/field/map_common_func.h"
#include "battle/record/unit_records.h"
#include "battle/rules/range_shape.h"
#include "battle/rules/skill_util.h"
#include "battle/rules/units_on_grid.h"
#include "battle/skills/dragon_skills.h"
#include "battle/units/troop_man.h"
#include "core/battle/random_generater.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "data/item_kinds.h"
#include "data/permanent_data.h"
#include "data/tables/ai.h"
#include "data/tables/items.h"
#include "data/tables/skills.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"

using EnumData::Conditions;
using EnumData::Skills;
using EnumData::TargetType;
using nAI::Action;
using nAI::ActionSearch;
using ActionType = Action::ActionType;

// A unit of the same side that has yet to act doesn't block, since it may still leave the tile.
// Sides are compared for equality, so a unit of another side blocks even if it is no enemy.
bool nAI::IsBlocking(const TileNode& node, const UnitData& unit) {
    const UnitData* const there = node.unitData;
    return there && (there->unitSide() != unit.unitSide() || there->isCompleteAction());
}

static constexpr auto anybody = [](const UnitData&) { return true; };

constexpr int spawn = ToInt(Skills::SPAWN);

// ---- The search

void ActionSearch::FindBestAction(UnitData& unit, Offer offer, bool hasMoved) {
    Prepare(unit, GetParts(unit), hasMoved);
    // Prepare has to read the last skill first, because this records 0 in its place. The scorer
    // keeps the flag for the present search.
    if (m_scorer.hasJustTeleported) BattleRecorder::Manager::RecordLastSkill(unit, 0);
    // Without both rows Prepare has stopped early with an empty list, and the context still
    // belongs to an earlier unit, so nothing may be listed.
    if (!m_parts.tendency || !m_parts.skill) return;
    // What the other unit would gain is taken off this tile, so that staying on it has to be worth
    // more than that. The default offer takes off 0 points.
    m_scorer.AdjustTile(offer.gridPos, -offer.points);
    ListUpActions();
    ComputeActions();
}

// Goes by the AI_FOR_VIP set instead of the unit's own. Moves aren't listed, so there may be no
// best action at all, and a type other than Attack or Skill leaves the list empty.
void ActionSearch::FindBestVipAttackAction(UnitData& unit, ActionType type, int skillId,
                                           std::span<UnitData* const> targets, bool hasMoved) {
    Prepare(unit, GetParts(unit, FindSet(ClientConst::AI_FOR_VIP, unit)), hasMoved);
    if (!m_parts.tendency || !m_parts.skill) return;
    const auto isAmong = [&](const UnitData& target) {
        return targets.empty() || std::ranges::find(targets, &target) != targets.end();
    };
    if (type == ActionType::Attack) ListUpAttacks(isAmong);
    // ListUpSkill doesn't look at NOART_ID itself, while ListUpAttacks does test NOATK_ID, so only
    // the skill needs the test here.
    if (type == ActionType::Skill && !unit.HasConditions(Conditions::NOART_ID)) ListUpSkill(skillId, isAmong);
    ComputeActions();
}

void ActionSearch::Prepare(UnitData& unit, Parts parts, bool hasMoved) {
    m_unit = &unit;
    m_parts = parts;
    // Reset before the early return below, or a unit without rows would be left with the actions
    // of the unit before it.
    m_count = 0;
    const bool staysAround = unit.aiOrders.area.type == EnumData::aiMovableAreaType::AttackRange2;
    m_pivot = staysAround ? Find(unit.aiOrders.area.pivotUnit) : nullptr;
    // A unit that has come by BIRD_FIRE_RETURN may act once more, but not teleport again.
    m_scorer.hasJustTeleported = unit.lastUsedSkillId == ToInt(Skills::BIRD_FIRE_RETURN);
    if (!parts.tendency || !parts.skill) return;

    constexpr int anywhere = 255;
    // The context is filled twice. This first search, with a range of 255, serves only FindWays,
    // which needs ways beyond one turn's walk. The second overwrites it with what the unit can
    // reach now, and that is what CanActFrom and the scorer work with. So FindWays must stay
    // between the two.
    m_context.Init(unit, anywhere);
    m_context.BuildFindingArea(true, false);
    m_ways = FindWays();
    // A unit that has already walked or teleported in this turn gets a range of 0.
    m_context.Init(unit, m_scorer.hasJustTeleported || hasMoved ? 0 : -1);
    m_context.BuildFindingArea();
    m_scorer.Prepare(unit, parts, m_context, m_ways);
}

// The goal is the ordered position if the tendency heeds goals and there is one, otherwise the
// ordered unit if the tendency heeds targets and that unit is alive. If neither applies, the goal
// stays the unit's own tile. Position zero counts as no order.
nAI::Scorer::Ways ActionSearch::FindWays() const {
    const AiOrders::Target& order = m_unit->aiOrders.target;
    const IntVector2 from = m_unit->gridPos();
    const auto closestTo = [&](IntVector2 gridPos) {
        return gridPos == from ? from : MapCommonFunc::GetClosestMovableGridPos(from, gridPos, m_context);
    };
    IntVector2 goal = from;
    if (m_parts.tendency->cGoal != 0 && order.position != IntVector2::zero) {
        goal = closestTo(order.position);
    } else if (m_parts.tendency->cTarget != 0) {
        if (const UnitData* const target = Find(order.unit); target && target->isAlive())
            goal = closestTo(target->gridPos());
    }
    return {m_context.FindTileNodePath(UnitCommonFunc::GetClosestEnemyPos(*m_unit, m_context)),
            m_context.FindTileNodePath(goal)};
}

void ActionSearch::ListUpActions() {
    // A confused unit gets no action, not even a move, so bestAction() is null.
    if (m_unit->HasConditions(Conditions::CONFUSE_ID)) return;
    // An active spawner does nothing but spawn, and if no tile has room its list stays empty.
    // Where the skill has no row, it acts like other units.
    if (m_unit->aiOrders.isSpawner && m_unit->spawnInfo.isActiveSpawner() && Rows<Skill>().Contains(spawn))
        return AddWithAllTiles(ActionType::Skill, spawn, m_unit);
    ListUpMoves();
    ListUpAttacks(anybody);
    ListUpSkills();
    ListUpItems();
}

// Chance has a part in each score, the greater the less steady the unit's tendency is.
void ActionSearch::ComputeActions() {
    // With no actions, max_element below would return the end, which must not be dereferenced.
    if (m_count == 0) return;
    const std::span actions(m_actions.data(), m_count);
    for (Action& action : actions) m_scorer.Rate(action);
    // Add has set randomScore to 0, so this is the best score before chance comes in. All actions
    // have to be rated by now.
    const float most = std::ranges::max_element(actions, {}, &Action::score)->score();
    // All actions share one scale, taken from the best score: 200 with a cRand of 90 gives 200 *
    // 10 * 0.01 = 20, and a cRand of 100 leaves no chance. The absolute value keeps the scale
    // positive when even the best score is negative.
    const float share = std::abs(most * static_cast<float>(100 - m_parts.tendency->cRand) * 0.01f);
    for (Action& action : actions)
        action.randomScore = static_cast<float>(share * RandomGenerater::NextDouble(true));
    Sort();
}

// Only the first m_count are sorted, since those behind are leftovers. The score counts an
// action's first tile, so the tiles must be in order already.
void ActionSearch::Sort() {
    std::ranges::sort(m_actions.begin(), m_actions.begin() + static_cast<std::ptrdiff_t>(m_count),
                      std::greater(), &Action::score);
}

// Removing a tile keeps the order of the others, so the next best moves to the front and score()
// follows it. The random part stays as drawn.
void ActionSearch::RejectPosition(IntVector2 gridPos) {
    for (Action& action : std::span(m_actions.data(), m_count))
        std::erase_if(action.tiles,
                      [gridPos](const Action::Tile& tile) { return tile.node->gridPos == gridPos; });
    DropActionsWithoutTiles();
}
// Call it only while there is a best action, as the first element is used unchecked. An action
// without tiles is one to be dropped.
void ActionSearch::RejectBestAction() {
    m_actions[0].tiles.clear();
    DropActionsWithoutTiles();
}
void ActionSearch::DropActionsWithoutTiles() {
    const auto end = m_actions.begin() + static_cast<std::ptrdiff_t>(m_count);
    // Partitioning swaps the dropped actions behind the kept ones instead of destroying them, so
    // Add can reuse their memory. It also upsets the order, hence the sort.
    const auto kept =
        std::partition(m_actions.begin(), end, [](const Action& action) { return !action.tiles.empty(); });
    m_count = static_cast<std::size_t>(kept - m_actions.begin());
    Sort();
}

// Two tiles of each action are enough: they are its best and differ from each other, so at most
// one of them is the taken tile. The result points into m_actions and is outdated by the next
// rejection or search.
std::optional<ActionSearch::Alternative> ActionSearch::GetSecondaryAction() const {
    std::optional<Alternative> best;
    if (m_count == 0 || m_actions[0].tiles.empty()) return best;
    const TileNode* const taken = m_actions[0].tiles[0].node;
    for (const Action& action : actions())
        for (const Action::Tile& tile :
             std::span(action.tiles).first(std::min<std::size_t>(2, action.tiles.size()))) {
            // Action::score() would count the first tile, which may be the taken one. With 50
            // points for the action and tiles worth 30 (taken) and 25, the alternative has 75.
            const float score = action.randomScore + action.actionScore + tile.score;
            if (tile.node != taken && (!best || score > best->score)) best = {&action, tile.node, score};
        }
    return best;
}
// With 120 for the best action and 90 for the alternative this is 30. Without an alternative it is
// the whole score, and without actions 0.
float ActionSearch::yieldPoint() const {
    const auto second = GetSecondaryAction();
    return m_count == 0 ? 0 : m_actions[0].score() - (second ? second->score : 0);
}

// ---- Possible actions, and the tiles from which they can be done

Action& ActionSearch::Add(ActionType type, int id, UnitData* target) {
    // Grows the list only when no leftover can be reused. A leftover still holds its old values,
    // so every field is set below. Growing can move the elements, so the returned reference is
    // good only until the next Add.
    if (m_count == m_actions.size()) m_actions.emplace_back();
    Action& action = m_actions[m_count++];
    action.type = type;
    action.skillID = type == ActionType::Skill ? id : 0;
    action.itemID = type == ActionType::Item ? id : 0;
    action.actor = m_unit;
    action.target = target;
    action.teleportGridPos.reset();
    action.tiles.clear();
    action.actionScore = action.randomScore = 0;
    return action;
}
// Looks at the last action only, so it has to follow the filling of that action's tiles, before
// another Add.
void ActionSearch::DropIfNowhere() {
    if (m_actions[m_count - 1].tiles.empty()) --m_count;
}

// A negative movePower marks a tile the unit can't reach. A unit that should stay around another
// one is free to go anywhere within reach when that one can't be found.
bool ActionSearch::CanActFrom(const TileNode& node) const {
    const AiOrders::Area& area = m_unit->aiOrders.area;
    const bool isFree = area.type == EnumData::aiMovableAreaType::AttackRange2 && !m_pivot;
    return node.movePower >= 0 && !IsBlocking(node, *m_unit) &&
           (isFree || Contains(area, node.gridPos, m_pivot ? m_pivot->gridPos() : IntVector2()));
}

// Whether the unit has to go through the gate to its enemies, or a script has made the gate its goal.
bool ActionSearch::IsWorthBreaking(const UnitData& gate) const {
    if (gate.aiOrders.targetedScore > 0 || Find(m_unit->aiOrders.target.unit) == &gate) return true;
    const std::vector<IntVector2>& way = m_ways.toClosestEnemy;
    // If no way leads to an enemy, any gate is worth breaking. Otherwise one of the gate's tiles
    // must lie on the way: a gate at (4,2) with the parts (0,0) and (1,0) is tested at (4,2) and
    // (5,2).
    return way.empty() || std::ranges::any_of(gate.unitGridList(), [&](IntVector2 part) {
               return std::ranges::count(way, gate.gridPos() + part) > 0;
           });
}

void ActionSearch::AddWithAllTiles(ActionType type, int id, UnitData* target) {
    Action& action = Add(type, id, target);
    for (const TileNode& node : m_context.nodes())  // a spawned unit needs room at once
        if (CanActFrom(node) && (id != spawn || node.isMovableTile())) action.tiles.push_back({&node});
    DropIfNowhere();
}
// The unit stays where it is, so CanActFrom isn't asked and the area it is bound to doesn't
// matter.
void ActionSearch::AddOnTheSpot(int skillId) {
    const TileNode* const node = m_context.GetTileNode(m_unit->gridPos());
    if (node && node->movePower >= 0) Add(ActionType::Skill, skillId, m_unit).tiles.push_back({node});
}

// A provoked unit may aim only at its provoker, except with skills that aren't aimed at enemies.
// Null means no restriction. The row is read for skills only, and it must exist.
static const UnitData* GetForcedTarget(const UnitData& unit, ActionType type, int id) {
    const bool isFriendly =
        type == ActionType::Skill && Rows<Skill>()[id]->targetType != ToInt(TargetType::ENEMY);
    return isFriendly ? nullptr : unit.provoker();
}

// Adds one action for each unit that can be reached from any tile.
template <class Accepts>
void ActionSearch::AddByReach(ActionType type, int id, int rangeType, const Accepts& accepts) {
    const UnitMetaData::RangeShape shape = UnitMetaData::GetAttackAreaShape(rangeType);
    const IntVector2 map = GeoMan::instance().dimension(), box = shape.dimension();
    const UnitData* const forced = GetForcedTarget(*m_unit, type, id);
    for (UnitData* const target : TroopMan::instance().allUnitData()) {
        if (target->isExtraTile() || target->IsDead() || target->IsNoMoveUnit() ||
            (forced && target != forced))
            continue;
        // Only enemy gates are held back; gates of the unit's own side remain possible targets.
        if (IsGate(*target) && m_unit->IsEnemySide(target->unitSide()) && !IsWorthBreaking(*target)) continue;
        const IntVector2 at = target->gridPos();
        // Half the width and height of the box to look through around the target. A shape 5 wide
        // and a target 1 wide give (5 + 1 - 1) / 2 = 2, so x runs from at.x - 2 to at.x + 2; a
        // target 2 wide gives 3. The box only limits the loop, and the shape itself decides below.
        const IntVector2 reach((box.x + target->unitSize().x - 1) / 2,
                               (box.y + target->unitSize().y - 1) / 2);
        Action& action = Add(type, id, target);
        // Keeping to the map matters, because the node is used below without a test for null.
        for (int y = std::max(0, at.y - reach.y); y <= std::min(map.y - 1, at.y + reach.y); ++y)
            for (int x = std::max(0, at.x - reach.x); x <= std::min(map.x - 1, at.x + reach.x); ++x) {
                const IntVector2 from(x, y);
                const TileNode* const node = m_context.GetTileNode(from);
                const auto reaches = [&](IntVector2 part) { return shape.Contains(from - at - part); };
                if (node->movePower >= 0 && std::ranges::any_of(target->unitGridList(), reaches) &&
                    CanActFrom(*node))
                    action.tiles.push_back({node});
            }
        // Asked only once some tile is in reach, which spares the closer tests for everybody else.
        // The filter must not add actions, since that could move the one referred to here.
        if (!action.tiles.empty() && !accepts(*target)) action.tiles.clear();
        DropIfNowhere();
    }
}

void ActionSearch::ListUpMoves() { AddWithAllTiles(ActionType::Move, 0, nullptr); }

template <class Accepts>
void ActionSearch::ListUpAttacks(const Accepts& accepts) {
    if (m_unit->HasConditions(Conditions::NOATK_ID)) return;
    const ExpandPassive* const range =
        Tables().expandPassiveMelees[m_unit->userUnit().normalAttackRangeType()];
    if (range)
        AddByReach(ActionType::Attack, 0, range->value, [&](const UnitData& target) {
            // AddByReach doesn't look at sides, so the filter has to.
            return m_unit->IsEnemySide(target.unitSide()) && accepts(target);
        });
}

// ---- Skills

void ActionSearch::ListUpSkills() {
    if (m_unit->HasConditions(Conditions::NOART_ID)) return;
    for (const int skillId : m_unit->userUnit().skillArr())
        if (CanUseSkillOnAi(*m_parts.skill, skillId) && CanUseSkillOnState(*m_unit, skillId)) {
            // The order matters: ListUpNonTargetSkill checks whether this call has already listed
            // the skill.
            ListUpSkill(skillId, anybody);
            ListUpNonTargetSkill(skillId);
        }
}

// OWN takes in everyone who isn't an enemy, the actor included; OWN_OTHERS leaves the actor out.
// ListUpSkill deals with NONE, ME and RANDOM before it comes to this.
static bool IsMeantFor(TargetType type, const UnitData& actor, const UnitData& target) {
    switch (type) {
        case TargetType::ENEMY:
            return actor.IsEnemySide(target.unitSide());
        case TargetType::OWN:
            return !actor.IsEnemySide(target.unitSide());
        case TargetType::OWN_OTHERS:
            return !actor.IsEnemySide(target.unitSide()) && &actor != &target;
        case TargetType::ALL:
            return true;
        default:
            return false;
    }
}

// Whether the skill is a beast's shout, which is cast where the beast stands and takes its enemies' hit
// points.
static bool IsShout(int skillId, const AISkill& likings) {
    // With a liking of -255 the shout isn't treated as one, and ListUpSkill looks for targets in
    // reach as for other skills.
    switch (static_cast<Skills>(skillId)) {
        case Skills::SHOUT_VERMILIONBIRD:
            return likings.spBD2 != -255;
        case Skills::SHOUT_BLACKTORTOISE:
            return likings.spBD3 != -255;
        case Skills::SHOUT_BLUEDRAGON:
            return likings.spBD4 != -255;
        case Skills::SHOUT_WHITETIGER:
            return likings.spBD5 != -255;
        default:
            return false;
    }
}

template <class Accepts>
void ActionSearch::ListUpSkill(int skillId, const Accepts& accepts) {
    const Skill* const skill = Rows<Skill>()[skillId];
    if (!skill) return;
    const auto type = static_cast<TargetType>(skill->targetType);
    const auto isWorth = [&](UnitData& target) {
        return SkillUtil::IsAvailableSkillTarget(target, skillId) &&
               Score::WillAllowUseSkill(*m_unit, target, skillId);
    };
    const auto isTarget = [&](UnitData& target) {
        return accepts(target) && IsMeantFor(type, *m_unit, target) &&
               m_unit->CanUseSkillOnTile(skillId, target.GetTileId()) && isWorth(target);
    };
    if (type == TargetType::RANDOM) return;
    // These skills have the caster as target and can be cast from any tile where it can act. The
    // accepts filter isn't asked, so a caller's list of targets doesn't limit them.
    if (type == TargetType::NONE || type == TargetType::ME) {
        if (type == TargetType::NONE || isWorth(*m_unit)) AddWithAllTiles(ActionType::Skill, skillId, m_unit);
    } else if (skillId == ToInt(Skills::BIRD_FIRE_RETURN) && m_parts.skill->cRVTeleport != -255) {
        // The landing tile is both the place of the teleport and the action's only tile, so the
        // action is rated by where the unit ends up. There is no single target.
        const auto gridPos = SkillBirdFireReturn::GetTeleportGridPos(*m_unit, isTarget, true);
        const TileNode* const node = gridPos ? m_context.GetTileNode(*gridPos) : nullptr;
        if (!node) return;
        Action& action = Add(ActionType::Skill, skillId, nullptr);
        action.teleportGridPos = gridPos;
        action.tiles.push_back({node});
    } else if (IsShout(skillId, *m_parts.skill)) {
        AddOnTheSpot(skillId);
    } else {
        AddByReach(ActionType::Skill, skillId, m_unit->GetSkillAttackRangeType(skillId), isTarget);
    }
}

// A skill that strikes all around the caster needs nobody within its reach.
void ActionSearch::ListUpNonTargetSkill(int skillId) {
    const Skill* const skill = Rows<Skill>()[skillId];
    // Only if ListUpSkill has found nobody, or the skill would be in the list twice.
    if (std::ranges::find(actions(), skillId, &Action::skillID) == actions().end() &&
        skill->targetType == ToInt(TargetType::ENEMY) && m_unit->GetSkillAttackRangeType(skillId) == 0 &&
        m_unit->CanUseSkillOnTile(skillId, m_unit->GetTileId()))
        AddOnTheSpot(skillId);
}

// ---- Items, of which only the player's units have any. They aren't worth a mission's star.

void ActionSearch::ListUpItems() {
    // Both ends belong to the range, which makes ten items.
    constexpr int firstItem = 3000396, lastItem = 3000405;
    if (!useItem || TheBattle().isMultiplayMode() || m_unit->unitSide() != Zorvik::UnitSide::OWN ||
        !UnitCommonFunc::IsAvailableUserItem(*m_unit) || BattleMissions::instance().WouldFailByConsumables())
        return;
    for (const auto& pile : Mine().items->GetConsumables()) {
        const int itemId = pile->id;
        const Item* const item = Rows<Item>()[itemId];
        const ExpandPassive* const range = item ? Tables().expandPassiveItems[item->targetArea] : nullptr;
        // A missing item leaves the range null too, so the test of the range has to come before
        // the item is passed on.
        if (itemId < firstItem || itemId > lastItem || pile->count <= 0 || !range ||
            !Util::CanUseItemInBattleMode(TheBattle().battleMode(), item))
            continue;
        // Items go only to units of the very same side, unlike skills for OWN, which reach
        // everyone who isn't an enemy.
        AddByReach(ActionType::Item, itemId, range->value, [&](const UnitData& target) {
            return target.unitSide() == m_unit->unitSide() &&
                   Score::WillAllowUseItem(*m_unit, target, itemId) &&
                   UnitCommonFunc::CheckAvailableItemTarget(*m_unit, target, itemId);
        });
    }
}
