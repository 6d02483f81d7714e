// What passives add to an attack or a skill that has struck: results of their own, on its side.
#pragma once

#include "battle/effects/effect_integer.h"
#include "battle/rules/attack_result.h"

namespace PassiveReactions {

// Who stands beside a unit and takes what is meant for it alone (passive 415), if anybody. Draws who it is
// when there is any.
UnitData* GetGuardUnitData(const UnitData& unit);

// One that strikes for sure, which still draws.
ResultPerUnit& AddResult(AttackBase& attack, UnitData& trigger, UnitData& target);
// The attacker has got something out of whom it struck.
void Drain(AttackBase& attack, UnitData& from, UnitData& to, int amount,
           EffectHP::DamageType shownAs = EffectHP::DamageType::normal);
// A unit throws damage back at somebody, whose armour learns from it; less what research takes from that.
void ThrowBack(AttackBase& attack, UnitData& from, UnitData& at, int damage, bool isImputed = true);
void ThrowAllBack(AttackBase& attack, UnitData& from, UnitData& at, int damage, bool isImputed);

}  // namespace PassiveReactions

// Adds to the damage and marks whom it strikes, for which some have more in store.
struct AddsDamage : SpActionBase {
    float OnGetCalculatedFloatByUnitData(UnitData& struck, float damage, bool isSimulate) override;
};
