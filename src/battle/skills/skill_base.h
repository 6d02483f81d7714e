// A skill that a unit casts on another, as an effect of the battle. What it does is decided while it is made:
// whether it succeeds, and all that it changes, which are its children and post effects.
#pragma once

#include "battle/effects/effect_base.h"

class AttackBase;

// What a cast goes by.
struct SkillCast {
    int skillId;  // Skills id
    UnitData& caster;
    UnitData& target;
    AttackBase* attack = nullptr;  // that sums up the damage; none for skills that deal none
    int skillDamage = 0;           // below 0: that many hit points
    bool isCritical = false;
};

class SkillBase : public EffectBase {
public:
    explicit SkillBase(const SkillCast& cast)
        : EffectBase(cast.caster, cast.target), m_skillID(cast.skillId) {}

    int skillID() const { return m_skillID; }
    bool isHitted() const { return m_isHitted; }
    bool isMissed() const { return !m_isHitted; }

protected:
    bool m_isHitted = false;

private:
    int m_skillID;
};

namespace UnitCommonFunc {

// None for a skill that nobody casts.
inline EffectBase::Pointer GenerateSkill(const SkillCast&, float /*successRate*/) {
    return NOT_BUILT("skills");
}

}  // namespace UnitCommonFunc
