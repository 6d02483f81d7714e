// The files that battle maps are made from: what lies on a map ("Map/4000001.xml"), and how its objects
// behave ("MapObject/Gate.xml"). A file with faults throws a MapFileError that names the first fault.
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
    IntVector2 pivotPos{-1, -1};  // the first tile that the object covers
    int initState = 0;            // the first state of the object's behaviour
    int appearance = 0;
    bool isUnit = false;              // the object is a unit, too
    int levelCorrect = 0;             // the level of a facility's unit
    bool forceAbsoluteLevel = false;  // levelCorrect is the level of any unit
    std::string name = {};            // event scripts call the unit by this name
    EnumData::OccupyType occuType = EnumData::OccupyType::IMPOSSIBLE;  // the sides that may occupy the object
    bool isCastle = false;
    std::string sortingLayer = {};  // empty: the template's own
    Zorvik::ObjectSide side = Zorvik::ObjectSide::ENEMY;
};

struct BattleMapFile {
    IntVector2 dimension;
    std::string prefabName;
    IntVector2 firstCameraPos{-1, -1};
    std::vector<GeoMan::Cell> cells = {};  // row after row
    std::vector<MapObjectPlacement> mapObjects = {};

    // Something that is only seen: it changes nothing in the battle.
    struct Decoration {
        static constexpr std::string_view sea = "Ocean";  // the id of what only a map editor shows

        std::string id;                             // the template "Prefabs/Map/Env/…"
        std::optional<engine::Vec3> position = {};  // none: where the template has it
        engine::Vec3 scale{1, 1, 1};
        std::string sortingLayer = {};
        std::optional<int> weathers = {};  // the weathers in which it shows; none: all
    };
    std::vector<Decoration> decorations = {};
};

// A state of a map object, and what comes with it.
struct MapObjectStatus {
    static constexpr int none = -1;

    int statusId = 0;
    std::string aniType;  // the clip that shows it
    bool isLoop = false;
    int nextStatus = none;    // the state that follows at once
    bool setDestroy = false;  // the object is gone in this state
    struct TileChange {
        IntVector2 offset;  // from the object's first tile
        int fromTileId;     // only tiles that count as this one change; 0: all
        int newTileId;
    };
    std::vector<TileChange> changeTiles = {};
    struct UnitChange {
        IntVector2 offset;
        bool active;
    };
    std::vector<UnitChange> changeUnits = {};  // tiles of the object's unit that stand or fall
};

// A condition that moves a map object to another state.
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
    int GetLastStatusFrom(int statusId) const;  // the last of the states that follow by themselves
};

// The scene of a story ("Map/EventMap_4100015.xml"): tiles that nobody may enter, and what stands there.
struct EventMapFile {
    std::vector<IntVector2> cannotMovableTiles = {};
    struct EnvObject {
        std::string name;  // the template "Prefabs/Map/EventEnv/…"
        engine::Vec3 position;
    };
    std::vector<EnvObject> mapEnvs = {};
};

BattleMapFile ReadBattleMap(std::string_view xml);
EventMapFile ReadEventMap(std::string_view xml);
MapObjectProperty ReadMapObjectProperty(std::string_view xml);
