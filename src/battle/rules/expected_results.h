// What a skill or an item would come to, as the player sees it while aiming. Nothing is drawn for it. None:
// it wouldn't change any points of that unit.
#pragma once

#include <optional>
#include <vector>

#include "battle/rules/attack_result.h"

namespace UnitCommonFunc {

std::optional<ExpectDmg> GetExpectArtInfo(UnitData& caster, UnitData& target, int skillId);
std::vector<ExpectDmg> GetExpectItemInfo(UnitData& target, int itemId);  // one for each kind of points

}  // namespace UnitCommonFunc
