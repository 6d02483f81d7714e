// A frame on the ground under the unit that the player should look at, as large as that unit.
#pragma once

#include "core/singleton.h"

class UnitData;

class UnitCursor : public SceneSingleton<UnitCursor> {
public:
    void Focus(const UnitData* unit);  // hides the frame without a unit
    // The frame goes with the unit.
    void OnLateUpdate() override;

private:
    engine::Ref<engine::Object> m_cursor;
    const UnitData* m_unit = nullptr;
};
