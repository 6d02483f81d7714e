// The bonuses that the leadership of a lord and of mayors gives, in percent.
#pragma once

#include <span>

#include "core/enums/world.h"

class UserData;
class UserUnit;

namespace Util {

using LeaderEffectTypes = std::initializer_list<EnumData::LeaderEffectType>;

// The sum of the effects of a player's lord and of the town's mayor, as far as they are of these types and
// apply in one of the ranges: a LeaderEffectRange or a States id.
int GetLeaderEffectValue(const UserData& userData, int townId, LeaderEffectTypes types,
                         std::span<const int> ranges);
// The same sum for effects that apply in the town itself, or in one of its plants.
int GetTownEffectValue(const UserData& userData, int townId, LeaderEffectTypes types);
int GetPlantEffectValue(const UserData& userData, int townId, LeaderEffectTypes types,
                        EnumData::TownBuildingType plant);

// Whether an effect with this range does anything for the town or one of its plants. Only castles have
// effects.
bool IsInReachOfEffect(int townId, int effectRange);

// The value of a hero's own effect as lord or mayor at its level, wherever it applies; 0 without one.
// GetLeaderEffectTypeDesc gives the key for a kind of effect.
int GetLordEffectValue(const UserUnit& unit);
int GetMayorEffectValue(const UserUnit& unit);
std::string_view GetLeaderEffectTypeDesc(int type);

// The values by which candidates for mayor and for lord are ranked.
int SortTownMayorEffectBonusValue(int townId, const UserUnit& unit);
int SortLordEffectBonusValue(const UserUnit& unit);

}  // namespace Util
