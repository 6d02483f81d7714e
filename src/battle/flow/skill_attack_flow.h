// A use of a skill, from the order to its last consequence. Some orders cast several skills, one after the
// other. Each of them has happened before it is shown.
#pragma once

#include "battle/units/unit_data.h"
#include "engine/objects/routine.h"

class SkillProcess;

class SkillAttackFlow {
public:
    // Draws who takes the skill in the target's place.
    SkillAttackFlow(UnitData& caster, UnitData& target, int skillId);

    // Completes the caster's action. The flow must outlive the routine.
    engine::Routine Run();

private:
    engine::Routine Attack();
    engine::Routine Cast(int skillId, bool isFirst, bool isLast);
    engine::Routine Finish(const SkillProcess* process);

    UnitData* const m_caster;
    UnitData* m_target;
    UnitData* m_protected = nullptr;  // the unit for which the target has stepped in
    const int m_skillId;
};
