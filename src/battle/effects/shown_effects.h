// Effects that change nothing, and are only seen.
#pragma once

#include "battle/effects/effect_base.h"

// The anger of a dragon at whoever has struck it down.
class EffectDragonAnger final : public EffectBase {
public:
    using EffectBase::EffectBase;  // who has struck, and the dragon
    engine::Routine Animate() override;
};

// A unit comes out of a building.
class EffectComeOut final : public EffectBase {
public:
    using EffectBase::EffectBase;  // the building, and the unit
    engine::Routine Animate() override;
};
