// Stands between the tap on a product that costs money and the store.
#pragma once

#include "player/goods/cash_shop_item_info.h"
#include "player/goods/reward_info.h"
#include "ui/zorvik_ui_modal_popup.h"

class PanelPopUpCashShopConfirm : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);

    static void CreatePopup(const CashShopItemInfo& product, engine::Callback<void()> onConfirm) {
        CreatePopup(product.id, product.buyCount, product.price, {}, std::move(onConfirm));
    }
    // The product is named by its CashShops id. `rewards` are those of a box that the player has chosen.
    static void CreatePopup(int cashShopId, int buyCount, std::string price, std::vector<RewardInfo> rewards,
                            engine::Callback<void()> onConfirm);

private:
    void ShowPanelImpl() override;
    void OnClickConfirm();
    void OnClickDetail();

    int m_productId = 0, m_buyCount = 0;
    std::string m_price;
    std::vector<RewardInfo> m_rewards;
    engine::Callback<void()> m_onConfirm;
};
