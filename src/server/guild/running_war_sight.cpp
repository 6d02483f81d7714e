/*
 * Answers questions about the war's land and keeps the record of what guilds see on it. Tile
 * costs, corps and buildings decide where a corps may be raised and which way it can take to a
 * goal. Sight is kept in two layers: records of which corps or building sees a place, and a count
 * per guild and place that both kinds of viewer share. Look and Watch change the two layers
 * together through CountVision, so additions and removals have to come in matching pairs.
 */
#include <queue>

#include "data/permanent_data.h"
#include "server/guild/running_war_land.h"

namespace GuildWar {

// ---- The land

bool RunningWar::IsOnMap(IntVector2 at) const {
    return at.x >= 0 && at.y >= 0 && at.x < m_columns && at.y < m_rows;
}
// Places off the map and tiles of type 0 both give impassable, so callers can pass any neighbour
// of a tile without checking the bounds first.
int RunningWar::CostOf(int jobId, IntVector2 at) const {
    if (!IsOnMap(at)) return impassable;
    // Tiles lie row by row: on a map 10 columns wide, place (3, 2) is tile 3 + 2 * 10 = 23.
    const int type = m_tileTypes[static_cast<std::size_t>(at.x + at.y * m_columns)];
    return type == 0 ? impassable : Tables().guildWarTileCorpsCosts[jobId][type];
}
const Corps* RunningWar::CorpsAt(IntVector2 at) const { return m_corps.First(at); }
const Building* RunningWar::BuildingAt(IntVector2 at) const { return m_buildings.First(at); }

bool RunningWar::CanSpawn(std::uint64_t guildId, int jobId, IntVector2 at) const {
    if (CostOf(jobId, at) >= impassable || CorpsAt(at) || BuildingAt(at)) return false;
    return std::ranges::any_of(m_buildings.All(), [&](const Building& building) {
        const GuildWarBuilding* const row = Rows<GuildWarBuilding>()[building.building_id()];
        // The building's own spawn distance is capped at farthestMove, so a distance of 5 counts
        // as 3. FindSpawn relies on this when it searches no farther than that around a building.
        return building.guild_id() == guildId && Stands(building) && row &&
               TileDistance(PlaceOf(building), at) <= std::min(row->corpsSpawnDistance, farthestMove);
    });
}
// A place where the computer can raise a corps. The last free place is left to players.
std::optional<IntVector2> RunningWar::FindSpawn(std::uint64_t guildId, int jobId) const {
    std::optional<IntVector2> first;
    for (const Building& building : m_buildings.All()) {
        if (building.guild_id() != guildId || !Stands(building)) continue;
        for (const IntVector2 at : GetGridArea(PlaceOf(building), farthestMove)) {
            // The areas of nearby buildings can overlap. Without the comparison with first, the
            // same place met again would pass for a second free one.
            if (at == first || !CanSpawn(guildId, jobId, at)) continue;
            // A second free place proves that the first is not the last, so the first is given
            // out. With just one free place the loops run out and the result is empty.
            if (first) return first;
            first = at;
        }
    }
    return std::nullopt;
}

// The cheapest way to a place from which one of the goals is in range, as far as a single move leads. Empty
// when there is no way, or the corps is there already.
std::vector<IntVector2> RunningWar::FindWay(const Corps& corps, const std::vector<IntVector2>& goals,
                                            int range) const {
    // A cheapest-first search over the whole map, not limited by move points. The way found is cut
    // to one move at the end, so a distant goal is approached by calling this again on later
    // moves.
    const int jobId = m_infos.Find(CorpsInformationKey(corps.corps_id()))->job_id();
    const auto index = [&](IntVector2 at) { return static_cast<std::size_t>(at.x + at.y * m_columns); };
    struct Reached {
        int cost = INT_MAX;
        IntVector2 before;
    };
    std::vector<Reached> reached(m_tileTypes.size());
    std::vector<char> isTaken(m_tileTypes.size());  // 1: by a corps of the same guild, 2: by something else
    for (const Corps& other : m_corps.All())
        isTaken[index(PlaceOf(other))] = other.guild_id() == corps.guild_id() ? 1 : 2;
    // Buildings are marked after corps, so they block the way even where a corps of the same guild
    // stands, and whichever guild owns them.
    for (const Building& building : m_buildings.All()) isTaken[index(PlaceOf(building))] = 2;

    const IntVector2 start = PlaceOf(corps);
    using Open = std::pair<int, std::size_t>;
    std::priority_queue<Open, std::vector<Open>, std::greater<>> open;
    reached[index(start)] = {0, start};
    open.emplace(0, index(start));
    while (!open.empty()) {
        const auto [cost, place] = open.top();
        open.pop();
        // A place is queued again whenever a cheaper way to it turns up; the older, dearer entries
        // are skipped here.
        if (cost > reached[place].cost) continue;
        const IntVector2 at(static_cast<int>(place) % m_columns, static_cast<int>(place) / m_columns);
        const bool isThere =
            std::ranges::any_of(goals, [&](IntVector2 goal) { return TileDistance(at, goal) <= range; });
        // The corps' own place is marked as taken by the loop above, hence the exception for
        // start. Other corps of the guild can be passed through, but the way can't end on them.
        if (isThere && (at == start || !isTaken[place])) {
            std::vector<IntVector2> way{at};
            while (way.back() != start) way.push_back(reached[index(way.back())].before);
            std::ranges::reverse(way);
            // The way includes the start, so three steps make four places. A way of six places is
            // cut to four; if the fourth is held by a corps of the guild or costs more than the
            // move points, it shrinks to three, and so on. If only the start is left, the result
            // is empty.
            while (way.size() > 1 && (way.size() > farthestMove + 1 || isTaken[index(way.back())] ||
                                      reached[index(way.back())].cost > MovePointsOf(corps)))
                way.pop_back();
            return way.size() > 1 ? way : std::vector<IntVector2>();
        }
        for (int i = 0; i < 6; ++i) {
            const IntVector2 next = HexNeighbor(at, HexDirection{i});
            const int more = CostOf(jobId, next);
            // The cost has to be tested first: it rules out places off the map, for which index
            // would point outside isTaken.
            if (more >= impassable || isTaken[index(next)] == 2) continue;
            if (cost + more >= reached[index(next)].cost) continue;
            reached[index(next)] = {cost + more, at};
            open.emplace(cost + more, index(next));
        }
    }
    return {};
}

// ---- Sight

void RunningWar::CountVision(std::uint64_t guildId, IntVector2 at, int change) {
    // A record exists only while its count is above zero, so a place that two viewers see stays
    // visible when one of them leaves.
    const VisionKey key(guildId, Short(at.x), Short(at.y));
    const Vision* const known = m_visions.Find(key);
    const int count = (known ? known->vision_count() : 0) + change;
    if (count > 0)
        m_visions.Put(Vision(guildId, Short(at.x), Short(at.y), count));
    else
        m_visions.Remove(key);
}

// An empty before means the corps appears, an empty after that it leaves, and with both it moves.
// The corps' information must still be there when it leaves: without it sight falls to 0 and the
// wider area would not be taken back.
void RunningWar::Look(const Corps& corps, std::optional<IntVector2> before, std::optional<IntVector2> after) {
    const CorpsInformation* const info = m_infos.Find(CorpsInformationKey(corps.corps_id()));
    const GuildWarCorpsJob* const job = info ? Rows<GuildWarCorpsJob>()[info->job_id()] : nullptr;
    const int sight = job ? job->sight : 0;
    const auto isSeen = [&](std::optional<IntVector2> from, IntVector2 at) {
        return from && TileDistance(*from, at) <= sight;
    };
    const auto change = [&](std::optional<IntVector2> from, std::optional<IntVector2> other, auto apply) {
        if (!from) return;
        // Places seen from both ends are left alone. With sight 2, a place 2 from the old position
        // and 3 from the new one is lost, while one at distance 2 from both keeps its record and
        // count.
        for (const IntVector2 at : GetGridArea(*from, sight))
            if (IsOnMap(at) && !isSeen(other, at)) apply(at);
    };
    change(after, before, [&](IntVector2 at) {
        m_corpsVisions.Put(VisionCorps(corps.corps_id(), Short(at.x), Short(at.y), corps.guild_id()));
        CountVision(corps.guild_id(), at, 1);
    });
    change(before, after, [&](IntVector2 at) {
        m_corpsVisions.Remove(VisionCorpsKey(corps.corps_id(), Short(at.x), Short(at.y)));
        CountVision(corps.guild_id(), at, -1);
    });
}

// To change a building's owner, call this with watches false while the record still names the old
// guild, then with true for the new one. Repeating the same call would shift the counts a second
// time.
void RunningWar::Watch(const Building& building, bool watches) {
    const auto* const row = BattleDataOf(building);
    // Guild 0 gets no sight, so its buildings leave no records or counts.
    if (building.guild_id() == 0) return;
    for (const IntVector2 at : GetGridArea(PlaceOf(building), row ? row->sight : 0)) {
        if (!IsOnMap(at)) continue;
        if (watches)
            m_buildingVisions.Put(
                VisionBuilding(building.p_place_id(), Short(at.x), Short(at.y), building.guild_id()));
        else
            m_buildingVisions.Remove(VisionBuildingKey(building.p_place_id(), Short(at.x), Short(at.y)));
        CountVision(building.guild_id(), at, watches ? 1 : -1);
    }
}

}  // namespace GuildWar
