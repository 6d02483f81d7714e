// Prices, plunder and name colours of towns for this player. Rules that need only the game data are in
// data/town_util.h.
#pragma once

#include "core/enums/items.h"
#include "data/town_util.h"
#include "engine/math.h"

class UserTown;

namespace TownUtil {

// The level is 1 for a town that the player doesn't know.
int GetBuildingLevel(const UserTown* userTown, TownBuildingType buildingType);

// The requirements and the discounted prices of a building's upgrade; funcId (TownFunctions) stands for the
// level before it. GOLD is the price in gold in place of food and silver.
ENUM(UpgradeCostType, LORDLV, CASTLE, FOOD, SILVER, GOLD)
int GetBuildingUpgradeCost(UpgradeCostType costType, int funcId);

// The colours distinguish the player's towns, other players' towns, and free towns within and out of reach.
engine::Color GetTownNameColor(int townId);

// The food or silver that an attack on the town brings; 0 for other goods.
int GetPlunderableAmount(int townId, EnumData::GoodsType goodsType);

// How much the player owns of what a way of raising popularity costs.
int GetOwnResourceAmountByPopularityRecoverType(PopularityRecoveryType recoverType);

}  // namespace TownUtil
