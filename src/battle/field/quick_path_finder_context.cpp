/*
 * Spreads a unit's move power from its tile over the map, then reads ways back out of the result.
 * Init sets the unit, its distance and the size of the map, and one of the two Build methods must
 * follow before tiles or paths are asked for. A build first gives each tile its cost, then lets
 * units and zones of control raise it, and only then searches, since the search takes the costs as
 * fixed. FindTileNodePath needs no stored predecessors: it finds the way again from the costs and
 * the power left on each tile.
 */
#include "battle/field/quick_path_finder_context.h"

#include "battle/field/geo_man.h"
#include "battle/units/troop_man.h"
#include "core/battle/scene_data_pipe.h"
#include "data/permanent_data.h"

using EnumData::NoPass;
using spAction = EnumData::spAction;

namespace {

// The sides of a tile, in the order in which everything here goes through them: top, right, down, left. The
// corners are for zones of control.
constexpr IntVector2 around[8] = {{0, -1}, {1, 0}, {0, 1}, {-1, 0}, {-1, -1}, {1, -1}, {-1, 1}, {1, 1}};
// The first four entries of around and these share one index, so both lists have to change
// together. Opposite sides lie two apart, which FindTileNodePath relies on.
constexpr NoPass edges[4] = {NoPass::North, NoPass::East, NoPass::South, NoPass::West};
constexpr int sideCount = 4, noSide = -1;

// Arenas have walls between tiles. A wall belongs to the tile that one leaves.
bool HasWalls() { return TheBattle().isArenaMode(); }
// noPass holds one bit for each closed side. The cell is used without a check, so from has to lie
// on the map.
bool IsWall(IntVector2 from, int side) {
    return (ToInt(GeoMan::instance().GetCell(from)->noPass) & ToInt(edges[side])) != 0;
}

}  // namespace

// Only prepares a search. The nodes of the last one stay until a Build method replaces them.
void QuickPathFinderContext::Init(UnitData& unit, int movePower, bool eventMove) {
    m_unit = &unit;
    m_unitPos = unit.gridPos();
    m_moveDistance = movePower < 0 ? unit.userUnit().move() : movePower;
    // This overrides a distance given by the caller, too. With 0 the unit reaches nothing but its
    // own tile.
    if (!eventMove && unit.HasConditions(EnumData::Conditions::NOMOVE_ID)) m_moveDistance = 0;
    m_dimension = GeoMan::instance().dimension();
}

// Calls costOf once for each tile, row after row. Each node is written as a whole, so no move
// power or unit of the last search stays behind.
template <class CostOf>
void QuickPathFinderContext::SetNodes(const CostOf& costOf) {
    m_nodes.resize(static_cast<std::size_t>(m_dimension.x * m_dimension.y));
    TileNode* node = m_nodes.data();
    for (IntVector2 at; at.y < m_dimension.y; ++at.y)
        for (at.x = 0; at.x < m_dimension.x; ++at.x) {
            const auto [cost, plainCost] = costOf(at);
            *node++ = {.gridPos = at,
                       .tileCost = cost,
                       .pdTileCost = plainCost,
                       .isCandidate = at.ManhattanDistance(m_unitPos) <= m_moveDistance};
        }
}

void QuickPathFinderContext::BuildFindingArea(bool ignoreUnitExist, bool ignoreZoc) {
    const GeoMan& map = GeoMan::instance();
    GatherTypeCosts();
    const bool isLarge = m_unit->unitGridList().size() > 1;
    // Living units of either side take up room here, but not the parts of the moving unit itself.
    if (isLarge) {
        m_isTaken.assign(map.tileTypes().size(), false);
        for (const UnitData* const other : TroopMan::instance().allUnitData())
            if (&other->baseUnit() != m_unit && !other->IsDead() && map.IsInside(other->gridPos()))
                m_isTaken[map.IndexOf(other->gridPos())] = true;
    }

    // Moves in step with SetNodes, so it depends on that order of calls. Each entry is an index
    // into m_typeCosts, not a tile id.
    const std::uint16_t* type = map.tileTypes().data();
    SetNodes([&](IntVector2 at) {
        const TypeCost& cost = m_typeCosts[*type++];
        return std::pair(isLarge && !HasRoom(at) ? cost.blocked : cost.free, cost.plain);
    });
    // Cleared even when units are ignored, because ApplyZoc would otherwise follow pointers from
    // the last search. Ignoring units therefore leaves out their zones of control as well.
    m_enemies.clear();
    if (!ignoreUnitExist) PlaceUnits();
    if (!ignoreZoc) ApplyZoc();
    CalculateCost();
}

