/*
 * Works out what the leadership of a lord and of mayors is worth, for a town as it stands and for
 * ranking candidates. A hero's id and level become a LeaderEffect, which is then asked for its
 * value in certain types and ranges and gives 0 where it doesn't apply. The town and plant
 * functions differ only in the ranges that they hand to GetLeaderEffectValue. The ranking
 * functions add steps of 1000, 500 or 100, so that the kind of effect outweighs its size.
 */
#include "player/units/effect_bonus.h"

#include "core/battle/scene_data_pipe.h"
#include "data/leader_effect.h"
#include "data/tables/towns.h"
#include "player/land/user_defense_decks.h"
#include "player/units/user_units.h"
#include "player/user_data.h"
#include "player/user_info.h"

using enum EnumData::LeaderEffectType;
using EnumData::LeaderEffectRange;
using EnumData::TownBuildingType;
using Util::LeaderEffectTypes;

namespace {

// In classic scenarios a lord's effect goes by realLevel() instead of level(); a mayor's goes by
// level() in either case.
LeaderEffect LordEffectOf(const UserUnit& unit) {
    return LeaderEffect::OfLord(unit.id,
                                TheBattle().isScenarioClassicMode() ? unit.realLevel() : unit.level());
}
LeaderEffect MayorEffectOf(const UserUnit& unit) { return LeaderEffect::OfMayor(unit.id, unit.level()); }

}  // namespace

bool Util::IsInReachOfEffect(int townId, int effectRange) {
    const Town* const town = Rows<Town>()[townId];
    if (!town || town->type != 0) return false;
    const auto reaches = [&](TownBuildingType plant) {
        return std::ranges::count(LeaderEffect::RangesOf(townId, plant), effectRange) > 0;
    };
    return reaches(TownBuildingType::FOOD_PLANT) || reaches(TownBuildingType::SILVER_PLANT);
}

int Util::GetLeaderEffectValue(const UserData& userData, int townId, LeaderEffectTypes types,
                               std::span<const int> ranges) {
    // A player without a lord adds 0, and so does a town without a mayor.
    const auto& lord = userData.units->GetUserUnitFromID(userData.info->kingUnit);
    const int ofLord = lord ? LordEffectOf(*lord).In(types, ranges) : 0;
    const auto mayor = userData.GetMayorUnit(townId);
    const int ofMayor = mayor ? MayorEffectOf(*mayor).In(types, ranges) : 0;
    return LeaderEffect::Sum(ofLord, ofMayor,
                             static_cast<std::size_t>(userData.defenseDecks->GetNumUnitsIn(townId)));
}
int Util::GetTownEffectValue(const UserData& userData, int townId, LeaderEffectTypes types) {
    return GetLeaderEffectValue(userData, townId, types, LeaderEffect::RangesOf(townId));
}
int Util::GetPlantEffectValue(const UserData& userData, int townId, LeaderEffectTypes types,
                              TownBuildingType plant) {
    return GetLeaderEffectValue(userData, townId, types, LeaderEffect::RangesOf(townId, plant));
}

int Util::GetLordEffectValue(const UserUnit& unit) { return LordEffectOf(unit).value; }
int Util::GetMayorEffectValue(const UserUnit& unit) { return MayorEffectOf(unit).value; }
std::string_view Util::GetLeaderEffectTypeDesc(int type) {
    return type == 0 ? "내정" : type == 1 ? "전투" : "";
}

int Util::SortTownMayorEffectBonusValue(int townId, const UserUnit& unit) {
    const LeaderEffect effect = MayorEffectOf(unit);
    const auto town = LeaderEffect::RangesOf(townId);
    // The first kind that applies decides: a harvest bonus of 5 in reach of a plant ranks as 1005,
    // a storage bonus of 30 as 130, a SafeAdd of 40 as 40. The kinds keep apart as long as storage
    // bonuses stay below 900 and SafeAdd doesn't pass 100.
    if (const int food = effect.In({HarvestAllAdd, HarvestFoodAdd},
                                   LeaderEffect::RangesOf(townId, TownBuildingType::FOOD_PLANT)))
        return food + 1000;
    if (const int silver = effect.In({HarvestAllAdd, HarvestSilverAdd},
                                     LeaderEffect::RangesOf(townId, TownBuildingType::SILVER_PLANT)))
        return silver + 1000;
    if (const int storage = effect.In({StorageAllAdd, StorageFoodAdd, StorageSilverAdd}, town))
        return storage + 100;
    return effect.In({SafeAdd}, town);
}
int Util::SortLordEffectBonusValue(const UserUnit& unit) {
    const LeaderEffect effect = LordEffectOf(unit);
    constexpr int everywhere[] = {ToInt(LeaderEffectRange::AllState)};
    if (const int harvest = effect.In({HarvestAllAdd}, everywhere)) return harvest + 1000;
    if (const int plant = effect.In({HarvestFoodAdd, HarvestSilverAdd}, everywhere)) return plant + 500;
    if (const int cost = effect.ThriftInBattle()) return cost + 100;
    // What reaches this line counts with its bare value, whatever its type or range, so a harvest
    // bonus for a single state ranks by its size alone.
    return effect.value;
}
