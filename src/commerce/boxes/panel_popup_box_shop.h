// The shop of boxes: treasures, and what stories and events bring.
#pragma once

#include "commerce/shop/panel_popup_base_shop.h"

class PanelPopupBoxShop : public PanelPopupBaseShop {
public:
    enum class TabMenu { TREASURE_BOX, RUNE_BOX, PROMOTE_BOX };

    static void Show();                // with what is on offer there
    static void ShowTab(TabMenu tab);  // also of the shop that is open
    static void RefreshBoxTicket();    // when it is open, after boxes were opened

    void OnStarted() override;

private:
    static PanelPopupBoxShop* OpenOne();
    static engine::Routine Open(TabMenu tab);
    void OnTabClicked(ZorvikButton& button);
    void UpdateUI();
    void UpdateTickets() const;

    TabMenu m_currentMenu = TabMenu::TREASURE_BOX;
};
