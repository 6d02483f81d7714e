// Whom a skill reaches that a unit aims at somebody.
#pragma once

#include <vector>

class UnitData;

namespace UnitCommonFunc {

// In the order in which it strikes; the one that it is aimed at first, when it can be a target.
std::vector<UnitData*> GetSkillTargets(const UnitData& caster, UnitData& baseTarget, int skillId,
                                       bool isSimulate);

}  // namespace UnitCommonFunc
