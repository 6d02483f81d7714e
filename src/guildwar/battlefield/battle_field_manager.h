// Handles the player's selections, targets and orders on the land of a guild war. The screen tells where
// tiles are tapped, and shows the tiles of the choice: DataTables::tileCandidatesData.
#pragma once

#include "guildwar/battlefield/function_targets.h"

struct GuildWarPing;

namespace GuildWar {

class GuildWarBattleFieldManager {
public:
    enum class SelectionStates {
        NoSelect,
        SelectCorps,
        SelectBuilding,
        SelectUserFunctionTargetTile,  // for a new corps
        SelectCorpsFunctionTargetTile,
        SelectCorpsMove
    };
    struct NewCorps {
        int jobId = 0, jobTypeId = 0, faceUnitId = 0, faceSkinItemId = 0, militaryPower = 0;
        bool isFree = true;
    };

    // `me` is the player's guild and user.
    GuildWarBattleFieldManager(DataTables& tables, UserKey me) : m_tables(tables), m_me(me) {}

    engine::Event<> onSelectionChanged;
    SelectionStates GetSelectionState() const { return m_state; }
    CorpsData* GetSelectedCorps() const { return m_corps.get(); }
    CorpsData* GetSelectedMyCorps() const { return m_corps && IsMine(*m_corps) ? m_corps.get() : nullptr; }
    BuildingData* GetSelectedBuild() const { return m_building.get(); }
    const GuildWarCombatActiveFunction* GetTargetCorpsFunction() const { return m_function; }
    const GuildWarPing* GetTargetPing() const { return m_ping; }  // the mark that the next tap sets

    bool IsInWar() const { return m_tables.myUser() != nullptr; }  // otherwise the player only watches

    // Corps and buildings out of sight can't be selected.
    void SelectCorps(CorpsData& corps);
    void SelectBuilding(BuildingData& building);
    void SelectNothing();

    // The next functions let the player choose a tile.
    void StartCreateCorps(const NewCorps& corps);
    void StartCorpsMove();
    void StartCorpsActiveFunction(int functionId);
    void StartPing(int pingId);  // gives up any other choice of a tile
    void CancelPing();
    void CancelTargeting();

    void TrySelectTile(TileKey at);
    // Drops a selection that has gone or is out of sight. Called at the end of each frame.
    void UpdateSelectState();

    // Keeps corps from taking orders until the request is answered.
    void Await(int requestIndex);
    bool IsBlockInput() const { return !m_unanswered.empty(); }
    void OnResponse(int requestIndex) { std::erase(m_unanswered, requestIndex); }

private:
    bool IsMine(const CorpsData& corps) const { return corps.user_id() == m_me.user_id(); }
    void Enter(SelectionStates state, CorpsData* corps = nullptr, BuildingData* building = nullptr);
    void ShowCandidates();
    void SelectOn(TileData& tile);

    DataTables& m_tables;
    const UserKey m_me;
    SelectionStates m_state = SelectionStates::NoSelect;
    std::shared_ptr<CorpsData> m_corps;
    std::shared_ptr<BuildingData> m_building;
    const GuildWarCombatActiveFunction* m_function = nullptr;
    const GuildWarPing* m_ping = nullptr;
    NewCorps m_newCorps;
    std::vector<int> m_unanswered;
};

}  // namespace GuildWar
