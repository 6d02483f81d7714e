/*
 * Finds the effect that a hero brings as lord or mayor and works out what it is worth in a given
 * place. OfLord and OfMayor pick the skill's row and the value for the hero's level; callers then
 * pass the result of RangesOf to In, which yields the value or 0, and combine lord and mayor with
 * Sum.
 */
#include "data/leader_effect.h"

#include <algorithm>

#include "core/client_const.h"
#include "data/job_util.h"
#include "data/tables/lords.h"
#include "data/tables/towns.h"
#include "data/tables/units.h"
#include "data/town_util.h"

// The lists of a row go by the levels from which their entries count.
template <class Row>
static LeaderEffect EffectOf(const Row* row, int level) {
    if (!row) return {};
    const int band = Util::GetIndexByLevel(row->level, level);
    return {row->effectType, row->effectRange, row->effectVal[static_cast<std::size_t>(band)]};
}
LeaderEffect LeaderEffect::OfLord(int unitId, int level) {
    const Unit* const unit = Rows<Unit>()[unitId];
    return EffectOf(Rows<LordEffect>()[unit ? unit->lordSkill : 0], level);
}
LeaderEffect LeaderEffect::OfMayor(int unitId, int level) {
    const Unit* const unit = Rows<Unit>()[unitId];
    return EffectOf(Rows<MayorEffect>()[unit ? unit->mayorSkill : 0], level);
}

int LeaderEffect::In(std::initializer_list<EnumData::LeaderEffectType> types,
                     std::span<const int> ranges) const {
    const auto isType = [this](EnumData::LeaderEffectType each) { return ToInt(each) == type; };
    return std::ranges::any_of(types, isType) && std::ranges::count(ranges, range) > 0 ? value : 0;
}
int LeaderEffect::ThriftInBattle() const {
    constexpr int inBattle[] = {ToInt(EnumData::LeaderEffectRange::BattleCost)};
    return In({EnumData::LeaderEffectType::CostFoodSub}, inBattle);
}

std::array<int, 2> LeaderEffect::RangesOf(int townId) {
    constexpr int allStates = ToInt(EnumData::LeaderEffectRange::AllState);
    const Town* const town = Rows<Town>()[townId];
    // An unknown town repeats the range of all states, so the array stays full and no single state
    // is matched by accident.
    return {allStates, town ? town->state : allStates};
}
std::array<int, 3> LeaderEffect::RangesOf(int townId, EnumData::TownBuildingType plant) {
    const auto ranges = RangesOf(townId);
    return {ranges[0], ranges[1], ToInt(TownUtil::GetLeaderEffectRange(townId, plant))};
}
int LeaderEffect::Sum(int ofLord, int ofMayor, std::size_t defenders) {
    // A mayor whose effect doesn't apply here gets no bonus for defenders either. Otherwise 10
    // from the lord, 5 from the mayor and a bonus entry of 2 make 17.
    if (ofMayor == 0) return ofLord;
    const auto& bonus = ClientConst::mayorEffectBonus;
    return ofLord + ofMayor + bonus[defenders < std::size(bonus) ? defenders : 0];
}
