// Questions about skills in battle: their kind, where and on whom they work, and how much they heal. skillId
// is a Skills id. An unknown skill is of no kind.
#pragma once

#include <vector>

#include "core/enums/sides.h"
#include "core/enums/skills.h"
#include "core/enums/units.h"
#include "core/pool.h"
#include "data/skill_util.h"

struct Skill;
class UnitData;
class UserUnit;

namespace SkillUtil {

bool IsAttackSkill(int skillId);
bool IsElementalSkill(int skillId);
bool IsHealSkill(int skillId);
bool IsEnvoySkill(int skillId);
bool IsRetreatHitTheSkill(int skillId);  // the skill drives its target off the map
bool IgnoreConditionDefSkill(int skillId);
bool ImmediatelyShotSkill(int skillId);

int GetSkillIterAtkCount(int skillId);  // hits of one cast
// Whether the skill's area lies around the caster, not around the unit that it is aimed at.
bool IsSkillStartFromCaster(int skillId);
bool IsAvailableSkillTargetBaseUnit(int skillId);  // whether the unit aimed at is a target itself
// A skill that works by itself needs no target: it is for the caster alone, or reaches the whole map.
bool WorksByItself(int skillId);
// The skills that one order casts, in their order.
std::vector<int> CheckMultiSkill(int skillId);
// The condition that shows that a unit has prepared the skill.
EnumData::Conditions GetReadyConditionId(int skillId);

// ---- Where skills work. A hero's passives can allow skills that the tile or the weather forbids.

bool CanUseSkillOnTile(int skillId, int tileId, const UserUnit* unit = nullptr);
bool CanUseElementOnTile(EnumData::SkillTypes element, int tileId, const UserUnit* unit = nullptr);
bool CanUseSkillOnWeather(int skillId, Zorvik::Weather weather);
bool CanUseSkillMode(int skillId);  // whether the running battle's mode allows the skill
bool CanUseSkillOnScenario(int skillId, int scenarioId);
// The range type of those skills that reaches over the most tiles.
int GetLongestSkillRangeType(const std::vector<int>& skillIds);

// ---- On whom skills work

bool IsAvailableSkillTarget(const UnitData& target, int skillId);
// whether the target is a castle or facility immune to the skill
bool CheckCastleSkill(const UnitData& target, int skillId);
// Whether the target, or a unit of its side in the skill's area around it, lacks points or has a bad
// condition.
bool IsAvailableHealTarget(const UnitData& target, EnumData::UnitResType resType, const Skill& skill);
bool IsAvailableConditionHealTarget(const UnitData& target, const Skill& skill);
// The units to which a skill leaps on from the base target, for skills that do (METASTASIS). Draws once for
// each.
Wendrake::PooledList<UnitData*> GetTargetDatasByMetastasis(int skillId, const UnitData& caster,
                                                           UnitData& baseTarget,
                                                           Zorvik::UnitGroup oppositeGroup, bool isSimulate);

// Draws once, and twice for a lucky caster.
int GetHealAmount(int skillId, const UnitData& caster, const UnitData& target, bool isSimulate);

int GetHPCostAmount(const UnitData& unit);  // hit points that the skill BUFF13 costs

}  // namespace SkillUtil
