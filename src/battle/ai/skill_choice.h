// What the computer knows of each skill: how much it likes it, and when it thinks it worth casting.
#pragma once

struct AISkill;
struct AITendency;
class UnitData;

namespace nAI {

// Whether units with these weights ever cast it, and whether this one can now.
bool CanUseSkillOnAi(const AISkill& weights, int skillId);
bool CanUseSkillOnState(UnitData& unit, int skillId);

struct SkillUse {
    UnitData& actor;
    UnitData& target;
    int skillId;
};
// How much it wants to, in points. May draw, but never from the battle's random list.
int GetPreference(const SkillUse& use, const AISkill& weights);

// What it is worth to rid a unit of its conditions, one by one.
struct Cures {
    int confusion, silence, immobility, poison;
    int best() const;
};
Cures GetCures(const UnitData& actor, const UnitData& target, const AISkill& weights);

// The share of points below which the unit heals others, from 0 to 1.
float HealsBelow(const AITendency* tendency);

namespace Score {

bool WillAllowUseSkill(UnitData& actor, UnitData& target, int skillId);
bool WillAllowUseItem(const UnitData& actor, const UnitData& target, int itemId);

}  // namespace Score
}  // namespace nAI
