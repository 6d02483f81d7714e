// A skill carried out: whom it reaches, how often, and all that comes of it. Everything has happened when it
// returns; a show only follows it. Battles are replayed from their random lists, so the order in which
// chances are drawn is part of it.
#pragma once

#include <memory>

#include "battle/rules/skill_result.h"

namespace UnitCommonFunc {

std::unique_ptr<SkillProcess> CaculateSkillProcess(UnitData& caster, UnitData& baseTarget, int skillId);

// What one hit of a cast does to a unit: the skill itself, and what passives add to that …
struct SkillStroke {
    UnitData& caster;
    UnitData& target;
    UnitData& baseTarget;  // whom the skill is aimed at
    SkillAttack& attack;
    int successRate;  // percent
    int rawDamage;
    bool isCritical;
    int hitIdx = 0;     // of the cast's hits
    int castCount = 1;  // how often it is cast

    bool isLastCast() const { return attack.attackIdx + 1 == castCount; }
};
ResultPerUnit& GenerateSkillDamageEffect(const SkillStroke& stroke);
// … and everything else: who is driven where, what is thrown back, and who stays alive after all.
void GenerateSkillDamagePostEffect(const SkillStroke& stroke, ResultPerUnit& result);

}  // namespace UnitCommonFunc
