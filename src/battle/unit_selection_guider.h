// Leads the eye to a unit that can still act when the player does nothing for a while.
#pragma once

#include "core/singleton.h"
#include "engine/log.h"

class UnitSelectionGuider : public SceneSingleton<UnitSelectionGuider> {
public:
    void StartCheckTime() { NOT_BUILT("guidance to units that can act"); }
    void StopCheckTime() { NOT_BUILT("guidance to units that can act"); }
};
