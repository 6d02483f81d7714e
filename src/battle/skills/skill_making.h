// What skills are put together from. Those whose behaviour is more than a row of the catalogue are functions.
#pragma once

#include "battle/effects/effect_integer.h"
#include "battle/skills/skill_base.h"
#include "core/enums/units.h"

struct Skill;

namespace SkillMaking {

const Skill& RowOf(int skillId);  // throws for one that isn't there
bool Draw(const SkillCast& cast);

// Its damage, when it hits; or that it has missed.
void Strike(SkillBase& skill, const SkillCast& cast, bool isCritical);
void DrawAndStrike(SkillBase& skill, const SkillCast& cast);
void AddCondition(SkillBase& skill, UnitData& from, UnitData& to, EnumData::Conditions condition);

using Function = void(SkillBase& skill, const SkillCast& cast);

// ---- Those that drive their target to another tile, or hurt it where it can't go on

Function PushByStraightWave, PushByDiagonalWave, PushByBird, PullByBird, BlowAway;

// ---- A dragon's, which strike harder whom an electric shock has marked

Function StrikeTheShocked, BreatheAtTheShocked, LookWithDragonsEye;

// ---- The fire bird's

Function FlyAtTarget, CutMarksOfFlame, ThunderWithFire;

// The caster is a building that units come out of.
Function Spawn;

}  // namespace SkillMaking
