// The parts of the hero popup that stay on all pages: the hero's name, figure and summary.
#pragma once

#include "heroes/details/hero_view.h"

class TreeInfoUnitName : public HeroView {
    void UpdateUI() override;
};

// The figure, which can be turned, with stars for the job level and the hero's cost in a deck.
class TreeInfoUnitLook : public HeroView {
    void UpdateUI() override;
};

// The hero's strength, class and face.
class TreeInfoUnitEtcInfo : public HeroView {
public:
    static void Describe(engine::ComponentClass& type);

private:
    void UpdateUI() override;
    void OnSkinChangeButton();
};
