// Writes the files that battle maps and the scenes of stories are made from, as ReadBattleMap and
// ReadEventMap read them, and the lands of the guild war. Who fights on a map stands in its event script;
// units that an editor has put there are written for the editor alone, who reads them with ReadMapEditData.
#pragma once

#include "battle/field/map_files.h"
#include "guildwar/store/map_data.h"

struct UnitEditData {
    static constexpr int slot = 1;  // the unitId of a place where a hero can be deployed

    int unitId = slot;
    IntVector2 gridPos{};
    Zorvik::UnitSide unitSide = Zorvik::UnitSide::OWN;
    Zorvik::UnitDirection faceDirection = Zorvik::UnitDirection::back;
    int exp = 0, levelCorrect = -2, group = 1, appearance = 0;
    bool isLeader = false;
    int aiType = 6, aiPriorityCorrect = 0;
    std::string aiTarget = {};  // only the aiTypes 0 and 10 have a target
    int slotOrder = -1, slotType = 0, slotTeamFaction = 1;
};

// How the sea looks, which is one of the map's decorations.
struct OceanEditData {
    engine::Color horizonColor = {};
    std::string texture = {};
    engine::Vec2 textureOffset = {};
    std::array<float, 4> waveSpeed{};
    float waveScale = 1;
};

struct MapEditData {
    std::vector<UnitEditData> units = {};
    OceanEditData ocean = {};
};
MapEditData ReadMapEditData(std::string_view xml);  // reads what ReadBattleMap passes over
std::string WriteBattleMap(const BattleMapFile& map, const MapEditData& edited = {});
std::string WriteEventMap(const EventMapFile& map);
std::string WriteGuildWarMap(const GuildWarMapData& map);
