// Effects of research on the numbers of a fight. The research is that of the player whose unit comes first.
// Where research has no effect, the number is returned unchanged, or the answer is 0.
#pragma once

#include "player/land/tech_effect_judgment.h"

class UnitData;

namespace TechEffectJudgment {

// Rates at which an enemy hits the defender, or gets a skill through.
float GetValue_2500006(const UnitData& defender, float rate);
float GetValue_2500026(const UnitData& defender, float rate);

// Damage that the attacker deals.
float GetValue_2500010(const UnitData& attacker, float damage);
float GetValue_2500019(const UnitData& attacker, const UnitData& defender, float damage);
int GetValue_2500023(const UnitData& attacker);  // additional damage
float GetValue_2500028(const UnitData& attacker, float damage);
// Damage that the defender takes, from attacks and from skills.
float GetValue_2501019(const UnitData& defender, float damage);
float GetValue_2500027(const UnitData& defender, float damage, const UnitData& attacker);
float GetValue_2500027(const UnitData& defender, float damage, int skillId);
float GetValue_2500030(const UnitData& defender, float damage, int skillId);
// the factor of the damage that a facility throws back
float GetValue_2501011(const UnitData& facility, float factor);

// Percent of its damage with which a unit strikes back at an enemy beside it that it can't reach otherwise.
int GetValue_2500014(const UnitData& unit, const UnitData& enemy);
int GetValue_2500024(const UnitData& unit);  // the same for an enemy at the unit's corners

// Whether defenders can't strike this attacker first.
bool GetValue_2500031(const UnitData& attacker);

}  // namespace TechEffectJudgment