void QuickPathFinderContext::BuildScenarioFindingArea() {
    const GeoMan& map = GeoMan::instance();
    SetNodes(
        [&](IntVector2 at) { return std::pair(map.IsEventTileMovable(at) ? 1 : TileNode::impassable, 0); });
    CalculateCost();
}

void QuickPathFinderContext::GatherTypeCosts() {
    const UserUnit& hero = m_unit->userUnit();
    const Matrix::Line costs = Tables().tileJobCosts[hero.jobType()];
    const bool flies = m_unit->Has(spAction::FLY_MOVE);
    const bool isSteady = flies || m_unit->Has(spAction::STEEP_MOVE) || m_unit->Has(spAction::JUMP_MOVE);
    m_typeCosts.clear();
    for (const int tileId : GeoMan::instance().GetTileTypeList()) {
        // A type without an entry for the class is barred. A plain cost of 3 becomes 1 for a
        // steady unit, a plain 0 becomes 1 for anyone, and a plain 255 opens only to units at home
        // there.
        const int plain = costs.Find(tileId).value_or(TileNode::impassable);
        const bool isAtHome = flies || hero.ContainsTilePassive(tileId);
        const bool isEasy = isAtHome || (isSteady && plain < TileNode::impassable);
        // FindTileNodePath goes back by rising move power, so each tile must cost something.
        m_typeCosts.push_back({plain, isEasy ? 1 : std::max(plain, 1), isAtHome ? 1 : TileNode::impassable});
    }
}

// Parts that would hang over the edge of the map don't count against a tile, nor does the tile
// itself, whose own cost is judged by the caller.
bool QuickPathFinderContext::HasRoom(IntVector2 gridPos) const {
    const GeoMan& map = GeoMan::instance();
    return std::ranges::all_of(m_unit->unitGridList(), [&](IntVector2 offset) {
        const IntVector2 covered = gridPos + offset;
        if (covered == gridPos || !map.IsInside(covered)) return true;
        const std::size_t index = map.IndexOf(covered);
        return !m_isTaken[index] && m_typeCosts[map.tileTypes()[index]].plain < TileNode::impassable;
    });
}

void QuickPathFinderContext::PlaceUnits() {
    const bool passesEnemies = m_unit->Has(spAction::JUMP_MOVE) || m_unit->Has(spAction::FLY_MOVE);
    for (UnitData* const unit : TroopMan::instance().allUnitData()) {
        TileNode* const node = Node(unit->gridPos());
        if (!node || unit->IsDead() || &unit->baseUnit() == m_unit) continue;
        // Friends are noted as well: their tiles can be crossed at the usual cost, but
        // isMovableTile refuses them as a goal.
        node->unitData = unit;
        if (passesEnemies || !m_unit->IsEnemySide(unit->unitSide())) continue;
        // Costs at least the whole move, so that nothing is left on arriving and the search can't
        // pass through.
        node->tileCost = std::max(m_moveDistance, node->tileCost);
        if (!std::exchange(node->isEnemy, true)) m_enemies.push_back(node);
    }
    std::ranges::sort(m_enemies);  // zones of control add up in the order of the tiles
}

// The order matters, because adding and taking the maximum don't commute. With a move of 5 and a
// cost of 1, an obstacle of 2 followed by a plain zone gives 5, the other way round 7.
void QuickPathFinderContext::ApplyZoc() {
    const bool isIgnored = m_unit->Has(spAction::CHARGE_MOVE) || m_unit->Has(spAction::JUMP_MOVE) ||
                           m_unit->Has(spAction::FLY_MOVE);
    for (const TileNode* const enemy : m_enemies) {
        const auto change = [&](int count, const auto& costOf) {
            for (const IntVector2 offset : std::span(around, static_cast<std::size_t>(count)))
                if (TileNode* const node = Node(enemy->gridPos + offset))
                    node->tileCost = std::max(costOf(node->tileCost), 1);
        };
        const auto raise = [&](const SpActionBase& passive) {
            change(8, [value = passive.spActionValue()](int cost) { return cost + value; });
        };
        const UnitData& unit = *enemy->unitData;
        if (!isIgnored) {
            if (const SpActionBase* const obstacle = unit.Get(spAction::OBSTACLE))
                raise(*obstacle);
            else if (!unit.Has(spAction::NO_ZOC_CHECK))
                change(4, [&](int cost) { return std::max(m_moveDistance, cost); });
        }
        // A cordon also slows units that ignore the other zones, and adds to what the enemy's
        // obstacle or plain zone has done.
        if (const SpActionBase* const cordon = unit.Get(spAction::DEFENSE_CORDON)) raise(*cordon);
    }
}

