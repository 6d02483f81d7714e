// The files that battle maps are made from: what lies on a map ("Map/4000001.xml"), and how its objects
// behave ("MapObject/Gate.xml"). A file with faults throws a MapFileError that names the first.
#pragma once

#include <optional>
#include <stdexcept>

#include "battle/field/geo_man.h"
#include "core/enums/sides.h"
#include "core/enums/world.h"
#include "engine/math.h"

class MapFileError : public std::runtime_error {
    using runtime_error::runtime_error;
};

// An object as it is put on the map.
struct MapObjectPlacement {
    int id = 0;                   // MapObjects id
    IntVector2 pivotPos{-1, -1};  // the first tile that it covers
    int initState = 0;            // of its behaviour
    int appearance = 0;
    bool isUnit = false;              // it also is a unit, …
    int levelCorrect = 0;             // … of this level, if it is a facility …
    bool forceAbsoluteLevel = false;  // … or anyhow
    std::string name = {};            // by which event scripts call the unit
    EnumData::OccupyType occuType = EnumData::OccupyType::IMPOSSIBLE;  // who may occupy it
    bool isCastle = false;
    std::string sortingLayer = {};  // empty: that of its template
    Zorvik::ObjectSide side = Zorvik::ObjectSide::ENEMY;
};

struct BattleMapFile {
    IntVector2 dimension;
    std::string prefabName;
    IntVector2 firstCameraPos{-1, -1};
    std::vector<GeoMan::Cell> cells = {};  // row after row
    std::vector<MapObjectPlacement> mapObjects = {};

    // What only the eye sees.
    struct Decoration {
        std::string id;                             // of the template "Prefabs/Map/Env/…"
        std::optional<engine::Vec3> position = {};  // none: where its template has it
        engine::Vec3 scale{1, 1, 1};
        std::string sortingLayer = {};
        std::optional<int> weathers = {};  // in which it shows; else in all
    };
    std::vector<Decoration> decorations = {};
};

// A state of a map object, and what comes with it.
struct MapObjectStatus {
    static constexpr int none = -1;

    int statusId = 0;
    std::string aniType;  // the clip that shows it
    bool isLoop = false;
    int nextStatus = none;    // follows at once
    bool setDestroy = false;  // the object is gone then
    struct TileChange {
        IntVector2 offset;  // from the object's first tile
        int fromTileId;     // only where this one shows; 0: whatever does
        int newTileId;
    };
    std::vector<TileChange> changeTiles = {};
    struct UnitChange {
        IntVector2 offset;
        bool active;
    };
    std::vector<UnitChange> changeUnits = {};  // tiles of its unit that stand or fall
};

// What moves a map object from state to state.
struct MapObjectCondition {
    std::string type;  // "HP", "Turn", "TurnWithSide", "Weather", "DiffusingFire", "event"
    struct StatusCondition {
        std::string value;
        int newStatusId;
    };
    std::vector<StatusCondition> changeStatus = {};
};

struct MapObjectProperty {
    std::vector<MapObjectCondition> conditions;
    std::vector<MapObjectStatus> statuses;

    const MapObjectStatus* GetStatus(int statusId) const;
    const MapObjectCondition* GetCondition(std::string_view type) const;  // the first of that type
    int GetLastStatusFrom(int statusId) const;  // where the states that follow by themselves end
};

// The scene of a story ("Map/EventMap_4100015.xml"): tiles that nobody may enter, and what stands there.
struct EventMapFile {
    std::vector<IntVector2> cannotMovableTiles = {};
    struct EnvObject {
        std::string name;  // of the template "Prefabs/Map/EventEnv/…"
        engine::Vec3 position;
    };
    std::vector<EnvObject> mapEnvs = {};
};

BattleMapFile ReadBattleMap(std::string_view xml);
EventMapFile ReadEventMap(std::string_view xml);
MapObjectProperty ReadMapObjectProperty(std::string_view xml);
