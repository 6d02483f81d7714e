// What the shop for money and the shop of boxes have in common: tabs, a long list, the player's VIP rank, and
// what the law wants shops to tell.
#pragma once

#include "commerce/shop/cash_shop_grid_item.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/zorvik_ui_modal_popup.h"

class PanelPopupBaseShop : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // Tells first when the store isn't ready, and that nothing can be paid then.
    static engine::Routine CheckStore();

    void OnFocusOn() override { UpdateVipBtnNewTag(); }  // a rank's reward may have been taken

    void OnStarted() override;

protected:
    void ShowOffers(std::vector<ShopOffer> offers) const;
    void UpdateVipButton() const;  // also follows the player's data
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
