// What the hero popup tells of its hero on each of its pages: name, figure, and what it is like.
#pragma once

#include "heroes/details/hero_view.h"

class TreeInfoUnitName : public HeroView {
    void UpdateUI() override;
};

// The figure, to turn, with stars for the job level and what the hero costs a deck.
class TreeInfoUnitLook : public HeroView {
    void UpdateUI() override;
};

// Strength, class and face.
class TreeInfoUnitEtcInfo : public HeroView {
public:
    static void Describe(engine::ComponentClass& type);

private:
    void UpdateUI() override;
    void OnSkinChangeButton();
};
