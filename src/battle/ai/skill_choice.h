// How much the computer likes each skill, and when it thinks the skill worth casting.
#pragma once

struct AISkill;
struct AITendency;
class UnitData;

namespace nAI {

// Whether units with these weights ever cast the skill, and whether this unit can cast it now.
bool CanUseSkillOnAi(const AISkill& weights, int skillId);
bool CanUseSkillOnState(UnitData& unit, int skillId);

struct SkillUse {
    UnitData& actor;
    UnitData& target;
    int skillId;
};
// How much the caster wants to use the skill, in points. May draw, but never from the battle's random list.
int GetPreference(const SkillUse& use, const AISkill& weights);

// The points for freeing a unit from each of its conditions.
struct Cures {
    int confusion, silence, immobility, poison;
    int best() const;
};
Cures GetCures(const UnitData& actor, const UnitData& target, const AISkill& weights);

// The share of hit points below which the unit heals others, from 0 to 1.
float HealsBelow(const AITendency* tendency);

namespace Score {

bool WillAllowUseSkill(UnitData& actor, UnitData& target, int skillId);
bool WillAllowUseItem(const UnitData& actor, const UnitData& target, int itemId);

}  // namespace Score
}  // namespace nAI
