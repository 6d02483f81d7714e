#include "player/units/effect_bonus.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "data/job_util.h"
#include "data/permanent_data.h"
#include "data/tables/lords.h"
#include "data/tables/towns.h"
#include "data/tables/units.h"
#include "data/town_util.h"
#include "player/land/user_defense_decks.h"
#include "player/units/user_units.h"
#include "player/user_data.h"
#include "player/user_info.h"

using enum EnumData::LeaderEffectType;
using EnumData::LeaderEffectRange;
using EnumData::TownBuildingType;
using Util::LeaderEffectTypes;

namespace {

struct LeaderEffect {
    int type = 0, range = 0, value = 0;

    int In(LeaderEffectTypes types, std::span<const int> ranges) const {
        const auto isType = [this](EnumData::LeaderEffectType each) { return ToInt(each) == type; };
        return std::ranges::any_of(types, isType) && std::ranges::find(ranges, range) != ranges.end() ? value
                                                                                                      : 0;
    }
};

// The lists of a row go by the levels from which their entries count.
template <class Row>
LeaderEffect EffectOf(const Row* row, int level) {
    if (!row) return {};
    const int band = Util::GetIndexByLevel(row->level, level);
    return {row->effectType, row->effectRange, row->effectVal[static_cast<std::size_t>(band)]};
}
LeaderEffect LordEffectOf(const UserUnit& unit) {
    const PermanentData& data = Tables();
    const Unit* const row = data.units[unit.id];
    const int level = TheBattle().isScenarioClassicMode() ? unit.realLevel() : unit.level();
    return EffectOf(data.lordEffects[row ? row->lordSkill : 0], level);
}
LeaderEffect MayorEffectOf(const UserUnit& unit) {
    const PermanentData& data = Tables();
    const Unit* const row = data.units[unit.id];
    return EffectOf(data.mayorEffects[row ? row->mayorSkill : 0], unit.level());
}

constexpr int allStates = ToInt(LeaderEffectRange::AllState);

std::array<int, 2> RangesOf(int townId) {
    const Town* const town = Tables().towns[townId];
    return {allStates, town ? town->state : allStates};
}
std::array<int, 3> RangesOf(int townId, TownBuildingType plant) {
    const auto ranges = RangesOf(townId);
    return {ranges[0], ranges[1], ToInt(TownUtil::GetLeaderEffectRange(townId, plant))};
}

}  // namespace

bool Util::IsInReachOfEffect(int townId, int effectRange) {
    const Town* const town = Tables().towns[townId];
    if (!town || town->type != 0) return false;
    const auto reaches = [&](TownBuildingType plant) {
        return std::ranges::count(RangesOf(townId, plant), effectRange) > 0;
    };
    return reaches(TownBuildingType::FOOD_PLANT) || reaches(TownBuildingType::SILVER_PLANT);
}

int Util::GetLeaderEffectValue(const UserData& userData, int townId, LeaderEffectTypes types,
                               std::span<const int> ranges) {
    const auto& lord = userData.units->GetUserUnitFromID(userData.info->kingUnit);
    const int ofLord = lord ? LordEffectOf(*lord).In(types, ranges) : 0;
    const auto mayor = userData.GetMayorUnit(townId);
    const int ofMayor = mayor ? MayorEffectOf(*mayor).In(types, ranges) : 0;
    if (ofMayor == 0) return ofLord;
    const auto defenders = static_cast<std::size_t>(userData.defenseDecks->GetNumUnitsIn(townId));
    return ofLord + ofMayor +
           ClientConst::mayorEffectBonus[defenders < std::size(ClientConst::mayorEffectBonus) ? defenders
                                                                                              : 0];
}
int Util::GetTownEffectValue(const UserData& userData, int townId, LeaderEffectTypes types) {
    return GetLeaderEffectValue(userData, townId, types, RangesOf(townId));
}
int Util::GetPlantEffectValue(const UserData& userData, int townId, LeaderEffectTypes types,
                              TownBuildingType plant) {
    return GetLeaderEffectValue(userData, townId, types, RangesOf(townId, plant));
}

int Util::GetLordEffectValue(const UserUnit& unit) { return LordEffectOf(unit).value; }
int Util::GetMayorEffectValue(const UserUnit& unit) { return MayorEffectOf(unit).value; }
std::string_view Util::GetLeaderEffectTypeDesc(int type) {
    return type == 0 ? "내정" : type == 1 ? "전투" : "";
}

int Util::SortTownMayorEffectBonusValue(int townId, const UserUnit& unit) {
    const LeaderEffect effect = MayorEffectOf(unit);
    const auto town = RangesOf(townId);
    if (const int food =
            effect.In({HarvestAllAdd, HarvestFoodAdd}, RangesOf(townId, TownBuildingType::FOOD_PLANT)))
        return food + 1000;
    if (const int silver =
            effect.In({HarvestAllAdd, HarvestSilverAdd}, RangesOf(townId, TownBuildingType::SILVER_PLANT)))
        return silver + 1000;
    if (const int storage = effect.In({StorageAllAdd, StorageFoodAdd, StorageSilverAdd}, town))
        return storage + 100;
    return effect.In({SafeAdd}, town);
}
int Util::SortLordEffectBonusValue(const UserUnit& unit) {
    const LeaderEffect effect = LordEffectOf(unit);
    constexpr int everywhere[] = {allStates}, inBattle[] = {ToInt(LeaderEffectRange::BattleCost)};
    if (const int harvest = effect.In({HarvestAllAdd}, everywhere)) return harvest + 1000;
    if (const int plant = effect.In({HarvestFoodAdd, HarvestSilverAdd}, everywhere)) return plant + 500;
    if (const int cost = effect.In({CostFoodSub}, inBattle)) return cost + 100;
    return effect.value;
}
