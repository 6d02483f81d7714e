// The anger of a dragon as it falls, which is only seen: what it does to others are effects of their own.
#pragma once

#include "battle/effects/effect_base.h"

class EffectDragonAnger final : public EffectBase {
public:
    using EffectBase::EffectBase;  // who has struck it down, and the dragon
    engine::Routine Animate() override;
};
