// A product or a box in the lists of the shops: what it is, how often and how long it can be had, and the
// buttons that buy it.
#pragma once

#include "commerce/boxes/treasure_box_item_info.h"
#include "core/texts/localized_text.h"
#include "player/goods/cash_shop_item_info.h"
#include "ui/ui_reuse_grid.h"

struct ShopOffer {
    std::shared_ptr<const CashShopItemInfo> product;  // none if the cell shows a box
    const BoxShop* box = nullptr;
    // A recommendation's ribbon takes the place of the product's own.
    std::optional<CashShopItemInfo::SaleRibbon> ribbon = {};
    // A product in a chain has limits of its own: how often it was bought there, and how often it can be.
    struct InChain {
        int bought = 0, allowed = 0;
    };
    std::optional<InChain> inChain = {};
};

class CashShopGridItem : public UIReuseScrollViewCell<ShopOffer> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const ShopOffer& offer) override;

    // Takes the place of the purchase, for offers that depend on each other.
    engine::Callback<void()> onBuy;
    void SetSoldOut();  // the button tells that the product is sold out

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void ShowProduct();
    void ShowContent() const;
    void Explain(LocalizedText text) const;
    void ShowBox();
    void ShowMileage(const TreasureBoxItemInfo& box) const;
    void ShowBoxButtons(const TreasureBoxItemInfo& box) const;
    bool ShowLimit() const;  // whether the limit is reached
    void ShowTimes();        // called every second
    void ToggleTooltip();
    void ShowObtainableItems();

    void BuyProduct();
    void BuyBox(TreasureBoxItemInfo::Way way);

    ShopOffer m_offer;
    bool m_wasFree = false;  // whether the box was free when its buttons were shown last
};
