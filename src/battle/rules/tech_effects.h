// What research does to the numbers of a fight: that of the player whose unit has it. Where it has no say,
// the number passes unchanged, or the answer is 0.
#pragma once

#include "player/land/tech_effect_judgment.h"

class UnitData;

namespace TechEffectJudgment {

// Rates at which an enemy hits a unit, or gets a skill through.
float GetValue_2500006(const UnitData& defender, float rate);
float GetValue_2500026(const UnitData& defender, float rate);

// Damage that a unit deals …
float GetValue_2500010(const UnitData& attacker, float damage);
float GetValue_2500019(const UnitData& attacker, const UnitData& defender, float damage);
int GetValue_2500023(const UnitData& attacker);  // more
float GetValue_2500028(const UnitData& attacker, float damage);
// … and takes, from attacks and from skills.
float GetValue_2501019(const UnitData& defender, float damage);
float GetValue_2500027(const UnitData& defender, float damage, const UnitData& attacker);
float GetValue_2500027(const UnitData& defender, float damage, int skillId);
float GetValue_2500030(const UnitData& defender, float damage, int skillId);
float GetValue_2501011(const UnitData& facility, float factor);  // that it throws back

// Percent of its damage with which a unit strikes back at somebody beside it whom it can't reach otherwise.
int GetValue_2500014(const UnitData& unit, const UnitData& enemy);
int GetValue_2500024(const UnitData& unit);  // … or at its corners

// Whether the attacker can't be struck first.
bool GetValue_2500031(const UnitData& attacker);

}  // namespace TechEffectJudgment
