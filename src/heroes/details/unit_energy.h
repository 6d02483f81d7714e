// How tired a hero is, when it will be less so, and a button to refresh it for gold. Where the template has a
// second bar, it also tells what the coming battle takes.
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
