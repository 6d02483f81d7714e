// What the lord's and the mayors' leadership is worth, in percent.
#pragma once

#include <span>

#include "core/enums/world.h"

class UserData;
class UserUnit;

namespace Util {

using LeaderEffectTypes = std::initializer_list<EnumData::LeaderEffectType>;

// What a player's lord and the mayor of a town add together, of effects of these types that apply in one of
// the ranges: a LeaderEffectRange or a States id.
int GetLeaderEffectValue(const UserData& userData, int townId, LeaderEffectTypes types,
                         std::span<const int> ranges);
// The same for what applies in the town itself, and for one of its plants.
int GetTownEffectValue(const UserData& userData, int townId, LeaderEffectTypes types);
int GetPlantEffectValue(const UserData& userData, int townId, LeaderEffectTypes types,
                        EnumData::TownBuildingType plant);

// Whether an effect of that range does anything for the town or one of its plants. Only castles have effects.
bool IsInReachOfEffect(int townId, int effectRange);

// What a hero's own effect is worth at its level, wherever it applies; 0 without one. And what kind of effect
// a row tells of: a key.
int GetLordEffectValue(const UserUnit& unit);
int GetMayorEffectValue(const UserUnit& unit);
std::string_view GetLeaderEffectTypeDesc(int type);

// By which candidates for an office are ranked.
int SortTownMayorEffectBonusValue(int townId, const UserUnit& unit);
int SortLordEffectBonusValue(const UserUnit& unit);

}  // namespace Util
