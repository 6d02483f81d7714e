// A hero's numbers: the first page of the hero popup.
#pragma once

#include "heroes/details/hero_view.h"

class PanelUnitStat : public HeroView {
public:
    static void Describe(engine::ComponentClass& type);

private:
    void UpdateUI() override;
    void ShowUnitHistoryPanel();
    void ShowUnitSkills();
    void ShowUnitBoard();
};
