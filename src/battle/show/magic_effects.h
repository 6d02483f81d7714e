// What skills look like where they strike. Nothing is shown of skills that have no such look, and on units
// that aren't seen.
#pragma once

#include "engine/objects/object.h"
#include "engine/objects/routine.h"

class UnitData;

namespace MagicEffects {

// On the target, or around the caster of one that covers a wide area. Ends when the next may begin.
engine::Routine ShowNormal(int skillId, const UnitData* caster, const UnitData* target);
// The way of one that leaps from unit to unit.
engine::Routine ShowChain(int skillId, const UnitData* from, const UnitData* to);
// What it brings besides: a large effect somewhere in the scene.
engine::Routine ShowSpecial(int skillId, engine::Vec3 place);
// Either of its effects without anybody who casts it; one that has none looks like a burst of light.
engine::Routine ShowUncast(int skillId, bool isSpecial, engine::Vec3 place);
// Its poorer look, when it comes to nothing.
engine::Routine ShowMissed(int skillId, const UnitData* target);

// Any other one on a unit, from the pool of that name. None without a template.
engine::Ref<engine::Object> ShowOn(const UnitData& unit, const std::string& pool,
                                   const engine::Object* prefab);
// … which goes back by itself.
void Flash(const UnitData& unit, const std::string& pool, const engine::Object* prefab);
// Somebody stands where nobody stood: light falls there, and the camera looks. Not while the battle hurries.
void ShowArrival(UnitData& unit);

}  // namespace MagicEffects
