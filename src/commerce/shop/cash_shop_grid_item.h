// A product or a box in the lists of the shops: what it is, how often and how long it can be had, and the
// buttons that buy it.
#pragma once

#include "commerce/boxes/treasure_box_item_info.h"
#include "core/texts/localized_text.h"
#include "player/goods/cash_shop_item_info.h"
#include "ui/price.h"
#include "ui/ui_reuse_grid.h"

struct ShopOffer {
    std::shared_ptr<const CashShopItemInfo> product;  // none for a box
    const BoxShop* box = nullptr;
    CashShopItemInfo::SaleRibbon ribbon = CashShopItemInfo::SaleRibbon::None;
    // In a chain of products, which has limits of its own: how often it was bought there, and can be.
    struct InChain {
        int bought = 0, allowed = 0;
    };
    std::optional<InChain> inChain = {};
};

class CashShopGridItem : public UIReuseScrollViewCell<ShopOffer> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const ShopOffer& offer) override;

    // In place of the way in which the product is bought: for offers that depend on each other.
    engine::Callback<void()> onBuy;
    void SetSoldOut();  // the button says so

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void ShowProduct();
    void ShowContent() const;
    void Explain(LocalizedText text) const;
    void ShowBox();
    void ShowMileage(const TreasureBoxItemInfo& box) const;
    void ShowBoxButtons(const TreasureBoxItemInfo& box) const;
    bool ShowLimit() const;  // whether it is reached
    void ShowTimes();        // every second
    void ToggleTooltip();
    void ShowObtainableItems();

    void BuyProduct();
    void BuyBox(TreasureBoxItemInfo::Way way);

    ShopOffer m_offer;
    bool m_wasFree = false;  // when its buttons were shown last
};
