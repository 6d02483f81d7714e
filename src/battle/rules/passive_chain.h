// A number of a fight on its way through the passives of both units, in the order in which they have their
// say. Who hasn't got one leaves the number as it is.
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
    // Those that go by whom they fight against.
    void AttackerVersus(Ids ids) {
        for (const spAction id : ids)
            value = attacker.OnGetCalculatedFloatByUnitData(id, defender, value, isSimulate);
    }
    void DefenderVersus(Ids ids) {
        for (const spAction id : ids)
            value = defender.OnGetCalculatedFloatByUnitData(id, attacker, value, isSimulate);
    }
    // … by the skill.
    void AttackerBySkill(Ids ids) {
        for (const spAction id : ids)
            value = attacker.OnGetCalculatedFloatBySkillID(id, skillId, value, isSimulate);
    }
    void DefenderBySkill(Ids ids) {
        for (const spAction id : ids)
            value = defender.OnGetCalculatedFloatBySkillID(id, skillId, value, isSimulate);
    }
    // … by the skill and whom it is used on.
    void AttackerBySkillVersus(Ids ids) {
        for (const spAction id : ids)
            if (SpActionBase* const passive = attacker.Get(id))
                value = passive->OnGetCalculatedFloatBySkillID(defender, skillId, value, isSimulate);
    }
    // Those that have a part in rates and another in damage.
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
