// Where a corps can go in one move, and on which way.
#pragma once

#include "guildwar/entities/data_tables.h"

namespace GuildWar {

using TileState = TileCandidatesData::TileState;

// The highest total cost of the tiles of one move.
int GetMovePoints(const CorpsData& corps);

// Finds the cheapest ways to the tiles around a corps: TileData::moveCost, -1 where none leads, and
// moveBeforePath. Corps of the own guild don't bar the way; other corps and buildings do.
void UpdateMovePaths(const CorpsData& corps);
// The way that UpdateMovePaths has found to a tile, with both ends.
std::vector<TileKey> GetMovePath(const DataTables& tables, TileKey target);

// Call UpdateMovePaths before. Disabled tiles can't be reached now.
TileState GetTileState_CorpsCustomFunction_Move(const CorpsData& corps, const TileData& tile);

}  // namespace GuildWar
