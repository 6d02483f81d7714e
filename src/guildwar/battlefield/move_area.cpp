/*
 * Finds the cheapest ways for a corps by searching outward from its tile, and tells which tiles it
 * may move to. UpdateMovePaths writes costs and predecessors into the shared tiles, and the other
 * functions read them there. The results therefore belong to the corps of the latest search, and
 * asking about another corps needs a new one.
 */
#include "guildwar/battlefield/move_area.h"

#include "data/permanent_data.h"
#include "data/tables/guild_war.h"

namespace GuildWar {

namespace {

constexpr int farthest = 3, impassable = 255;

int PassiveValue(const CorpsData& corps, EPassiveId id) {
    const auto found = corps.corpsPassiveValues().find(ToInt(id));
    return found == corps.corpsPassiveValues().end() ? 0 : found->second;
}

}  // namespace

int GetMovePoints(const CorpsData& corps) {
    if (!corps.info || !corps.info->p_job) return 0;
    return corps.info->p_job->move + PassiveValue(corps, EPassiveId::AddMovePoint) -
           PassiveValue(corps, EPassiveId::ReduceMovePoint);
}

void UpdateMovePaths(const CorpsData& corps) {
    if (!corps.tile || !corps.GetDataTables()) return;
    const TileTable& tiles = corps.GetDataTables()->tileDataTables;
    const TileKey start = corps.GridPos();
    // Clears the results of earlier searches, whose low costs would otherwise keep new ways from
    // being entered.
    for (TileData* const tile : tiles.Around(start, farthest)) tile->moveCost = -1;
    corps.tile->moveCost = 0;
    // The start is its own predecessor, which is how GetMovePath knows where to stop.
    corps.tile->moveBeforePath = start;
    const auto costs = Tables().guildWarTileCorpsCosts[corps.info ? corps.info->job_id() : 0];
    if (!costs) return;

    // The cheapest tile comes first; of equal ones, the one that was found first.
    std::vector<TileData*> open{corps.tile};
    while (!open.empty()) {
        TileData& at = *open.front();
        open.erase(open.begin());
        for (TileData* const next : tiles.Ring(at.GridPos, 1)) {
            // The distance is measured from the start, so no way leaves this circle, even if a
            // detour would be cheaper.
            if (TileDistance(start, next->GridPos) > farthest || next->OnBuild()) continue;
            if (next->OnCorps() && next->OnCorps()->guild_id() != corps.guild_id()) continue;
            const int more = costs[next->p_tile_type_id()];
            const int cost = at.moveCost + more;
            // A later way must be strictly cheaper: a tile reached at cost 4 is replaced by 2 + 1
            // = 3, but not by 2 + 2.
            if (more >= impassable || (next->moveCost >= 0 && next->moveCost <= cost)) continue;
            // The list is sorted by moveCost, so the tile must be taken out before its cost
            // changes and put back in its new place.
            std::erase(open, next);
            next->moveCost = cost;
            next->moveBeforePath = at.GridPos;
            open.insert(std::ranges::upper_bound(open, cost, {}, &TileData::moveCost), next);
        }
    }
}

std::vector<TileKey> GetMovePath(const DataTables& tables, TileKey target) {
    std::vector<TileKey> path;
    const TileData* at = tables.tileDataTables[target];
    while (at && at->moveCost >= 0) {
        path.push_back(at->GridPos);
        if (at->moveBeforePath == at->GridPos) break;
        at = tables.tileDataTables[at->moveBeforePath];
    }
    std::ranges::reverse(path);
    return path;
}

TileState GetTileState_CorpsCustomFunction_Move(const CorpsData& corps, const TileData& tile) {
    // Corps of the own guild can be passed but not stopped on, hence the check for a corps here as
    // well.
    const bool isReached = tile.isInClientVision() && !tile.OnCorps() && !tile.OnBuild() &&
                           tile.moveCost >= 0 && tile.moveCost <= GetMovePoints(corps);
    if (!isReached || !corps.GetDataTables()) return TileState::None;
    for (const auto hindrance :
         {EPassiveId::RestrictAll, EPassiveId::SiegeWeaponMount, EPassiveId::RestrictMove})
        if (corps.isCorpsPassiveActive(hindrance)) return TileState::Disabled;
    const int now = corps.GetDataTables()->GetCurrentTimeStamp();
    return now < corps.globalCoolTime || now < corps.moveCoolTime ? TileState::Disabled : TileState::Enabled;
}

}  // namespace GuildWar
