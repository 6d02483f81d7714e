/*
 * Keeps what the player has selected or is aiming, and turns a tap on a tile into a selection, a
 * ping or an order. A new state goes through Enter, which stores the corps or building, lets
 * ShowCandidates mark the tiles for it and then raises onSelectionChanged. TrySelectTile reads
 * those marks again: while a corps or a new corps is aimed, only an Enabled tile leads to an
 * order. A ping lies over the current state in m_ping instead of being a state. UpdateSelectState
 * must be called regularly to drop what is gone or out of sight.
 */
#include "guildwar/battlefield/battle_field_manager.h"

#include "data/tables/guild_war.h"
#include "guildwar/backend/manager.h"

namespace GuildWar {

using enum GuildWarBattleFieldManager::SelectionStates;

void GuildWarBattleFieldManager::Enter(SelectionStates state, CorpsData* corps, BuildingData* building) {
    m_state = state;
    // Sharing ownership keeps a corps or building readable after the tables have dropped it, until
    // UpdateSelectState notices. The new pointer is made before the old one is released, so
    // CancelTargeting can pass in m_corps itself.
    m_corps = corps ? corps->shared_from_this() : nullptr;
    m_building = building ? building->shared_from_this() : nullptr;
    // Each new state ends a ping that waits for its tile. That is why StartPing sets m_ping only
    // after CancelTargeting.
    m_ping = nullptr;
    ShowCandidates();
    onSelectionChanged.Raise();
}

// The functions that tell the state of tiles may outlive the screen: they keep what they need.
void GuildWarBattleFieldManager::ShowCandidates() {
    TileCandidatesData& candidates = m_tables.tileCandidatesData;
    if (m_state == NoSelect) candidates.SetTileCandidatesStates_NoSelect();
    if (m_state == SelectionStates::SelectCorps) candidates.SetTileCandidatesStates_SelectCorps(*m_corps);
    if (m_state == SelectionStates::SelectBuilding)
        candidates.SetTileCandidatesStates_SelectBuilding(*m_building);
    if (m_state == SelectUserFunctionTargetTile) {
        std::vector<std::pair<BuildingData*, int>> places;
        for (BuildingData* const building : GetCreateCorpsPosition(m_tables, m_me.guild_id()))
            places.emplace_back(building, building->corpsSpawnDistance());
        candidates.SetTileCandidatesStates_UserFunction(places, [jobId = m_newCorps.jobId](TileData& tile) {
            return GetTileState_UserFunction_CreateCorps(jobId, tile);
        });
    }
    if (m_state == SelectCorpsFunctionTargetTile)
        candidates.SetTileCandidatesStates_CorpsFunction(
            *m_corps, [corps = m_corps, function = m_function](TileData& tile) {
                return GetTileState_CorpsFunction(*corps, *function, tile);
            });
    if (m_state == SelectCorpsMove)
        candidates.SetTileCandidatesStates_CorpsFunction(
            *m_corps, [corps = m_corps, foundAt = -1](TileData& tile) mutable {
                // Paths are searched once per time stamp, not once per tile: if 200 tiles are
                // asked at stamp 5000, the first one updates the paths and 199 use them. foundAt
                // begins at -1, so the first tile also searches when the time is 0, as it is for a
                // corps without tables.
                const int now = corps->GetDataTables() ? corps->GetDataTables()->GetCurrentTimeStamp() : 0;
                if (std::exchange(foundAt, now) != now) UpdateMovePaths(*corps);
                return GetTileState_CorpsCustomFunction_Move(*corps, tile);
            });
}

void GuildWarBattleFieldManager::SelectNothing() { Enter(NoSelect); }
void GuildWarBattleFieldManager::SelectCorps(CorpsData& corps) {
    // A corps out of the guild's sight is ignored, and the current selection stays.
    if (corps.isInGuildSight()) Enter(SelectionStates::SelectCorps, &corps);
}
void GuildWarBattleFieldManager::SelectBuilding(BuildingData& building) {
    if (building.isInClientVision()) Enter(SelectionStates::SelectBuilding, nullptr, &building);
}

// ---- Aiming

void GuildWarBattleFieldManager::StartCreateCorps(const NewCorps& corps) {
    if (GetCreateCorpsPosition(m_tables, m_me.guild_id()).empty()) return;
    // The corps is stored before Enter, because ShowCandidates reads its job from there;
    // m_function is set ahead of Enter for the same reason.
    m_newCorps = corps;
    Enter(SelectUserFunctionTargetTile);
}
void GuildWarBattleFieldManager::StartCorpsMove() {
    if (CorpsData* const corps = GetSelectedMyCorps(); corps && corps->isInGuildSight())
        Enter(SelectCorpsMove, corps);
}
void GuildWarBattleFieldManager::StartCorpsActiveFunction(int functionId) {
    const auto* const function = Rows<GuildWarCombatActiveFunction>()[functionId];
    CorpsData* const corps = GetSelectedMyCorps();
    if (!function || function->actionId.empty() || !corps || !corps->isInGuildSight()) return;
    m_function = function;
    Enter(SelectCorpsFunctionTargetTile, corps);
}
void GuildWarBattleFieldManager::CancelTargeting() {
    // Placing a new corps falls back to no selection, while a move or a function falls back to its
    // corps. Plain selections stay as they are.
    if (m_state == SelectUserFunctionTargetTile) SelectNothing();
    if (m_state == SelectCorpsFunctionTargetTile || m_state == SelectCorpsMove)
        Enter(SelectionStates::SelectCorps, m_corps.get());
}

void GuildWarBattleFieldManager::StartPing(int pingId) {
    const GuildWarPing* const ping = Rows<GuildWarPing>()[pingId];
    if (!ping) return;
    CancelTargeting();
    m_ping = ping;
    // Over a selected corps or building, the marks of that selection stay in place.
    if (m_state == NoSelect) m_tables.tileCandidatesData.SetTileCandidatesStates_SelectPingTargetTile(pingId);
    onSelectionChanged.Raise();
}
void GuildWarBattleFieldManager::CancelPing() {
    if (!std::exchange(m_ping, nullptr)) return;
    // The marks of the state beneath the ping are restored.
    ShowCandidates();
    onSelectionChanged.Raise();
}

// ---- Tapping

void GuildWarBattleFieldManager::Await(int requestIndex) {
    // A negative number stands for an order that was not sent and gets no answer, so it must not
    // be waited for.
    if (requestIndex >= 0) m_unanswered.push_back(requestIndex);
}

static bool CanMove(const CorpsData& corps) {
    // The first Move entry decides, and a negative key there means that the corps can't move.
    for (const CorpsCustomFunctionData& action : corps.customFunctions)
        if (ECorpsCustomActionType{action.custom_action_type()} == ECorpsCustomActionType::Move)
            return action.custom_action_key() >= 0;
    return false;
}

void GuildWarBattleFieldManager::SelectOn(TileData& tile) {
    BuildingData* const building = tile.OnBuild();
    CorpsData* const corps = tile.OnCorps();
    if (!tile.isInClientVision()) return;
    // A building wins over a corps on the same tile. Tapping the selected building again changes
    // nothing, while a second tap on the player's own selected corps starts a move.
    if (building) {
        if (building != m_building.get()) SelectBuilding(*building);
    } else if (corps && corps == m_corps.get() && IsMine(*corps)) {
        if (CanMove(*corps)) StartCorpsMove();
    } else if (corps) {
        SelectCorps(*corps);
    }
}

void GuildWarBattleFieldManager::TrySelectTile(TileKey at) {
    TileData* const tile = m_tables.tileDataTables[at];
    if (!tile) return;
    // The ping comes before everything else. Without a user in the war nothing is sent, but the
    // ping ends all the same.
    if (m_ping) {
        if (m_tables.myUser()) Manager::instance().RequestNoticePing(m_ping->id, at);
        return CancelPing();
    }
    // The comparison relies on the order of the enum: the plain selections must stand before the
    // aiming states.
    if (m_state <= SelectionStates::SelectBuilding) return SelectOn(*tile);

    if (m_tables.tileCandidatesData.GetTileState(at) != TileState::Enabled) return;
    if (m_state == SelectUserFunctionTargetTile) {
        Manager::instance().RequestCreateCorps(at, m_newCorps.jobId, m_newCorps.jobTypeId,
                                               m_newCorps.faceUnitId, m_newCorps.faceSkinItemId,
                                               m_newCorps.militaryPower, m_newCorps.isFree);
        // The aim ends without waiting for the answer, so a second tap can't order the same corps
        // again.
        return SelectNothing();
    }
    if (IsBlockInput()) return;
    if (m_state == SelectCorpsMove)
        return Await(Manager::instance().RequestMoveCorps(GetMovePath(m_tables, at), m_corps->corps_id()));
    // A tile can be Enabled and still give no target here; then nothing is sent and the aiming
    // goes on.
    if (const auto target = FindTarget(*m_corps, *m_function, *tile))
        Await(Manager::instance().RequestDoCorpsFunction(
            *m_corps, *m_function, {ToInt(target->type), target->corpsId, target->placeId, at}));
}

void GuildWarBattleFieldManager::UpdateSelectState() {
    const bool isLost = (m_corps && (!m_corps->GetDataTables() || !m_corps->isInGuildSight())) ||
                        (m_building && (!m_building->GetDataTables() || !m_building->isInClientVision()));
    if (!isLost) return;
    // SelectNothing clears m_ping, so the ping is kept aside and started again over the empty
    // selection, now with its own marks.
    const GuildWarPing* const ping = m_ping;
    SelectNothing();
    if (ping) StartPing(ping->id);
}

}  // namespace GuildWar
