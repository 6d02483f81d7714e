// The runes page of the hero popup: a hero has several rune pages with four runes each, which give stats and
// can complete a set. The hero uses the rune page that was shown last.
#pragma once

#include "heroes/details/hero_view.h"

class PanelUnitRune : public HeroView {
public:
    static void Describe(engine::ComponentClass& type);

    void ShowPage(int runeSlotIndex);
    int page() const { return m_page; }
    engine::Callback<void()> OnPageChanged;  // called when another rune page is shown

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void OnShow() override;
    void UpdateUI() override;
    void ShowSet() const;
    void ShowStats() const;
    void UsePage();  // tells the server that the hero uses the page shown last
    void OnClickRunePassiveListBtn();
    void OnClickShop();

    UnitPointer m_viewed;  // the hero whose rune page may have to be sent to the server
    int m_page = 0;
};
