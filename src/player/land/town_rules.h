// What towns are to the player: prices, plunder, and the colours of their names. What follows from the game
// data alone stands in data/town_util.h.
#pragma once

#include "core/enums/items.h"
#include "data/town_util.h"
#include "engine/math.h"

class UserTown;

namespace TownUtil {

// 1 for a town that the player doesn't know.
int GetBuildingLevel(const UserTown* userTown, TownBuildingType buildingType);

// What an upgrade out of the level that a TownFunctions row stands for takes, with the player's discount.
// GOLD: in place of all food and silver.
ENUM(UpgradeCostType, LORDLV, CASTLE, FOOD, SILVER, GOLD)
int GetBuildingUpgradeCost(UpgradeCostType costType, int funcId);

// Tells own towns, those within reach, other players' and nobody's apart.
engine::Color GetTownNameColor(int townId);

// Food or silver that an attack on the town brings; of other goods there is none.
int GetPlunderableAmount(int townId, EnumData::GoodsType goodsType);

// What the player has of what wins the people over.
int GetOwnResourceAmountByPopularityRecoverType(PopularityRecoveryType recoverType);

}  // namespace TownUtil
