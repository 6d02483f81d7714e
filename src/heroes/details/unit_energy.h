// A hero's energy, the time until it rises, and a button to restore it for gold. With a second bar in the
// template it also shows the cost of the coming battle.
#pragma once

#include "heroes/details/hero_view.h"

class UnitEnergy : public HeroView {
public:
    static void Describe(engine::ComponentClass& type);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void UpdateUI() override;
    void RecoverUnitEnergy() { StartRoutine(Recover()); }
    engine::Routine Recover();
};
