// The consequences that the blows of attacks and the hits of skills have in common.
#pragma once

#include "battle/rules/attack_result.h"

namespace UnitCommonFunc {

// Keeps a unit alive that would die of the attack, when it has a passive for that, which works a few times in
// a battle. Answers that passive, so that the caller can count its use (CountApplied); or none. The effects
// go into a result of its own, behind those that the attack has so far.
std::shared_ptr<SpActionBase> Survive(AttackBase& attack, const UnitData& attacker, UnitData& unit);
// A white tiger's protection heals a unit that the attack has hurt and not killed, and is used up.
void HealByProtection(AttackBase& attack, const UnitData& attacker, UnitData& unit);

// Preparations of a fire bird are broken by any blow or skill, unless flames surround it.
void BreakPreparation(UnitData& by, UnitData& target, std::vector<EffectBase::Pointer>& effects);
// Archers of one class rarely get conditions through to units that they strike in passing.
float GetMultiTargetSuccessRateCorrection(const UnitData& attacker, bool isBaseTarget);

// Applies all effects of the results that haven't been applied yet.
void ApplyResults(AttackBase& attack, UnitData& attacker);

}  // namespace UnitCommonFunc
