// Where runes come from, and what becomes of them: boxes, souls, and other runes.
#pragma once

#include "core/enum.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;

class PanelPopupRuneShop : public ZorvikUIModalPopup {
public:
    CLASS_ENUM(TabMenu, DECOMPOSE, COMPOSE, BOX)

    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show(TabMenu tab);

private:
    void ShowPanelImpl() override;
    void OnTabClicked(ZorvikButton& tab);
    void ShowTab() const;

    TabMenu m_currentMenu = TabMenu::BOX;
};
