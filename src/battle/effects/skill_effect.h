// The effects of a skill besides its damage: a group that tells what kind of skill it was.
#pragma once

#include "battle/skills/skill_base.h"
#include "core/enums/skills.h"
#include "core/enums/units.h"

class SkillEffectBase : public EffectBase {
public:
    // Names of the effects that skills are made of.
    CLASS_ENUM(Name, AgiDown, AgiUp, Ambitious, ArtDmgDownArea, AtkDmgDownArea, Berserk, BigPressure,
               BigShout, Bird, Bleeding, Blindness, Burns, Composure, ConditionHeal, Confuse, DeadlyPoison,
               DefDown, DefUp, Dragon, EmperorAccUpArea, EmperorDmgUpArea, Escort, HPDown, HPHeal,
               Intelligence, LifeExchange, MPHeal, Meditation, MorDown, MorUp, MoveDown, MoveUp, NoneArtifice,
               NoneAttack, NoneItem, Octal, Oppression, Paralysis, Patience, Poison, Pressure, Shout,
               TargetMove, Tiger, TurtleSnake, WeatherChange)

    // Draws what is left to chance. Effects that fit several conditions get theirs from the skill.
    static std::shared_ptr<SkillEffectBase> Make(Name name, const SkillCast& cast,
                                                 EnumData::Conditions condition = {});
    // Sets a part of the tiles around the caster on fire; the skill's ignition rate tells how many.
    static std::shared_ptr<SkillEffectBase> MakeArson(const SkillCast& cast, int effectAreaType);

    SkillEffectBase(EnumData::SkillEffect kind, const SkillCast& cast);
    engine::Routine Animate() override;

    EnumData::SkillEffect skillEffect{};
    int skillID = 0;             // Skills id
    int realAdoptedSkillID = 0;  // the skill that took effect, when one is picked at random

protected:
    SkillEffectBase() = default;
};

// The target can act again in this turn.
class SkillEffectReturn final : public SkillEffectBase {
public:
    SkillEffectReturn(UnitData& caster, UnitData& target, int skillId)
        : SkillEffectBase(EnumData::SkillEffect::RETURN, {skillId, caster, target}) {}
    RECORD(SkillEffectReturn, 28, m_triggerUnit, m_targetUnit, skillID)
    bool NeedToRecord() const override { return true; }
    void _Apply() override;
    void _Revert() override;

private:
    bool m_wasDone = false;
};
