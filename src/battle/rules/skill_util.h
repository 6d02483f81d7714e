// What battles ask of skills: what kind they are, where and on whom they work, and how much they heal. Skills
// are told by their Skills ids. Those that nobody knows are of no kind.
#pragma once

#include <vector>

#include "core/enums/sides.h"
#include "core/enums/skills.h"
#include "core/enums/units.h"
#include "data/skill_util.h"

struct Skill;
class UnitData;
class UserUnit;

namespace SkillUtil {

bool IsAttackSkill(int skillId);
bool IsElementalSkill(int skillId);
bool IsHealSkill(int skillId);
bool IsEnvoySkill(int skillId);
bool IsRetreatHitTheSkill(int skillId);  // drives its target off the map
bool IgnoreConditionDefSkill(int skillId);
bool ImmediatelyShotSkill(int skillId);

int GetSkillIterAtkCount(int skillId);  // hits of one cast
// The area lies around the caster, not around the unit that it aims at …
bool IsSkillStartFromCaster(int skillId);
bool IsAvailableSkillTargetBaseUnit(int skillId);  // … which is a target itself
// Nobody has to be aimed at: it is the caster's own affair, or reaches everybody.
bool WorksByItself(int skillId);
// The skills that one order casts, in their order.
std::vector<int> CheckMultiSkill(int skillId);
// The condition under which a unit has prepared it.
EnumData::Conditions GetReadyConditionId(int skillId);

// ---- Where. A hero's passives may know better than the tile and the weather.

bool CanUseSkillOnTile(int skillId, int tileId, const UserUnit* unit = nullptr);
bool CanUseElementOnTile(EnumData::SkillTypes element, int tileId, const UserUnit* unit = nullptr);
bool CanUseSkillOnWeather(int skillId, Zorvik::Weather weather);
bool CanUseSkillMode(int skillId);  // in the running battle's mode
bool CanUseSkillOnScenario(int skillId, int scenarioId);
// Of those skills the range type that reaches over the most tiles.
int GetLongestSkillRangeType(const std::vector<int>& skillIds);

// ---- On whom

bool IsAvailableSkillTarget(const UnitData& target, int skillId);
bool CheckCastleSkill(const UnitData& target, int skillId);  // whether it is immune
// Somebody of its side in the area around it who has lost some, or whom a bad condition plagues.
bool IsAvailableHealTarget(const UnitData& target, EnumData::UnitResType resType, const Skill& skill);
bool IsAvailableConditionHealTarget(const UnitData& target, const Skill& skill);
// To whom it leaps from unit to unit, for skills that do. Draws once for each.
std::vector<UnitData*> GetTargetDatasByMetastasis(int skillId, const UnitData& caster, UnitData& baseTarget,
                                                  Zorvik::UnitGroup oppositeGroup, bool isSimulate);

// Draws once, and for somebody lucky twice.
int GetHealAmount(int skillId, const UnitData& caster, const UnitData& target, bool isSimulate);

int GetHPCostAmount(const UnitData& unit);  // hit points that BUFF13 costs

}  // namespace SkillUtil
