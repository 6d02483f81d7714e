// Calls of units in the middle of a battle, with their faces: the name of a skill, the line of a critical
// blow, last words.
#pragma once

#include "engine/objects/routine.h"

class UnitData;

namespace UnitLines {

// Each of these ends when the line is gone, and at once when there is nothing to say.
engine::Routine ShowSkillMsg(const UnitData* caster, int skillId);
engine::Routine ShowCriticalMsg(const UnitData* attacker);
engine::Routine ShowDefeatMsg(const UnitData* fallen);

std::string GetCriticalMsg(int unitId);  // the hero's own line, or any of those of its character

}  // namespace UnitLines
