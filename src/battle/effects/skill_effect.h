// What a skill does to its target besides the damage: a group of effects that tells what kind of skill it
// was.
#pragma once

#include "battle/skills/skill_base.h"
#include "core/enums/skills.h"
#include "core/enums/units.h"

class SkillEffectBase : public EffectBase {
public:
    // Those that skills are made of, by what they are called.
    CLASS_ENUM(Name, AgiDown, AgiUp, Ambitious, ArtDmgDownArea, AtkDmgDownArea, Berserk, BigPressure,
               BigShout, Bird, Bleeding, Blindness, Burns, Composure, ConditionHeal, Confuse, DeadlyPoison,
               DefDown, DefUp, Dragon, EmperorAccUpArea, EmperorDmgUpArea, Escort, HPDown, HPHeal,
               Intelligence, LifeExchange, MPHeal, Meditation, MorDown, MorUp, MoveDown, MoveUp, NoneArtifice,
               NoneAttack, NoneItem, Octal, Oppression, Paralysis, Patience, Poison, Pressure, Shout,
               TargetMove, Tiger, TurtleSnake, WeatherChange)

    // Draws what there is to draw. Some leave it to the skill which condition the target gets.
    static std::shared_ptr<SkillEffectBase> Make(Name name, const SkillCast& cast,
                                                 EnumData::Conditions condition = {});
    // Sets as many tiles of an area around the caster on fire as the skill's rate tells.
    static std::shared_ptr<SkillEffectBase> MakeArson(const SkillCast& cast, int effectAreaType);

    SkillEffectBase(EnumData::SkillEffect kind, const SkillCast& cast);
    engine::Routine Animate() override;

    EnumData::SkillEffect skillEffect{};
    int skillID = 0;             // Skills id
    int realAdoptedSkillID = 0;  // that took effect, where one is picked at random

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
