// A passive that stays for some turns, or some uses, comes closer to its end.
#pragma once

#include "battle/effects/effect_base.h"
#include "player/sp_action_base.h"

class EffectSpActionConsumeTurn : public EffectBase {
public:
    EffectSpActionConsumeTurn(UnitData& unit, const SpActionBase& /*spAction*/) : EffectBase(&unit, &unit) {}
    void _Apply() override { NOT_BUILT("turns of special actions"); }
};
class EffectSpActionConsumeCount : public EffectBase {
public:
    EffectSpActionConsumeCount(UnitData& unit, const SpActionBase& /*spAction*/) : EffectBase(&unit, &unit) {}
    void _Apply() override { NOT_BUILT("uses of special actions"); }
};
