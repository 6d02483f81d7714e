// An entry of a strip of units: figure, name and points.
#pragma once

#include "engine/objects/callback.h"
#include "engine/objects/object.h"

class UnitData;

namespace UnitSlot {

engine::Object* Create(engine::Object& grid, const UnitData& unit, engine::Callback<void()> onClick);
void SetFocus(const engine::Object* slot, bool isFocused);
void SetDone(const engine::Object* slot, bool isDone);  // it has acted

// The chosen one in full: "Name", "Job", "Level", a UnitStatMeter and an ItemExpMeter.
void ShowDetails(const engine::Object& area, const UnitData& unit);

}  // namespace UnitSlot
