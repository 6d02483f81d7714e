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

// The tiles that a class reaches, on "AttackRange", and those that it hits, on "EffectRange".
void ShowJobRanges(const engine::Object& page, int jobId);
