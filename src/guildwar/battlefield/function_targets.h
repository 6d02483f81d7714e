// At whom a corps can aim what it does, and where new corps come from.
#pragma once

#include "guildwar/battlefield/move_area.h"

namespace GuildWar {

struct FunctionTarget {
    EBattleFieldObjectType type = EBattleFieldObjectType::None;
    int corpsId = 0, placeId = 0;
};
// Whom the function would meet on the tile; none when that is nobody it is for.
std::optional<FunctionTarget> FindTarget(const CorpsData& corps, const GuildWarCombatActiveFunction& function,
                                         const TileData& tile);
// Whether fire, a flood or a rush is possible there.
bool CheckFunctionTileType(const GuildWarCombatActiveFunction& function, const TileData& tile);
// Disabled is what lies in reach and can't be chosen, or not now.
TileState GetTileState_CorpsFunction(const CorpsData& corps, const GuildWarCombatActiveFunction& function,
                                     const TileData& tile);

TileState GetTileState_UserFunction_CreateCorps(int jobId, const TileData& tile);
// The guild's buildings beside which corps can be created: first those that belong to the town, then from the
// top.
std::vector<BuildingData*> GetCreateCorpsPosition(const DataTables& tables, std::uint64_t guildId);
// The first of them as the guild has them, whether it stands or not.
BuildingData* GetMyGuildBuilding(const GuildData& guild);

}  // namespace GuildWar
