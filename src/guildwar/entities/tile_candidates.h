// The tiles among which the player chooses. They move with the corps or building from which the choice
// starts.
#pragma once

#include <functional>

#include "guildwar/entities/building.h"
#include "guildwar/entities/corps.h"

namespace GuildWar {

ENUM(TileCandidatesStates, NoSelect, SelectCorps, SelectBuilding, SelectUserFunctionTargetTile,
     SelectCorpsFunctionTargetTile, NoSelect_SelectPingTargetTile, SelectCorps_SelectPingTargetTile,
     SelectBuilding_SelectPingTargetTile)

class TileCandidatesData {
public:
    CLASS_ENUM(TileState, None, Selected, Enabled, Disabled)
    using GetTileStateFunction = std::function<TileState(TileData&)>;
    struct Candidate {
        TileData* tile;
        TileState state;
    };

    explicit TileCandidatesData(DataTables& tables) : m_tables(tables) {}

    // Corps and buildings out of sight can't be selected: then nothing changes.
    void SetTileCandidatesStates_NoSelect();
    void SetTileCandidatesStates_SelectCorps(CorpsData& corps);
    void SetTileCandidatesStates_SelectBuilding(BuildingData& building);
    // The player chooses a target within so many tiles of any of these buildings.
    void SetTileCandidatesStates_UserFunction(const std::vector<std::pair<BuildingData*, int>>& buildings,
                                              GetTileStateFunction getTileState);
    void SetTileCandidatesStates_CorpsFunction(CorpsData& corps, GetTileStateFunction getTileState);
    // The player chooses a place for a mark; what is selected stays selected.
    void SetTileCandidatesStates_SelectPingTargetTile(int p_pingId);

    TileCandidatesStates tileCandidatesStates() const { return m_state; }
    // The selected corps, even when it has gone meanwhile: it has no GetDataTables() then.
    CorpsData* selectedCorps() const { return m_corps.get(); }
    BuildingData* selectedBuilding() const { return m_building.get(); }

    const std::vector<Candidate>& tileCandidates();
    TileState GetTileState(TileKey at);

private:
    struct Source {
        std::shared_ptr<BuildingData> building;
        int range;
    };
    void Select(TileCandidatesStates state, CorpsData* corps, BuildingData* building);
    void AddAround(TileData* center, int range, TileState state);

    DataTables& m_tables;
    TileCandidatesStates m_state = TileCandidatesStates::NoSelect;
    std::shared_ptr<CorpsData> m_corps;
    std::shared_ptr<BuildingData> m_building;
    std::vector<Source> m_sources;
    GetTileStateFunction m_getTileState;
    std::vector<Candidate> m_candidates;
    int m_foundAt = -1;  // time stamp at which the candidates were found
};

}  // namespace GuildWar
