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

    // What a tile counts as: the topmost map object on it that has a say, or else its terrain. 0 off the map.
    int GetTileByGridPos(IntVector2 gridPos) const;
    const Cell* GetCell(IntVector2 gridPos) const;
    std::size_t IndexOf(IntVector2 gridPos) const {
        return static_cast<std::size_t>(gridPos.x + gridPos.y * m_dimension.x);
    }
    // The same for the whole map, row after row, for searches.
    const std::vector<int>& tileIds() const { return m_tileIds; }
    std::vector<int> GetTileTypeList() const;

    void PutMapObject(BattleMapObject& object, const std::vector<IntVector2>& cells);
    void TakeMapObject(BattleMapObject& object);
    const std::vector<BattleMapObject*>& GetMapObjectsByGridPos(IntVector2 gridPos) const;
    BattleMapObject* GetMapObjectByGridPos(int mapObjectId, IntVector2 gridPos) const;
    void UpdateWholeTileIDs();  // after a map object has changed its state

private:
    IntVector2 m_dimension;
    std::vector<Cell> m_cells;
    std::vector<int> m_tileIds;
};
