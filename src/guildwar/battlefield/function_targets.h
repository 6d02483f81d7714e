// The targets of what a corps can do, and the places for new corps.
#pragma once

#include "guildwar/battlefield/move_area.h"

namespace GuildWar {

struct FunctionTarget {
    EBattleFieldObjectType type = EBattleFieldObjectType::None;
    int corpsId = 0, placeId = 0;
};
// The target that the function would hit on the tile; none when the function isn't meant for what is there.
std::optional<FunctionTarget> FindTarget(const CorpsData& corps, const GuildWarCombatActiveFunction& function,
                                         const TileData& tile);
// Whether the ground allows the function's fire, flood or rush.
bool CheckFunctionTileType(const GuildWarCombatActiveFunction& function, const TileData& tile);
// Disabled tiles lie in reach, but can't be chosen, or not now.
TileState GetTileState_CorpsFunction(const CorpsData& corps, const GuildWarCombatActiveFunction& function,
                                     const TileData& tile);

TileState GetTileState_UserFunction_CreateCorps(int jobId, const TileData& tile);
// The guild's buildings beside which corps can be created: first those that belong to the town, then from the
// top.
std::vector<BuildingData*> GetCreateCorpsPosition(const DataTables& tables, std::uint64_t guildId);
// The guild's first building beside which corps can be created, whether it stands or not.
BuildingData* GetMyGuildBuilding(const GuildData& guild);

}  // namespace GuildWar
