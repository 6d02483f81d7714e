// An entry of a strip of units: figure, name and points.
#pragma once

#include "engine/objects/callback.h"
#include "engine/objects/object.h"

class UnitData;

namespace UnitSlot {

engine::Object* Create(engine::Object& grid, const UnitData& unit, engine::Callback<void()> onClick);
void SetFocus(const engine::Object* slot, bool isFocused);
void SetDone(const engine::Object* slot, bool isDone);  // the unit has acted

// Shows the chosen unit in full, on the area's "Name", "Job", "Level", a UnitStatMeter and an ItemExpMeter.
void ShowDetails(const engine::Object& area, const UnitData& unit);

// The panel's UnitUI shows the unit as players know it from the story. Gates and towers have no face: their
// figure stands in the frame.
void ShowFace(const engine::Object& panel, const UnitData& unit);

}  // namespace UnitSlot
