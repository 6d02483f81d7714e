// The targets of a skill that a unit aims at another.
#pragma once

#include <string_view>

#include "core/int_vector2.h"
#include "core/pool.h"

class UnitData;

namespace UnitCommonFunc {

// Targets in the order in which the skill strikes them. The base target comes first, when it can be a target.
Wendrake::PooledList<UnitData*> GetSkillTargets(const UnitData& caster, UnitData& baseTarget, int skillId,
                                                bool isSimulate);

// The tiles over which the skill spreads.
Wendrake::PooledList<IntVector2> GetSkillArea(const UnitData& caster, const UnitData& baseTarget,
                                              int skillId);

// Whether the skill's range and the sides of both units allow it to be aimed from that tile, where the caster
// needn't stand yet.
bool CanAimSkill(const UnitData& caster, IntVector2 from, const UnitData& target, int skillId);
// The reason why the player can't use a skill on the unit there; empty when it can be used. The range isn't
// checked.
std::string_view GetSkillRefusal(const UnitData& unit, IntVector2 gridPos, int skillId);

}  // namespace UnitCommonFunc
