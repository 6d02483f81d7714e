// The battle map as a grid of tiles: how large it is, what each tile is made of, and what stands on it apart
// from units. Positions are (column, row) from (0, 0) in the top left corner.
#pragma once

#include "core/enums/battle.h"
#include "core/int_vector2.h"
#include "core/singleton.h"
#include "engine/callback.h"

class BattleMapObject;

class GeoMan : public SceneSingleton<GeoMan> {
public:
    struct Cell {
        int terrain = 0;  // Tiles id
        EnumData::NoPass noPass = EnumData::NoPass::None;
        std::vector<BattleMapObject*> mapObjects = {};  // the lowest first
    };

    int mapID = 0;  // BattleMaps id
    // Row after row.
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

    // What a tile counts as: the topmost map object on it that has a say, or else its terrain. 0 off the map.
    int GetTileByGridPos(IntVector2 gridPos) const;
    const Cell* GetCell(IntVector2 gridPos) const;
    std::size_t IndexOf(IntVector2 gridPos) const {
        return static_cast<std::size_t>(gridPos.x + gridPos.y * m_dimension.x);
    }
    // The same for the whole map, row after row, for searches: each tile as its place in the list of types.
    const std::vector<std::uint16_t>& tileTypes() const { return m_tileTypes; }
    const std::vector<int>& GetTileTypeList() const { return m_types; }  // in the order of their first tiles

    void PutMapObject(BattleMapObject& object, const std::vector<IntVector2>& cells);
    void TakeMapObject(BattleMapObject& object);
    const std::vector<BattleMapObject*>& GetMapObjectsByGridPos(IntVector2 gridPos) const;
    BattleMapObject* GetMapObjectByGridPos(int mapObjectId, IntVector2 gridPos) const;
    void UpdateWholeTileIDs();  // after a map object has changed its state

private:
    IntVector2 m_dimension;
    std::vector<Cell> m_cells;
    std::vector<std::uint16_t> m_tileTypes;
    std::vector<int> m_types;
    std::vector<bool> m_eventNonMovableTiles;
};
