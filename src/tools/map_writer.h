// Writes the files that battle maps and the scenes of stories are made from, as ReadBattleMap and ReadEventMap
// read them. Who fights on a map stands in its event script.
#pragma once

#include "battle/field/map_files.h"

std::string WriteBattleMap(const BattleMapFile& map);
std::string WriteEventMap(const EventMapFile& map);
