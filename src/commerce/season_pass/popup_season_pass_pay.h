// Sells the season's pass. Who buys it takes the rewards of the elite, too.
#pragma once

#include "player/goods/cash_shop_item_info.h"
#include "ui/zorvik_ui_modal_popup.h"

struct SeasonPass;

// "Popup_SeasonPassPay"
class PopupSeasonPassPay : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // The season is the one that the player looks at: a month may have turned meanwhile.
    static void Show(const SeasonPass* shown = nullptr);
    // The shop has delivered: whoever has the pass now may have reached new levels by it.
    static void Refresh();
    static inline engine::Event<> OnLevelsCelebrated;  // that it has brought

private:
    static engine::Routine Open(const SeasonPass* shown);
    static engine::Routine Celebrate();
    void OnPurchaseButton() { StartRoutine(Buy()); }
    void OnShowTermsButton();
    engine::Routine Buy();

    CashShopItemInfo m_cashshopItemInfo;
};
