// The numbers of skills: how likely a skill takes effect, whether it is cast again at once, and how hard it
// hits. Rates are in percent and can lie below 0 or above 100.
#pragma once

#include <optional>

class UnitData;

namespace UnitCommonFunc {

// The base target is the unit that the skill was aimed at.
float GetSkillSuccessRate(UnitData& caster, UnitData& target, UnitData& baseTarget, int skillId,
                          bool isSimulate);
// Rates that decide outright whether a skill works: by the skill and the target's conditions, and by the
// passives of both. None: nothing decides it.
std::optional<float> GetSkillSuccessRateByCondition(const UnitData& target, int skillId);
std::optional<float> GetSkillSuccessRateBySP(const UnitData& caster, const UnitData& target, int skillId,
                                             bool isSimulate);
float GetBasicSkillSuccessRate(const UnitData& caster, const UnitData& target);  // by intelligence and morale
float GetDoubleSkillRate(const UnitData& caster, const UnitData& target, int skillId, bool isSimulate);
// Whether a wall of flame takes the damage of such a skill. acceptRateDamage is the answer for skills that
// take a percentage of the target's points.
bool CheckFlameWallAffectedBySkill(int skillId, bool acceptRateDamage);

// One hit of one cast.
struct SkillHit {
    UnitData& attacker;
    UnitData& defender;
    int skillId;
    int castCount = 0;  // 0 for the first cast in a row, 1 for the second
    int attackIdx = 0;  // 0 for a cast's first hit
    bool isCritical = false;
    bool isSimulate = false;
    bool isAimedAt = true;  // the skill was aimed at the defender, who isn't struck along with another unit
};
// Whether a caster with TURN_HEAL_TO_ATK puts blood into such a hit.
bool TakesBlood(const UnitData& caster, int skillId, bool isAimedAt);
// Raw damage is at least 1, except for facilities. Whether the skill hits is decided later.
int GetRawSkillDamage(const SkillHit& hit);
// The raw damage of skills that strike with weapons.
int GetEPSkillRawDamage(const SkillHit& hit);

}  // namespace UnitCommonFunc
