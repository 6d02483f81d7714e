// Decomposing runes into souls, and composing runes from others.
#pragma once

#include "core/enum.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;

class PanelPopupRuneShop : public ZorvikUIModalPopup {
public:
    CLASS_ENUM(TabMenu, DECOMPOSE, COMPOSE)

    static void Describe(engine::ComponentClass& type);
    static void Show(TabMenu tab);  // without any runes the page for decomposing doesn't open

private:
    void ShowPanelImpl() override;
    void OnTabClicked(ZorvikButton& tab);
    void ShowTab() const;
    void OnChargeItemChanceInfoBtnClicked();

    TabMenu m_currentMenu = TabMenu::DECOMPOSE;
};
