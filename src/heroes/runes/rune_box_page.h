// The page of boxes with runes, which are sold for the souls of the four beasts.
#pragma once

#include "engine/objects/routine.h"
#include "heroes/runes/panel_popup_rune_shop.h"
#include "ui/ui_reuse_grid.h"

struct RuneBoxShop;

class RuneBoxPage : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnEnabled() override;
    void OnDisabled() override;
    void Buy(const RuneBoxShop& box, int count) { StartRoutine(RunBuying(box, count)); }

private:
    // Shares one popup with OpenComposition; the two differ only in the tab they request.
    void OpenDecomposition() { PanelPopupRuneShop::Show(PanelPopupRuneShop::TabMenu::DECOMPOSE); }
    void OpenComposition() { PanelPopupRuneShop::Show(PanelPopupRuneShop::TabMenu::COMPOSE); }
    void UpdateBoxes();
    engine::Routine RunBuying(const RuneBoxShop& box, int count);
};

class RuneBoxItem : public UIReuseScrollViewCell<const RuneBoxShop*> {
public:
    static void Describe(engine::ComponentClass& type);
    // Cells are reused while the list scrolls, so one item may be given different boxes in turn.
    void UpdateData(const RuneBoxShop* const& box) override;

private:
    void BuyOne() { Buy(1); }
    void BuyEleven() { Buy(11); }
    // Serves both buttons, which differ only in the count: 1 or 11.
    void Buy(int count) const;

    // Not owned, and null until a box is assigned.
    const RuneBoxShop* m_box = nullptr;
};
