/*
 * Keeps what the player has selected and works out the tiles among which he can choose, each with
 * a state. The setters go through Select, which replaces the whole selection at once. The tiles
 * are found only when somebody asks for them, and anew when the time stamp has changed, so that
 * they follow a corps that moves.
 */
#include "guildwar/entities/tile_candidates.h"

#include "data/tables/guild_war.h"
#include "guildwar/entities/data_tables.h"

namespace GuildWar {

using enum TileCandidatesStates;
// Caps the ranges of buildings too: a range of 5 counts as 3, while 2 stays 2.
constexpr int corpsReach = 3;

// Drops the sources and the state function of the previous choice, so a setter must fill them
// after this call. The -1 makes the next tileCandidates() search again even within the same time
// stamp.
void TileCandidatesData::Select(TileCandidatesStates state, CorpsData* corps, BuildingData* building) {
    m_state = state;
    m_corps = corps ? corps->shared_from_this() : nullptr;
    m_building = building ? building->shared_from_this() : nullptr;
    m_sources.clear();
    m_getTileState = nullptr;
    m_foundAt = -1;
}

void TileCandidatesData::SetTileCandidatesStates_NoSelect() { Select(NoSelect, nullptr, nullptr); }
void TileCandidatesData::SetTileCandidatesStates_SelectCorps(CorpsData& corps) {
    if (corps.isInGuildSight()) Select(SelectCorps, &corps, nullptr);
}
void TileCandidatesData::SetTileCandidatesStates_SelectBuilding(BuildingData& building) {
    if (building.isInClientVision()) Select(SelectBuilding, nullptr, &building);
}
void TileCandidatesData::SetTileCandidatesStates_UserFunction(
    const std::vector<std::pair<BuildingData*, int>>& buildings, GetTileStateFunction getTileState) {
    if (buildings.empty()) return;
    Select(SelectUserFunctionTargetTile, nullptr, nullptr);
    for (const auto& [building, range] : buildings)
        m_sources.push_back({building->shared_from_this(), range});
    m_getTileState = std::move(getTileState);
}
void TileCandidatesData::SetTileCandidatesStates_CorpsFunction(CorpsData& corps,
                                                               GetTileStateFunction getTileState) {
    if (!corps.isInGuildSight()) return;
    Select(SelectCorpsFunctionTargetTile, &corps, nullptr);
    m_getTileState = std::move(getTileState);
}
void TileCandidatesData::SetTileCandidatesStates_SelectPingTargetTile(int p_pingId) {
    if (!Rows<GuildWarPing>().Contains(p_pingId)) return;
    const auto corps = m_corps;
    const auto building = m_building;
    // The state records where the choice began. No tiles are listed in these three states.
    const auto state = corps      ? SelectCorps_SelectPingTargetTile
                       : building ? SelectBuilding_SelectPingTargetTile
                                  : NoSelect_SelectPingTargetTile;
    Select(state, corps.get(), building.get());
}

// A tile within reach of several sources is listed once, with the state it got first. The state
// function, if there is one, overrides the given state.
void TileCandidatesData::AddAround(TileData* center, int range, TileState state) {
    if (!center) return;
    auto tiles = m_tables.tileDataTables.Around(center->GridPos, range);
    tiles.insert(tiles.begin(), center);
    for (TileData* const tile : tiles)
        if (std::ranges::find(m_candidates, tile, &Candidate::tile) == m_candidates.end())
            m_candidates.push_back({tile, m_getTileState ? m_getTileState(*tile) : state});
}

const std::vector<TileCandidatesData::Candidate>& TileCandidatesData::tileCandidates() {
    const int now = m_tables.GetCurrentTimeStamp();
    // Stores the new time stamp and compares the previous one. The answers of the state function
    // are thus kept for as long as the stamp stays the same.
    if (std::exchange(m_foundAt, now) == now) return m_candidates;
    m_candidates.clear();
    if (m_state == SelectCorps) AddAround(m_corps->tile, 0, TileState::Selected);
    if (m_state == SelectBuilding) AddAround(m_building->tile, 0, TileState::Selected);
    if (m_state == SelectCorpsFunctionTargetTile) AddAround(m_corps->tile, corpsReach, TileState::None);
    for (const Source& source : m_sources)
        AddAround(source.building->tile, std::min(source.range, corpsReach), TileState::None);
    return m_candidates;
}

TileCandidatesData::TileState TileCandidatesData::GetTileState(TileKey at) {
    for (const Candidate& candidate : tileCandidates())
        if (candidate.tile->GridPos == at) return candidate.state;
    return TileState::None;
}

}  // namespace GuildWar
