// Reactions of passives to an attack or a skill that has struck. They add results of their own to it.
#pragma once

#include "battle/effects/effect_integer.h"
#include "battle/rules/attack_result.h"

namespace PassiveReactions {

// The guard is a friend beside the unit that takes what is meant for the unit alone (passive 415); none when
// there isn't any. Draws among several, and also for a single one.
UnitData* GetGuardUnitData(const UnitData& unit);

// Adds a result that is sure to succeed, but still draws.
ResultPerUnit& AddResult(AttackBase& attack, UnitData& trigger, UnitData& target);
// The attacker (to) gains hit points from the unit that it struck (from).
void Drain(AttackBase& attack, UnitData& from, UnitData& to, int amount,
           EffectHP::DamageType shownAs = EffectHP::DamageType::normal);
// ThrowBack throws damage back at a unit, whose armour gains experience. Research can raise that damage;
// ThrowAllBack leaves it as it is.
void ThrowBack(AttackBase& attack, UnitData& from, UnitData& at, int damage, bool isImputed = true);
void ThrowAllBack(AttackBase& attack, UnitData& from, UnitData& at, int damage, bool isImputed);

}  // namespace PassiveReactions

// AddsDamage adds the passive's total to the damage. Derived passives also do something else to the target.
struct AddsDamage : SpActionBase {
    float OnGetCalculatedFloatByUnitData(UnitData& struck, float damage, bool isSimulate) override;
};
