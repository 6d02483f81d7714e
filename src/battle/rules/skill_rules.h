// The numbers of skills: how likely one takes effect, whether it is cast again at once, and how hard it hits.
// Rates are in percent and can lie below 0 or above 100.
#pragma once

#include <optional>

class UnitData;

namespace UnitCommonFunc {

// The base target is whom the skill was aimed at.
float GetSkillSuccessRate(UnitData& caster, UnitData& target, UnitData& baseTarget, int skillId,
                          bool isSimulate);
// What decides it outright: the skill and the target's condition, and the passives of both. None: nothing
// does.
std::optional<float> GetSkillSuccessRateByCondition(const UnitData& target, int skillId);
std::optional<float> GetSkillSuccessRateBySP(const UnitData& caster, const UnitData& target, int skillId,
                                             bool isSimulate);
float GetBasicSkillSuccessRate(const UnitData& caster, const UnitData& target);  // intelligence and morale
float GetDoubleSkillRate(const UnitData& caster, const UnitData& target, int skillId, bool isSimulate);
// Whether a wall of flame takes the blow of such a skill; of one that takes a part of somebody's points as
// told.
bool CheckFlameWallAffectedBySkill(int skillId, bool acceptRateDamage);

// One hit of one cast.
struct SkillHit {
    UnitData& attacker;
    UnitData& defender;
    int skillId;
    int castCount = 0;  // 1: the second cast in a row
    int attackIdx = 0;  // of the cast's hits
    bool isCritical = false;
    bool isSimulate = false;
};
// At least 1, but for facilities. Whether it hits is decided later.
int GetRawSkillDamage(const SkillHit& hit);
// Of those that strike with weapons.
int GetEPSkillRawDamage(const SkillHit& hit);

}  // namespace UnitCommonFunc
