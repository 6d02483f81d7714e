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
    int successRate = 100;  // percent
};

class SkillBase final : public EffectBase {
public:
    explicit SkillBase(const SkillCast& cast)
        : EffectBase(cast.caster, cast.target), m_skillID(cast.skillId) {}

    int skillID() const { return m_skillID; }
    int realAdoptedSkillID() const;  // that took effect, where one picks another at random
    // Some need no luck, and count as missed.
    bool isHitted() const { return m_isHitted; }
    bool isMissed() const { return !m_isHitted; }
    // Of one that takes a part of somebody's points, or does something else, or both: whether it took that.
    bool isDamageHit() const { return m_isDamageHit; }

    engine::Routine ShowPostEffect() override;  // first of one that was picked

    // For those who make it.
    void SetHitted(bool isHitted) { m_isHitted = isHitted; }
    void SetDamageHit(bool isDamageHit) { m_isDamageHit = isDamageHit; }

private:
    int m_skillID;
    bool m_isHitted = false, m_isDamageHit = false;
};

namespace UnitCommonFunc {

// Draws as often as the skill has it. Throws for a skill that nobody can cast.
std::shared_ptr<SkillBase> GenerateSkill(const SkillCast& cast);

}  // namespace UnitCommonFunc
