// The numbers that rise over a unit as its points change.
#pragma once

#include "battle/effects/effect_integer.h"

class UnitFigure;

namespace DamageNumbers {

// A value of 0 shows a miss, whatever the type. Several numbers at once stand above each other. Answers the
// number, which goes by itself; none where nobody would see it.
engine::Ref<engine::Object> Show(const UnitFigure& figure, int value, EffectHP::DamageType type);

}  // namespace DamageNumbers
