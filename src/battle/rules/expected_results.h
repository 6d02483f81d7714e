// Forecasts of a skill or an item, which the player sees while aiming. They draw nothing from the random
// list. None: the unit's points wouldn't change.
#pragma once

#include <optional>
#include <vector>

#include "battle/rules/attack_result.h"

namespace UnitCommonFunc {

std::optional<ExpectDmg> GetExpectArtInfo(UnitData& caster, UnitData& target, int skillId);
std::vector<ExpectDmg> GetExpectItemInfo(UnitData& target, int itemId);  // a forecast for each kind of points

}  // namespace UnitCommonFunc