// Goes on from tile to tile, and again from each that was reached with more power left.
void QuickPathFinderContext::CalculateCost() {
    TileNode* const start = Node(m_unitPos);
    if (!start) return;
    const bool hasWalls = HasWalls();
    start->movePower = m_moveDistance;
    m_openList.resize(m_nodes.size());
    m_openList[0] = start;
    std::size_t first = 0, count = 1;
    while (count > 0) {
        TileNode& from = *m_openList[first];
        if (++first == m_openList.size()) first = 0;
        --count;
        from.isOpenState = false;
        // Only a start without any move power ends here, since Enter lets no other tile into the
        // ring with 0.
        if (from.movePower <= 0) continue;
        for (int side = 0; side < sideCount; ++side) {
            TileNode* const to = Node(from.gridPos + around[side]);
            if (!to || !to->isCandidate || (hasWalls && IsWall(from.gridPos, side))) continue;
            // Enter comes first, so that a better value is stored even for a tile that already
            // waits. Such a tile isn't queued twice, which keeps the ring from overflowing.
            if (!Enter(from, *to) || std::exchange(to->isOpenState, true)) continue;
            // Wraps around the end: with 12 places, first at 10 and 3 waiting, 13 becomes place 1.
            const std::size_t last = first + count++;
            m_openList[last < m_openList.size() ? last : last - m_openList.size()] = to;
        }
    }
}

// A tile that costs more than what is left can be entered all the same, and ends the move.
int QuickPathFinderContext::PowerLeft(const TileNode& from, const TileNode& to) {
    // With 2 left, a cost of 5 gives 0 and a cost of 255 gives -1.
    return to.tileCost < TileNode::impassable ? std::max(from.movePower - to.tileCost, 0) : -1;
}

// Enters a tile from one beside it. Answers whether the search has to go on from there.
bool QuickPathFinderContext::Enter(const TileNode& from, TileNode& to) {
    // With 3 left, a cost raised to 5 and a plain cost of 1, ignoreZocMovePower becomes 2 while
    // movePower becomes 0.
    const int left = from.movePower - to.tileCost;
    to.ignoreZocMovePower = std::max(to.ignoreZocMovePower, left < 0 ? from.movePower - to.pdTileCost : left);
    const int power = PowerLeft(from, to);
    if (power <= to.movePower) return false;
    to.movePower = power;
    return power > 0;
}

// A column too far right must be caught here, as its index would fall into the next row. A row too
// far down is caught by the index itself.
const TileNode* QuickPathFinderContext::GetTileNode(IntVector2 gridPos) const {
    if (gridPos.x < 0 || gridPos.y < 0 || gridPos.x >= m_dimension.x) return nullptr;
    const auto index = static_cast<std::size_t>(gridPos.x + gridPos.y * m_dimension.x);
    return index < m_nodes.size() ? &m_nodes[index] : nullptr;
}

// Goes back from the goal: among the sides from which a tile is reached best, by the one nearest to the
// start, or else straight on.
std::vector<IntVector2> QuickPathFinderContext::FindTileNodePath(IntVector2 goal) const {
    std::vector<IntVector2> path;
    const TileNode* node = GetTileNode(goal);
    if (!node || !node->isMovableTile()) return path;
    const bool hasWalls = HasWalls();
    // Ends because each step back leads to a tile with more power left, and the start has the
    // most. A goal on the unit's own tile gives an empty path.
    for (int lastSide = noSide; node->gridPos != m_unitPos;) {
        path.push_back(node->gridPos);
        int best = noSide, bestDistance = 0;
        for (int side = 0; side < sideCount; ++side) {
            const TileNode* const from = GetTileNode(node->gridPos + around[side]);
            if (!from || from->movePower <= 0 || PowerLeft(*from, *node) != node->movePower ||
                (hasWalls && IsWall(from->gridPos, (side + 2) % sideCount)))
                continue;
            const int distance = from->gridPos.ManhattanDistance(m_unitPos);
            // At equal distance the side of the last step wins, otherwise the first one in the
            // order of around.
            if (best == noSide || distance < bestDistance || (distance == bestDistance && side == lastSide))
                best = side, bestDistance = distance;
        }
        if (best == noSide) return {};  // the map has changed since the search
        node = GetTileNode(node->gridPos + around[best]);
        lastSide = best;
    }
    std::ranges::reverse(path);
    return path;
}
