// Changes that an editor makes to a map before it is written.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "battle/field/map_files.h"

namespace MapEditor {

// Names of maps with their ids, such as "Ford : 4000002", in the order of the table: those that contain the
// part.
std::vector<std::string> MapNames(std::string_view part = "");

// False for a place beside the map, and for a kind that can't be a tile.
bool SetTile(BattleMapFile& map, IntVector2 gridPos, int tileId,
             EnumData::NoPass walls = EnumData::NoPass::None);
std::map<int, int> CountTiles(const BattleMapFile& map);  // the number of tiles by their kind
std::vector<IntVector2> FindUnfilledTiles(const BattleMapFile& map);
// Changes the size of the map around its middle. What lies beyond the new size is removed.
void Resize(BattleMapFile& map, IntVector2 size);

// Adds an object above those that stand there already. False when there is no such object, or no such place.
bool AddMapObject(BattleMapFile& map, int mapObjectId, IntVector2 gridPos, std::string sortingLayer = {});
// The lowest object at a place.
const MapObjectPlacement* GetMapObjectAtGridPos(const BattleMapFile& map, IntVector2 gridPos);

// deletes the lowest object; false when there is none
bool DeleteMapObject(BattleMapFile& map, IntVector2 gridPos);

// In the scene of a story nobody enters a tile that is blocked.
void BlockTile(EventMapFile& map, IntVector2 gridPos, bool isBlocked);

// How strong a side is: the mean of the middle half of its levels.
int GetLevelAvg(std::vector<int> levels);

}  // namespace MapEditor
