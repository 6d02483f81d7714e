// Writes the files that battle maps and the scenes of stories are made from, as ReadBattleMap and ReadEventMap
// read them, and the lands of the guild war. Who fights on a map stands in its event script.
#pragma once

#include "battle/field/map_files.h"
#include "guildwar/store/map_data.h"

std::string WriteBattleMap(const BattleMapFile& map);
std::string WriteEventMap(const EventMapFile& map);
std::string WriteGuildWarMap(const GuildWarMapData& map);
