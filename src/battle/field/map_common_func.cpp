/*
 * Finds tiles near a given one by going outward ring by ring. OnRing gives diamonds of tiles at
 * equal step distance, while GetClockwiseNearestPositions lists squares. The GetClosest searches
 * read a finished path search and pick the best tile of the nearest ring that has one; the
 * GetSettable searches ask the map and the unit's class and take the first tile that fits. In both
 * pairs the first function tries the target itself and leaves the rings to the second.
 */
#include "battle/field/map_common_func.h"

#include "battle/field/geo_man.h"
#include "battle/field/quick_path_finder_context.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/unit_data.h"
#include "core/client_const.h"
#include "core/enums/screens.h"
#include "data/kinds.h"
#include "data/tables/jobs.h"

namespace {

// A tile that is `radius` steps away from the centre. place counts these tiles, 4 * radius of them, from the
// left one by way of the lowest.
IntVector2 OnRing(IntVector2 centre, int radius, int place) {
    // The radius must be at least 1, since place is divided by it. With radius 2, place 3 lies on
    // side 1, one step along: (0, 2) + (1, -1) gives (1, 1), again two steps from the centre.
    constexpr IntVector2 corners[] = {{-1, 0}, {0, 1}, {1, 0}, {0, -1}},
                         steps[] = {{1, 1}, {1, -1}, {-1, -1}, {-1, 1}};
    const int side = place / radius;
    return centre + corners[side] * radius + steps[side] * (place % radius);
}

bool IsTaken(IntVector2 gridPos, bool includeDead) {
    return UnitCommonFunc::GetUnitDataByGridPos(gridPos, false, includeDead) != nullptr;
}

}  // namespace

std::vector<IntVector2> MapCommonFunc::GetClockwiseNearestPositions(IntVector2 baseGridPos, int loopCount,
                                                                    bool includeBasePos) {
    std::vector<IntVector2> positions;
    if (includeBasePos) positions.push_back(baseGridPos);
    for (int radius = 1; radius <= loopCount; ++radius) {
        // The walk starts on the corner but steps before it stores, so the corner comes last in
        // its ring. A ring has 8 * radius tiles: 8, then 16, then 24.
        IntVector2 at = baseGridPos - radius;
        for (const IntVector2 step : {IntVector2(1, 0), {0, 1}, {-1, 0}, {0, -1}})
            for (int i = 0; i < 2 * radius; ++i) positions.push_back(at += step);
    }
    return positions;
}

IntVector2 MapCommonFunc::GetClosestMovableGridPos(IntVector2 from, IntVector2 targetPos,
                                                   const QuickPathFinderContext& context, bool includeDead) {
    const TileNode* const target = context.GetTileNode(targetPos);
    if (target && target->isMovableTile() && !IsTaken(targetPos, includeDead)) return targetPos;
    return GetClosestMovableGridPosOnArea(from, targetPos, context, 1);
}

IntVector2 MapCommonFunc::GetClosestMovableGridPosOnArea(IntVector2 from, IntVector2 targetPos,
                                                         const QuickPathFinderContext& context, int offset) {
    for (; offset <= GeoMan::instance().dimension().x + 1; ++offset) {
        const TileNode* best = nullptr;
        for (int i = 0; i < 4 * offset; ++i) {
            const IntVector2 at = OnRing(targetPos, offset, i);
            const TileNode* const node = context.GetTileNode(at);
            // Within a ring the highest movePower wins, and on a tie the earlier tile, as the
            // comparison is strict. Units are looked up last, just for a tile that would win
            // otherwise.
            if (node && node->isMovableTile() && (!best || node->movePower > best->movePower) &&
                !IsTaken(at, false))
                best = node;
        }
        if (best) return best->gridPos;
    }
    return from;
}

IntVector2 MapCommonFunc::GetSettableGridPosAsJobType(IntVector2 targetPos, int jobTypeId, bool includeDead) {
    if (!IsTaken(targetPos, includeDead) && UnitCommonFunc::IsUnitMoveableGrid(targetPos, jobTypeId))
        return targetPos;
    return GetSettableGridPosOnArea(targetPos, 1, jobTypeId);
}

IntVector2 MapCommonFunc::GetSettableGridPosOnArea(IntVector2 targetPos, int offset, int jobTypeId) {
    const GeoMan& map = GeoMan::instance();
    // Two tiles of the map are at most width + height - 2 steps apart, so from a target on the map
    // these rings reach each tile before the search gives up.
    for (; offset <= map.dimension().x + map.dimension().y; ++offset)
        for (int i = 0; i < 4 * offset; ++i) {
            const IntVector2 at = OnRing(targetPos, offset, i);
            if (map.IsInside(at) && !IsTaken(at, false) && UnitCommonFunc::IsUnitMoveableGrid(at, jobTypeId))
                return at;
        }
    return targetPos;
}

bool BattlePolishUtil::IsInsideCastle(int tileId) {
    constexpr int castleTiles[] = {4200016, ClientConst::TILE_PALACE_INSIDE, 4200019, 4200040, 4200045,
                                   4200046};
    return std::ranges::find(castleTiles, tileId) != std::end(castleTiles);
}

bool BattlePolishUtil::CanAttackUnitInCastle(const UnitData& attacker, IntVector2 attackPos,
                                             IntVector2 targetPos) {
    constexpr int commander = 3;  // a deck type
    if (!enable) return true;
    const JobType* const job = attacker.userUnit().jobDesc();
    // These attackers are exempt wherever they stand. An attacker without a job row goes on to the
    // test of the tiles.
    if (job && (job->deckType == ToInt(EnumData::DeckType::general) || job->deckType == commander ||
                job->id == Ids::catapult))
        return true;
    const GeoMan& map = GeoMan::instance();
    return !IsInsideCastle(map.GetTileByGridPos(targetPos)) ||
           IsInsideCastle(map.GetTileByGridPos(attackPos));
}
