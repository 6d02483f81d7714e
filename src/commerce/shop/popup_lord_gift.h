// A package that pays out as the player's level rises: to buy it, and to take what is due.
#pragma once

#include <set>

#include "player/goods/cash_shop_item_info.h"
#include "ui/zorvik_ui_modal_popup.h"

class LordGiftButton;

class PopupLordGift : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);

    // `taken` are the places of the gift's rewards that were taken; the button is told of each further one.
    static void Show(const CashShopItemInfo& product, int rankupGiftId, bool isPurchased,
                     const std::set<int>& taken, LordGiftButton& button);
    // Shows the popup anew when it is open, after something was bought.
    static void Refresh();

private:
    static engine::Routine Open(CashShopItemInfo product, int rankupGiftId, bool isPurchased,
                                std::set<int> taken, engine::Ref<LordGiftButton> button);
    void ShowPanelImpl() override;
    void ShowStep(engine::Object& cell, int index);
    void Purchase();
    void ShowTerms();
    engine::Routine GetReward(int index);

    CashShopItemInfo m_product;
    int m_rankupGiftId = 0;
    bool m_isPurchased = false;
    std::set<int> m_taken;
    engine::Ref<LordGiftButton> m_button;
};
