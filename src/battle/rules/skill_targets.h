// Whom a skill reaches that a unit aims at somebody.
#pragma once

#include <vector>

#include "core/int_vector2.h"

class UnitData;

namespace UnitCommonFunc {

// In the order in which it strikes; the one that it is aimed at first, when it can be a target.
std::vector<UnitData*> GetSkillTargets(const UnitData& caster, UnitData& baseTarget, int skillId,
                                       bool isSimulate);

// The tiles over which it spreads.
std::vector<IntVector2> GetSkillArea(const UnitData& caster, const UnitData& baseTarget, int skillId);

}  // namespace UnitCommonFunc
