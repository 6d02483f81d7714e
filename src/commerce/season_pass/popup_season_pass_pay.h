// Sells the season's pass, whose owners take the rewards of the elite, too.
#pragma once

#include "player/goods/cash_shop_item_info.h"
#include "ui/zorvik_ui_modal_popup.h"

struct SeasonPass;

// PopupSeasonPassPay's object is called "Popup_SeasonPassPay".
class PopupSeasonPassPay : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // `shown` is the season that the player looks at: a new month may have begun meanwhile.
    static void Show(const SeasonPass* shown = nullptr);
    // Shows what a purchase has changed: a player who has just bought the pass may have reached new levels by
    // it.
    static void Refresh();
    // the player has seen the levels that the pass has brought
    static inline engine::Event<> OnLevelsCelebrated;

private:
    static engine::Routine Open(const SeasonPass* shown);
    static engine::Routine Celebrate();
    void OnPurchaseButton() { StartRoutine(Buy()); }
    void OnShowTermsButton();
    engine::Routine Buy();

    CashShopItemInfo m_cashshopItemInfo;
};
