// The troops on the battle map.
#pragma once

#include "core/singleton.h"
#include "engine/log.h"

class TroopMan : public SceneSingleton<TroopMan> {
public:
    void SetUnitConditionEffects(bool /*shown*/) { NOT_BUILT("marks of the units' conditions"); }
};
