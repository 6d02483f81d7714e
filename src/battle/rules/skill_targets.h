// Whom a skill reaches that a unit aims at somebody.
#pragma once

#include <string_view>
#include <vector>

#include "core/int_vector2.h"

class UnitData;

namespace UnitCommonFunc {

// In the order in which it strikes; the one that it is aimed at first, when it can be a target.
std::vector<UnitData*> GetSkillTargets(const UnitData& caster, UnitData& baseTarget, int skillId,
                                       bool isSimulate);

// The tiles over which it spreads.
std::vector<IntVector2> GetSkillArea(const UnitData& caster, const UnitData& baseTarget, int skillId);

// Whether its range and the sides of both allow that, from a tile where the caster may not stand yet.
bool CanAimSkill(const UnitData& caster, IntVector2 from, const UnitData& target, int skillId);
// Why the player can't use a skill on whoever stands there; empty when it can be used. The range isn't asked.
std::string_view GetSkillRefusal(const UnitData& unit, IntVector2 gridPos, int skillId);

}  // namespace UnitCommonFunc
