/*
 * Changes maps that the caller holds in memory; nothing here saves them. Cells lie row by row in
 * one vector, so tile and index are turned into each other with the map's width, and the dimension
 * must always fit the number of cells. SetTile, AddMapObject and DeleteMapObject return false and
 * leave the map as it was when the tile or id doesn't fit.
 */
#include "tools/map_editor.h"

#include <numeric>

#include "data/tables/battle_maps.h"
#include "data/tables/map_objects.h"
#include "data/tables/tiles.h"

std::vector<std::string> MapEditor::MapNames(std::string_view part) {
    std::vector<std::string> names;
    for (const BattleMap& map : Rows<BattleMap>())
        names.push_back(std::string(map.name) + " : " + std::to_string(map.id));
    // The search covers the whole "name : id", so a part of either finds the map, and an empty
    // part keeps them all. Case matters.
    std::erase_if(names, [part](const std::string& name) { return name.find(part) == std::string::npos; });
    return names;
}

// ---- Tiles

static bool IsOn(IntVector2 size, IntVector2 place) {
    return place.x >= 0 && place.y >= 0 && place.x < size.x && place.y < size.y;
}

bool MapEditor::SetTile(BattleMapFile& map, IntVector2 gridPos, int tileId, EnumData::NoPass walls) {
    if (!IsOn(map.dimension, gridPos) || !Rows<Tile>()[tileId]) return false;
    // On a map 10 wide, tile (3, 2) is cell 3 + 2 * 10 = 23.
    GeoMan::Cell& cell = map.cells[static_cast<std::size_t>(gridPos.x + gridPos.y * map.dimension.x)];
    cell.terrain = tileId;
    cell.noPass = walls;
    return true;
}

std::map<int, int> MapEditor::CountTiles(const BattleMapFile& map) {
    std::map<int, int> counts;
    for (const GeoMan::Cell& cell : map.cells)
        if (cell.terrain != 0) ++counts[cell.terrain];
    return counts;
}

std::vector<IntVector2> MapEditor::FindUnfilledTiles(const BattleMapFile& map) {
    std::vector<IntVector2> unfilled;
    // Goes from index back to tile: with a width of 10, cell 23 is (3, 2).
    for (int i = 0; i < std::ssize(map.cells); ++i)
        if (map.cells[static_cast<std::size_t>(i)].terrain == 0)
            unfilled.emplace_back(i % map.dimension.x, i / map.dimension.x);
    return unfilled;
}

void MapEditor::Resize(BattleMapFile& map, IntVector2 size) {
    // Keeps the middle in place. From 10 to 15 wide the shift is 7 - 5 = 2; from 10 to 7 it is 3 -
    // 5 = -2, which cuts two columns on the left and one on the right. Halving each size by itself
    // makes the way back shift by exactly the opposite.
    const IntVector2 shift{size.x / 2 - map.dimension.x / 2, size.y / 2 - map.dimension.y / 2};
    std::vector<GeoMan::Cell> cells(static_cast<std::size_t>(size.x) * static_cast<std::size_t>(size.y));
    // Needs the old dimension to find each tile, so map.dimension may change only after this loop.
    // New cells that nothing is copied to keep their default values.
    for (int i = 0; i < std::ssize(map.cells); ++i) {
        const IntVector2 place = IntVector2(i % map.dimension.x, i / map.dimension.x) + shift;
        if (IsOn(size, place))
            cells[static_cast<std::size_t>(place.x + place.y * size.x)] =
                map.cells[static_cast<std::size_t>(i)];
    }
    map.cells = std::move(cells);
    map.dimension = size;
    // Objects move first and are checked against the new size afterwards; the other order would
    // remove the wrong ones.
    for (MapObjectPlacement& placed : map.mapObjects) placed.pivotPos = placed.pivotPos + shift;
    std::erase_if(map.mapObjects, [&](const auto& placed) { return !IsOn(size, placed.pivotPos); });
    // (-1, -1) is a mark and not a place, so it must not be shifted.
    if (map.firstCameraPos != IntVector2(-1, -1)) map.firstCameraPos = map.firstCameraPos + shift;
}

// ---- Objects on tiles

bool MapEditor::AddMapObject(BattleMapFile& map, int mapObjectId, IntVector2 gridPos,
                             std::string sortingLayer) {
    const MapObject* const row = Rows<MapObject>()[mapObjectId];
    if (!row || !IsOn(map.dimension, gridPos)) return false;
    // A layer that the caller names wins over the one that follows from the object's row.
    if (sortingLayer.empty()) sortingLayer = row->isFloor ? "FloorMapObjects" : "MapObjects";
    map.mapObjects.push_back({.id = mapObjectId,
                              .pivotPos = gridPos,
                              .initState = 1,
                              .name = std::string(row->name),
                              .sortingLayer = std::move(sortingLayer)});
    return true;
}

// Looks at pivots alone, and of several objects on a tile it gives the one placed first. The
// pointer holds until the map's list of objects changes.
const MapObjectPlacement* MapEditor::GetMapObjectAtGridPos(const BattleMapFile& map, IntVector2 gridPos) {
    const auto found = std::ranges::find(map.mapObjects, gridPos, &MapObjectPlacement::pivotPos);
    return found == map.mapObjects.end() ? nullptr : &*found;
}

bool MapEditor::DeleteMapObject(BattleMapFile& map, IntVector2 gridPos) {
    const auto found = std::ranges::find(map.mapObjects, gridPos, &MapObjectPlacement::pivotPos);
    if (found == map.mapObjects.end()) return false;
    // Removes one object per call, so a tile with several needs several calls.
    map.mapObjects.erase(found);
    return true;
}

void MapEditor::BlockTile(EventMapFile& map, IntVector2 gridPos, bool isBlocked) {
    // Erasing first keeps a tile from being listed twice when it is blocked again, and is all that
    // unblocking needs.
    std::erase(map.cannotMovableTiles, gridPos);
    if (isBlocked) map.cannotMovableTiles.push_back(gridPos);
}

int MapEditor::GetLevelAvg(std::vector<int> levels) {
    std::ranges::sort(levels);
    // Leaves out the lowest and highest quarter, which is why the levels are sorted: of 8 levels,
    // those at 2 to 5 are used.
    const auto count = std::ssize(levels), first = count * 100 / 400, last = count * 300 / 400;
    const int sum = std::accumulate(levels.begin() + first, levels.begin() + last, 1);
    // With no level or a single one the range is empty, and 0 is returned instead of dividing by
    // zero.
    return first == last ? 0 : sum / static_cast<int>(last - first);
}
