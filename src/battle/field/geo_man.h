// The battle map as a grid of tiles: how large it is, what each tile is made of, and what stands on it apart
// from units. Positions are (column, row) from (0, 0) in the top left corner.
#pragma once

#include <map>
#include <memory>

#include "core/enums/battle.h"
#include "core/enums/sides.h"
#include "core/int_vector2.h"
#include "core/singleton.h"
#include "engine/objects/callback.h"

class BattleMapObject;
struct MapObjectPlacement;
struct MapObjectProperty;

class GeoMan : public SceneSingleton<GeoMan> {
public:
    GeoMan();
    ~GeoMan() override;

    struct Cell {
        int terrain = 0;  // Tiles id
        EnumData::NoPass noPass = EnumData::NoPass::None;
        std::vector<BattleMapObject*> mapObjects = {};  // the lowest first
    };

    int mapID = 0;  // BattleMaps id
    // cells: row after row.
    void SetTiles(IntVector2 dimension, std::vector<Cell> cells);
    IntVector2 dimension() const { return m_dimension; }
    int diameter() const { return std::max(m_dimension.x, m_dimension.y); }
    bool IsInside(IntVector2 gridPos) const {
        return gridPos.x >= 0 && gridPos.y >= 0 && gridPos.x < m_dimension.x && gridPos.y < m_dimension.y;
    }
    engine::Event<IntVector2> OnMapDimensionChanged;

    // The map of a story scene has no terrain, only tiles that nobody may enter.
    void SetEventMap(IntVector2 dimension);
    void SetEventNonMovableTiles(const std::vector<IntVector2>& tiles);
    bool IsEventTileMovable(IntVector2 gridPos) const {
        return IsInside(gridPos) && !m_eventNonMovableTiles[IndexOf(gridPos)];
    }

    // A tile's type: that of the topmost map object with a type, or else of the terrain. 0 off the map.
    int GetTileByGridPos(IntVector2 gridPos) const;
    const Cell* GetCell(IntVector2 gridPos) const;
    std::size_t IndexOf(IntVector2 gridPos) const {
        return static_cast<std::size_t>(gridPos.x + gridPos.y * m_dimension.x);
    }
    // The types of all tiles, row after row, for searches. Each entry is a place in GetTileTypeList.
    const std::vector<std::uint16_t>& tileTypes() const { return m_tileTypes; }
    // Tiles ids, in the order of their first tiles
    const std::vector<int>& GetTileTypeList() const { return m_types; }

    // Puts an object on the map; its tiles off the map are left out. Throws for one that the game data
    // doesn't have, and for one that has no room at all.
    BattleMapObject& CreateNewMapObject(const MapObjectPlacement& placement);
    engine::Event<BattleMapObject&> OnMapObjectCreated;
    const std::vector<std::unique_ptr<BattleMapObject>>& mapObjects() const { return m_mapObjects; }
    // The objects on a tile, the lowest first, also those that are gone for now.
    const std::vector<BattleMapObject*>& GetMapObjectsByGridPos(IntVector2 gridPos) const;
    BattleMapObject* GetMapObjectByGridPos(int mapObjectId, IntVector2 gridPos) const;
    // Gives all objects on the tile to a side. Answers who owned the last one before; the same side when
    // there are no objects.
    Zorvik::UnitSide CaptureMapObjects(IntVector2 gridPos, Zorvik::UnitSide side);
    void UpdateWholeTileIDs();  // called after a map object has changed what tiles count as

private:
    const MapObjectProperty& GetObjectProperties(std::string_view name);

    IntVector2 m_dimension;
    std::vector<Cell> m_cells;
    std::vector<std::uint16_t> m_tileTypes;
    std::vector<int> m_types;
    std::vector<bool> m_eventNonMovableTiles;
    std::vector<std::unique_ptr<BattleMapObject>> m_mapObjects;
    std::map<std::string, std::unique_ptr<MapObjectProperty>, std::less<>> m_objectProperties;
};
