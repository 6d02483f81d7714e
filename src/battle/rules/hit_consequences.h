// What the blows of attacks and the hits of skills have in common.
#pragma once

#include "battle/rules/attack_result.h"

namespace UnitCommonFunc {

// What becomes of a unit after all that the attack has done to it so far: results of its own, behind those.
// Whoever would die of the attack stays alive by a passive that can do so a few times in a battle: that one,
// for whoever has it count (CountApplied), or none.
std::shared_ptr<SpActionBase> Survive(AttackBase& attack, const UnitData& attacker, UnitData& unit);
// A white tiger's protection heals whom the attack has hurt and not killed, and is used up.
void HealByProtection(AttackBase& attack, const UnitData& attacker, UnitData& unit);

// Any blow or skill disturbs a fire bird that prepares itself, unless flames surround it.
void BreakPreparation(UnitData& by, UnitData& target, std::vector<EffectBase::Pointer>& effects);
// Archers of one class rarely get conditions through to those whom they strike in passing.
float GetMultiTargetSuccessRateCorrection(const UnitData& attacker, bool isBaseTarget);

// Applies what hasn't been applied yet.
void ApplyResults(AttackBase& attack, UnitData& attacker);

}  // namespace UnitCommonFunc
