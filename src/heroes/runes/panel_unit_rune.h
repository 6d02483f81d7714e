// A hero's pages of runes: four runes on each, what they give together, and the set that they complete. The
// page that was looked at last is the one that the hero uses.
#pragma once

#include "heroes/details/hero_view.h"

class PanelUnitRune : public HeroView {
public:
    static void Describe(engine::ComponentClass& type);

    void ShowPage(int runeSlotIndex);
    int page() const { return m_page; }
    engine::Callback<void()> OnPageChanged;  // another one is looked at

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void OnShow() override;
    void UpdateUI() override;
    void ShowSet() const;
    void ShowStats() const;
    void UsePage();  // tells the server which one it is
    void OnClickRunePassiveListBtn();
    void OnClickShop();

    UnitPointer m_viewed;  // whose page it is
    int m_page = 0;
};
