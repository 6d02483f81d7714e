// What becomes of runes: souls, and other runes. They come from the box shop.
#pragma once

#include "core/enum.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;

class PanelPopupRuneShop : public ZorvikUIModalPopup {
public:
    CLASS_ENUM(TabMenu, DECOMPOSE, COMPOSE)

    static void Describe(engine::ComponentClass& type);
    static void Show(TabMenu tab);  // nobody without runes can take some apart

private:
    void ShowPanelImpl() override;
    void OnTabClicked(ZorvikButton& tab);
    void ShowTab() const;
    void OnChargeItemChanceInfoBtnClicked();

    TabMenu m_currentMenu = TabMenu::DECOMPOSE;
};
