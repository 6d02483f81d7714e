// Effects of skills on the tiles and units that they strike. Nothing is shown of skills that have no such
// look, and on units that aren't seen.
#pragma once

#include "engine/objects/object.h"
#include "engine/objects/routine.h"

class UnitData;

namespace MagicEffects {

// Shows the skill on the target, or around the caster when it covers a wide area. Ends when the next may
// begin.
engine::Routine ShowNormal(int skillId, const UnitData* caster, const UnitData* target);
// Shows the way of a skill that leaps from unit to unit.
engine::Routine ShowChain(int skillId, const UnitData* from, const UnitData* to);
// Shows a large effect somewhere in the scene that the skill brings besides.
engine::Routine ShowSpecial(int skillId, engine::Vec3 place);
// Shows either effect of a skill that nobody casts; a skill without any looks like a burst of light.
engine::Routine ShowUncast(int skillId, bool isSpecial, engine::Vec3 place);
// Shows the poorer look of a skill that comes to nothing.
engine::Routine ShowMissed(int skillId, const UnitData* target);

// How far a further tile of a large unit lies from the unit's figure; 0, 0 for all others.
engine::Vec2 BesideFigure(const UnitData& unit);
// Shows any other effect on a unit, from the pool of that name. None without a template.
engine::Ref<engine::Object> ShowOn(const UnitData& unit, const std::string& pool,
                                   const engine::Object* prefab);
// Shows an effect in the same way, which goes back to its pool by itself.
void Flash(const UnitData& unit, const std::string& pool, const engine::Object* prefab);
// Light falls on a unit that has just arrived, and the camera looks there. Not while the battle hurries.
void ShowArrival(UnitData& unit);

}  // namespace MagicEffects
