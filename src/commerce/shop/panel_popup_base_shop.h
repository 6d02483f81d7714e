// The base of the shop for money and of the shop of boxes: tabs, a long list, the player's VIP rank, and
// notices that the law demands.
#pragma once

#include "commerce/shop/cash_shop_grid_item.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/zorvik_ui_modal_popup.h"

class PanelPopupBaseShop : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // Tells the player, before the shop opens, when the store isn't ready and nothing can be paid.
    static engine::Routine CheckStore();

    void OnFocusOn() override { UpdateVipBtnNewTag(); }  // the reward of a VIP level may have been taken

    void OnStarted() override;

protected:
    void ShowOffers(std::vector<ShopOffer> offers) const;
    void ScrollToTop() const;      // for another tab than before
    void UpdateVipButton() const;  // also called when the player's data changes
    void UpdateVipBtnNewTag() const;
    ZorvikTabButtons* tabs() const { return object().GetInChildren<ZorvikTabButtons>(); }

private:
    void OnVipBtnClicked();
    void OnHistoryBtnClicked();
    void OnSpcCommActBtnClicked();
    void OnSettlementActBtnClicked();
    void OnTreasureProbabilityBtnClicked();
    void OnChargeItemChanceInfoBtnClicked();
};
