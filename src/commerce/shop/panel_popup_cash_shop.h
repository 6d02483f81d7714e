// The shop in which gold and packages are bought for money, and goods for gold.
#pragma once

#include "commerce/events/shop_events.h"
#include "commerce/shop/panel_popup_base_shop.h"

class PanelPopupCashShop : public PanelPopupBaseShop {
public:
    // The server names the tab of a sale by these numbers.
    enum class TabMenu { GOLD, PACKAGE, SEASON_TICKET, GOODS, RECOMMEND, SPECIAL, LIMIT };

    static void Show() { ShowTab(TabMenu::RECOMMEND); }
    static void ShowTab(TabMenu tab);  // also changes the tab of a shop that is open
    static void MoveToGoldTab() { ShowTab(TabMenu::GOLD); }

    // Asks for the products anew in a shop that is open, after something was bought for money or for goods.
    static void Refresh();
    static void RefreshGoodShopGrid();

    void OnStarted() override;
    void OnDisabled() override;

private:
    struct Products {
        std::vector<CashShopItemInfo> forMoney;
        std::map<TabMenu, ShopEvent> events = {};
    };
    static PanelPopupCashShop* OpenOne();
    static engine::Routine Open(TabMenu tab);
    static engine::RoutineOf<Products> AskForProducts();
    static engine::RoutineOf<std::vector<CashShopItemInfo>> AskForGoods();
    static engine::RoutineOf<std::vector<RecommendShopItemInfo>> AskForRecommended();
    engine::Routine AskAgain(bool forGoods);

    void OnTabClicked(ZorvikButton& button);
    void SettleTab();  // chooses another tab when the wanted one has nothing to show
    void UpdateTabs() const;
    bool IsThere(TabMenu tab) const;
    void UpdateUI();
    std::vector<ShopOffer> GetOffers() const;
    std::optional<ShopOffer> FindRecommended(const RecommendShopItemInfo& recommended) const;
    bool WillShow(const CashShopItemInfo& product) const;
    static int TabInfoOf(const CashShopItemInfo& goods);
    void UpdateRemainingTime();

    TabMenu m_currentMenu = TabMenu::RECOMMEND;
    bool m_isSoldOut = false;  // nothing is left to buy on the tab, so that no clock runs for it
    Products m_products;
    std::vector<CashShopItemInfo> m_goods;
    std::vector<RecommendShopItemInfo> m_recommended;
};
