// The first page of the hero popup, with the hero's stats.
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
    void ShowHelp();
};

// Shows the tiles that a class can attack on "AttackRange", and those that one attack hits on "EffectRange".
void ShowJobRanges(const engine::Object& page, int jobId);
