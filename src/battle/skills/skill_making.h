// The parts that skills are made of. Skills whose behaviour is more than a row of the catalogue are
// functions.
#pragma once

#include "battle/effects/effect_integer.h"
#include "battle/skills/skill_base.h"
#include "core/enums/units.h"

struct Skill;

namespace SkillMaking {

const Skill& RowOf(int skillId);  // throws for an unknown skill
bool Draw(const SkillCast& cast);

// Adds the skill's damage, or a miss.
void Strike(SkillBase& skill, const SkillCast& cast, bool isCritical);
void DrawAndStrike(SkillBase& skill, const SkillCast& cast);
void AddCondition(SkillBase& skill, UnitData& from, UnitData& to, EnumData::Conditions condition);

using Function = void(SkillBase& skill, const SkillCast& cast);

// ---- Skills that drive their target to another tile, or hurt it where it can't go on

Function PushByStraightWave, PushByDiagonalWave, PushByBird, PullByBird, BlowAway;

// ---- Skills of dragons, which strike harder at targets that have an electric shock

Function StrikeTheShocked, BreatheAtTheShocked, LookWithDragonsEye;

// ---- Skills of the fire bird

Function FlyAtTarget, CutMarksOfFlame, ThunderWithFire;

// Spawn is cast by a building that units come out of.
Function Spawn;

}  // namespace SkillMaking
