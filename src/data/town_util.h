// Questions to the game data about towns: their buildings by level, and how much their people like who rules
// them. Rules that depend on the player are in player/land/town_rules.h.
#pragma once

#include "core/enums/world.h"
#include "data/columns.h"

struct TownFunction;

namespace TownUtil {

using EnumData::PopularityRecoveryType;
using EnumData::TownBuildingType;

// A building's TownFunctionGroups id and highest level in a town. The stores of the whole nation are the same
// everywhere, and their groups are not of that table.
int GetFunctionGroupId(int townId, TownBuildingType buildingType);
int GetBuildingMaxLevel(int townId, TownBuildingType buildingType);
// The TownFunctions id of a group at a level; 0 when there is none.
int GetFunctionIdByLevel(int funcGroupId, int lev);
// The first of the levels at which a building looks the same.
constexpr int GetBuildingLookStepLevel(int lev) { return lev < 4 ? 1 : lev < 7 ? 4 : 7; }
// A building's name, such as "Safe", and that of its pictures. Plants go by their kind, such as "Fish".
std::string GetBuildingName(int townId, TownBuildingType buildingType);
std::string GetClipName(int townId, TownBuildingType buildingType);
// A building's price after a discount in percent.
int GetDiscountedPrice(int full, int discount);
// What a TownFunctions row does with so many percent more from leaders, as a number and in the player's
// language.
int GetUpgradeEffect(const TownFunction& function, int bonus);
std::string GetUpgradeEffectString(int funcId, int bonus);

std::string_view GetFarmName(int townId);  // keys
std::string_view GetMarketName(int townId);
EnumData::FoodPlantType GetFoodPlantType(int townId);
EnumData::SilverPlantType GetSilverPlantType(int townId);
// Where leaders' effects on a plant apply: each kind of plant is a range of its own. Throws for other
// buildings.
EnumData::LeaderEffectRange GetLeaderEffectRange(int townId, TownBuildingType buildingType);

// The gain and the price of a step of winning the people over.
int GetPopularityUnitIncrease(PopularityRecoveryType recoverType);
int GetPopularityUnitCost(PopularityRecoveryType recoverType);

// The points of a town in the plundering of towns, and the player's own points at a share in percent.
int GetPlunderPointEachTown(int townId);
int GetOwnPlunderPoint(int townId, float occupationPct);

}  // namespace TownUtil

namespace Util {

// The kind of a town, and the town whose battles are fought on a map (0: none). Texts are keys.
std::string_view GetTownCategoryDesc(int townId);
std::string_view GetTownGradeDesc(EnumData::TownGrade grade);
int GetTownIdFromBattleMapId(int battleMapId);
// throws for types by which towns aren't sorted
std::string_view GetTownInfoSortingLabel(EnumData::TownSortType type);

// Whether a lord of this level with so many towns is still spared by all others.
constexpr bool IsAlwaysProtected(int lordLevel, int towns) { return lordLevel < 9 || towns < 5; }

// The level of a player's tower, by its rank and the player's research.
int CalculateTowerLevel(std::uint64_t uid, int rank);

// Popularity has grades from 0 to 7, which larger towns reach later.
int GetTownPopularityGrade(int townGrade, int popularity);
int GetMaxPopularity(int townGrade);
// The popularity that it takes to reach a grade.
int GetPopularityOfGrade(int townGrade, int popularityGrade);
std::string_view GetPopularityGradeString(int popularityGrade);  // a key

}  // namespace Util
