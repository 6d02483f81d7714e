// Sells the season's pass. Who buys it takes the rewards of the elite, too.
#pragma once

#include "player/cash_shop_item_info.h"
#include "ui/zorvik_ui_modal_popup.h"

// "Popup_SeasonPassPay"
class PopupSeasonPassPay : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();
    // The shop has delivered: whoever has the pass now may have reached new levels by it.
    static void Refresh();
    static inline engine::Event<> OnLevelsCelebrated;  // that it has brought

private:
    static engine::Routine Open();
    static engine::Routine Celebrate();
    void OnPurchaseButton() { StartRoutine(Buy()); }
    void OnShowTermsButton();
    engine::Routine Buy();

    CashShopItemInfo m_cashshopItemInfo;
};
