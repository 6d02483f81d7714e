// Effects that change nothing, and are only seen.
#pragma once

#include "battle/effects/effect_base.h"

// A dragon's anger at the unit that has struck it down.
class EffectDragonAnger final : public EffectBase {
public:
    using EffectBase::EffectBase;  // parameters: the attacker, and the dragon
    engine::Routine Animate() override;
};

// A unit comes out of a building.
class EffectComeOut final : public EffectBase {
public:
    using EffectBase::EffectBase;  // parameters: the building, and the unit
    engine::Routine Animate() override;
};
