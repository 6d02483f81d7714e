/*
 * Works out what a player's towns and leaders yield: harvest, storage, plunder and cost bonuses,
 * average levels of defenders, store capacities and the grade reached in a mission. The bonus
 * methods only choose effect types and leave the calculation to Util. The others join several
 * parts of UserData by ids, for example from a town to its mayor's unit. Missing records mostly
 * count as 0 or null, but AddTown throws for a town that the game data doesn't have.
 */
#include "core/battle/scene_data_pipe.h"
#include "data/tables/towns.h"
#include "data/town_util.h"
#include "player/land/user_defense_decks.h"
#include "player/land/user_towns.h"
#include "player/missions/user_instances.h"
#include "player/missions/user_scenarios.h"
#include "player/units/effect_bonus.h"
#include "player/units/user_soldiers.h"
#include "player/units/user_units.h"
#include "player/user_data.h"
#include "player/user_info.h"
#include "world/map/world_map_control_flow.h"

// ---- Bonuses of leaders

using enum EnumData::LeaderEffectType;
using EnumData::TownBuildingType;

// Two effect types apply to each resource: the one for all resources and the one for this resource
// alone. A new resource needs both in its list. Harvest bonuses also name the building that
// produces the resource, which the storage and plunder bonuses don't.
int UserData::GetFoodHarvestBonus(int townId) const {
    return Util::GetPlantEffectValue(*this, townId, {HarvestAllAdd, HarvestFoodAdd},
                                     TownBuildingType::FOOD_PLANT);
}
int UserData::GetSilverHarvestBonus(int townId) const {
    return Util::GetPlantEffectValue(*this, townId, {HarvestAllAdd, HarvestSilverAdd},
                                     TownBuildingType::SILVER_PLANT);
}
int UserData::GetFoodStorageBonus(int townId) const {
    return Util::GetTownEffectValue(*this, townId, {StorageAllAdd, StorageFoodAdd});
}
int UserData::GetSilverStorageBonus(int townId) const {
    return Util::GetTownEffectValue(*this, townId, {StorageAllAdd, StorageSilverAdd});
}
int UserData::GetSafeBonus(int townId) const { return Util::GetTownEffectValue(*this, townId, {SafeAdd}); }
int UserData::GetFoodPlunderBonus(int townId) const {
    return Util::GetTownEffectValue(*this, townId, {PlunderAllAdd, PlunderFoodAdd});
}
int UserData::GetSilverPlunderBonus(int townId) const {
    return Util::GetTownEffectValue(*this, townId, {PlunderAllAdd, PlunderSilverAdd});
}
// This and the cost bonuses below pass town 0, as they belong to no town, and the caller's ranges
// select the effects instead.
int UserData::GetRefreshTimeBonus(std::span<const int> effectRanges) const {
    return Util::GetLeaderEffectValue(*this, 0, {TimeSub}, effectRanges);
}
int UserData::GetOccupationPctBonus(std::span<const int> effectRanges) const {
    return Util::GetLeaderEffectValue(*this, 0, {OccupationPctAdd}, effectRanges);
}
int UserData::GetGoldCostBonus(std::span<const int> effectRanges) const {
    return Util::GetLeaderEffectValue(*this, 0, {CostGoldSub}, effectRanges);
}
int UserData::GetSilverCostBonus(std::span<const int> effectRanges) const {
    return Util::GetLeaderEffectValue(*this, 0, {CostSilverSub}, effectRanges);
}
int UserData::GetFoodCostBonus(std::span<const int> effectRanges) const {
    return Util::GetLeaderEffectValue(*this, 0, {CostFoodSub}, effectRanges);
}

// ---- Towns

std::shared_ptr<UserUnit> UserData::GetMayorUnit(int townId) const {
    const auto& town = (*towns)[townId];
    // The list can hold towns that others own. Their mayorUnitId must not be looked up among this
    // player's units, so the owner is compared first.
    return town && town->owner() == info->uid ? units->GetUserUnitFromID(town->mayorUnitId) : nullptr;
}
int UserData::GetSoldierDeckLevelAvg(int townId) const {
    // The town leads to a deck id, the deck to soldier ids, and each id to a level that the
    // player's soldiers part knows. A town without a deck gives 0.
    const auto& deck = (*soldierDecks)[towns->GetTownSoldierDeckId(townId)];
    if (!deck) return 0;
    int sum = 0;
    for (const int soldierId : deck->soldierIds) sum += soldiers->GetUserSoldierLevel(soldierId);
    return sum / static_cast<int>(deck->soldierIds.size());
}
int UserData::GetDefenseDeckLevelAvg(int townId) const {
    const auto defenders = defenseDecks->GetUnitsIn(townId);
    int sum = 0;
    for (const auto& defender : defenders)
        if (const auto& unit = units->GetUserUnitFromID(defender->unitID)) sum += unit->level();
    // The check for no defenders prevents a division by zero. A defender whose unit isn't found
    // adds no level but still counts: levels 30 and 20 with a third one missing give 50 / 3 = 16,
    // as the remainder is dropped.
    return defenders.empty() ? 0 : sum / static_cast<int>(defenders.size());
}

// The capacity isn't stored with the player. The store type gives a group of functions, the group
// and the level give one function id, and that row's resultValue is the capacity. A level without
// a row gives 0.
static int ValueOfStore(TownBuildingType store, int level) {
    const int functionId = TownUtil::GetFunctionIdByLevel(TownUtil::GetFunctionGroupId(0, store), level);
    const auto* const function = Rows<TownFunction>()[functionId];
    return function ? function->resultValue : 0;
}
int UserData::GetUserMaxFood() const {
    return ValueOfStore(TownBuildingType::USER_TOTAL_FOOD, info->maxFoodLev);
}
int UserData::GetUserMaxSilver() const {
    return ValueOfStore(TownBuildingType::USER_TOTAL_SILVER, info->maxSilverLev);
}

void UserData::AddTown(std::shared_ptr<UserTown> userTown) {
    // The check stands before the change, so towns is untouched when this throws. The pointer is
    // read right away and must not be null.
    if (!Rows<Town>().Contains(userTown->id))
        throw std::invalid_argument(std::to_string(userTown->id) + " is not exist.");
    towns->Add(userTown->id, userTown);
}

int UserData::GetMissionGrade() const {
    const SceneDataPipe& battle = TheBattle();
    if (battle.isScenarioMode()) {
        const auto& scenario = (*scenarios)[battle.scenarioId];
        // Victories are graded separately for each mode level, so the level of the current battle
        // selects the grade.
        return scenario ? scenario->GetVictoryGrade(battle.scenarioModeLevel) : 0;
    }
    if (!battle.isInstanceMode()) return 0;
    const auto& instance = (*instances)[WorldMapControlFlow::instance().controlInstanceId];
    // For an instance the stamp serves as the grade. An instance or scenario without a record
    // gives 0, the same as modes that have no grade.
    return instance ? instance->stamp : 0;
}
