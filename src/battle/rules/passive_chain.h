// A passive chain takes a number of a fight through the passives of both units, in the order in which the ids
// are given. A passive that the unit hasn't got leaves the number as it is.
#pragma once

#include "battle/units/unit_data.h"

// The fixed rate of a passive that the unit has.
inline float StaticValue(const UnitData& unit, EnumData::spAction id) {
    return static_cast<float>(unit.Get(id)->OnGetStaticValue());
}

struct PassiveChain {
    using spAction = EnumData::spAction;
    using Ids = std::initializer_list<spAction>;

    UnitData& attacker;
    UnitData& defender;
    const bool isSimulate;
    const int skillId = 0;
    float value = 0;

    void Attacker(Ids ids) {
        for (const spAction id : ids) value = attacker.OnGetCalculatedFloat(id, value, isSimulate);
    }
    void Defender(Ids ids) {
        for (const spAction id : ids) value = defender.OnGetCalculatedFloat(id, value, isSimulate);
    }
    // Passives whose value depends on the opponent.
    void AttackerVersus(Ids ids) {
        for (const spAction id : ids)
            value = attacker.OnGetCalculatedFloatByUnitData(id, defender, value, isSimulate);
    }
    void DefenderVersus(Ids ids) {
        for (const spAction id : ids)
            value = defender.OnGetCalculatedFloatByUnitData(id, attacker, value, isSimulate);
    }
    // Passives whose value depends on the skill.
    void AttackerBySkill(Ids ids) {
        for (const spAction id : ids)
            value = attacker.OnGetCalculatedFloatBySkillID(id, skillId, value, isSimulate);
    }
    void DefenderBySkill(Ids ids) {
        for (const spAction id : ids)
            value = defender.OnGetCalculatedFloatBySkillID(id, skillId, value, isSimulate);
    }
    // Passives whose value depends on the skill and its target.
    void AttackerBySkillVersus(Ids ids) {
        for (const spAction id : ids)
            if (SpActionBase* const passive = attacker.Get(id))
                value = passive->OnGetCalculatedFloatBySkillID(defender, skillId, value, isSimulate);
    }
    // Passives that change hit rates in one way and damage in another.
    void AttackersHitRatio(Ids ids) {
        for (const spAction id : ids)
            if (SpActionBase* const passive = attacker.Get(id))
                value = passive->OnGetCalculatedHitRatio(value, isSimulate);
    }
    void AttackersDamage(Ids ids) {
        for (const spAction id : ids)
            if (SpActionBase* const passive = attacker.Get(id))
                value = passive->OnGetCalculatedAttackDamage(value, isSimulate);
    }
};
