// A product of the cash shop, as the server offers it now: for money, or for goods of the game.
#pragma once

#include "core/date_time.h"
#include "core/enums/items.h"
#include "core/json.h"

class CashShopItemInfo {
public:
    CLASS_ENUM(ScopeType, Constant, Package, Placement, SeasonTicket, LobbyEvent, Limit, LinkedGoods)
    // The period or the unit for which the purchase limit (saleCount) counts.
    CLASS_ENUM(SaleType, Unlimited, Once, Monthly, Daily, Weekly, OncePerUser)
    CLASS_ENUM(SaleRibbon, None, First, Once, Special, HalfSale, OncePerDay, New, Popularity, Recommend,
               SeasonTicket)

    void Read(const JsonObject& json);       // a product for money
    void ReadGoods(const JsonObject& json);  // a product for goods
    // Products that can't be read are left out.
    static std::vector<CashShopItemInfo> ReadList(const json::array& list, bool forGoods);

    bool isForGoods = false;
    int id = 0;             // CashShops id, or GoodsShops id
    std::string productId;  // the store's id of the product
    std::string productType;
    std::string name, content;  // keys; content says how much is in the product
    EnumData::GoodsType rewardType = EnumData::GoodsType::None;  // the goods in the product
    ScopeType scopeType = ScopeType::Constant;                   // the list that shows the product
    std::string imageName, tooltipDesc;
    std::string price;  // the price text; outside of Korea the store's own
    int reward0 = 0;    // Rewards id
    int order = 0;
    bool is1st = false;  // the first of a chain of products, which are offered one after the other
    int nextId = 0;      // the next product of the chain
    bool onSale = true;
    DateTime startTime = DateTime::MinValue, endTime = DateTime::MaxValue;  // both inclusive
    DateTime subsFinishTime = DateTime::MinValue;  // when the player's subscription ends
    SaleRibbon saleRibbon = SaleRibbon::None;
    SaleType saleType = SaleType::Unlimited;
    int saleCount = 0, buyCount = 0;
    // The hours for which a OncePerUser product sells, from its start, or from the player's registration or
    // return.
    int salePeriod = 0;

    bool isSubscription() const { return productType == "subs"; }
    bool HasOwnPeriod() const { return saleType == SaleType::OncePerUser && !isForGoods; }
    bool LimitedTimeOffer() const { return startTime != DateTime::MinValue || endTime != DateTime::MaxValue; }

    bool IsOnSalesPeriod() const;
    bool CanPurchase() const;
    // Both times are below zero when none applies.
    TimeSpan GetRemainTime() const;             // until the sale ends
    TimeSpan GetLastSubsActivatedTime() const;  // until the player's subscription ends

    // Whether the list shows this product: a successor takes the place of a product that isn't shown any
    // more.
    bool WillShow(const std::vector<CashShopItemInfo>& list) const;

    static std::string_view GetSaleRibbonToString(SaleRibbon ribbon);  // a key, or empty

private:
    void ReadCommon(const JsonObject& json);
    // The end of the player's hours for a OncePerUser product; none when they are over.
    std::optional<DateTime> EndOfOwnPeriod() const;
    bool WillShow(const std::vector<CashShopItemInfo>& list, int depth) const;
};

// A product that the server recommends, of either shop.
struct RecommendShopItemInfo {
    CLASS_ENUM(ShopType, None, CashShop, GoodsShop)

    void Read(const JsonObject& json);
    // Recommendations that can't be read are left out.
    static std::vector<RecommendShopItemInfo> ReadList(const json::array& list);

    int id = 0, productId = 0;  // productId: of CashShops or GoodsShops
    ShopType shopType = ShopType::None;
    int order = 0;
    CashShopItemInfo::SaleRibbon saleRibbon = CashShopItemInfo::SaleRibbon::None;
};
