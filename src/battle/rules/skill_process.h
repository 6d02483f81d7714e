// A skill carried out: whom it reaches, how often, and all that comes of it. Everything has happened when
// CaculateSkillProcess returns; a show only follows it. Battles are replayed from their random lists, so the
// order in which chances are drawn must not change.
#pragma once

#include <memory>

#include "battle/rules/skill_result.h"

namespace UnitCommonFunc {

std::unique_ptr<SkillProcess> CaculateSkillProcess(UnitData& caster, UnitData& baseTarget, int skillId);

// One hit of a cast on one unit. GenerateSkillDamageEffect makes the effects of the skill itself, and those
// that passives add to it.
struct SkillStroke {
    UnitData& caster;
    UnitData& target;
    UnitData& baseTarget;  // the unit that the skill is aimed at
    SkillAttack& attack;
    int successRate;  // percent
    int rawDamage;
    bool isCritical;
    int hitIdx = 0;     // 0 for a cast's first hit
    int castCount = 1;  // how often the skill is cast

    bool isLastCast() const { return attack.attackIdx + 1 == castCount; }
};
ResultPerUnit& GenerateSkillDamageEffect(const SkillStroke& stroke);
// Every other effect of a hit: who is moved where, what is thrown back, and who stays alive after all.
void GenerateSkillDamagePostEffect(const SkillStroke& stroke, ResultPerUnit& result);

}  // namespace UnitCommonFunc
