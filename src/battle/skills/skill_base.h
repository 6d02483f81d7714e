// A skill that a unit casts on another, as an effect of the battle. Its outcome is decided while it is made:
// whether it succeeds, and all that it changes, which are its children and post effects.
#pragma once

#include "battle/effects/effect_base.h"

class AttackBase;

// The parameters of a cast.
struct SkillCast {
    int skillId;  // Skills id
    UnitData& caster;
    UnitData& target;
    AttackBase* attack = nullptr;  // the attack that sums up the damage; none for skills that deal none
    int skillDamage = 0;           // a loss of hit points, so below 0
    bool isCritical = false;
    int successRate = 100;  // percent
};

class SkillBase final : public EffectBase {
public:
    explicit SkillBase(const SkillCast& cast)
        : EffectBase(cast.caster, cast.target), m_skillID(cast.skillId) {}

    int skillID() const { return m_skillID; }
    int realAdoptedSkillID() const;  // the skill that took effect, when this one picks another at random
    // Some skills always work, and still count as missed.
    bool isHitted() const { return m_isHitted; }
    bool isMissed() const { return !m_isHitted; }
    // For skills that take a percentage of the target's points and have another effect: whether they took the
    // points.
    bool isDamageHit() const { return m_isDamageHit; }

    engine::Routine ShowPostEffect() override;  // post effects of a picked skill come first

    // Setters for the functions that make skills.
    void SetHitted(bool isHitted) { m_isHitted = isHitted; }
    void SetDamageHit(bool isDamageHit) { m_isDamageHit = isDamageHit; }

private:
    int m_skillID;
    bool m_isHitted = false, m_isDamageHit = false;
};

namespace UnitCommonFunc {

// Draws as often as the skill's effects need it. Throws for a skill that can't be cast.
std::shared_ptr<SkillBase> GenerateSkill(const SkillCast& cast);

}  // namespace UnitCommonFunc
