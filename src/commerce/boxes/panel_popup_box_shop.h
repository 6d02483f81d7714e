// The shop of boxes: treasures, and what stories and events bring.
#pragma once

#include "commerce/shop/panel_popup_base_shop.h"

class PanelPopupBoxShop : public PanelPopupBaseShop {
public:
    enum class TabMenu { TREASURE_BOX, RUNE_BOX, PROMOTE_BOX };

    static void Show();  // opens the treasure boxes, together with the publisher's offers for this shop
    static void ShowTab(TabMenu tab);  // also changes the tab of a shop that is open
    static void RefreshBoxTicket();  // shows the tickets anew in a shop that is open, after boxes were opened

    void OnStarted() override;

private:
    static PanelPopupBoxShop* OpenOne();
    static engine::Routine Open(TabMenu tab);
    void OnTabClicked(ZorvikButton& button);
    void UpdateUI();
    void UpdateTickets() const;

    TabMenu m_currentMenu = TabMenu::TREASURE_BOX;
};
