// A product of the cash shop, as the server offers it now: for money, or for goods of the game.
#pragma once

#include "core/date_time.h"
#include "core/enums/items.h"
#include "core/json.h"

class CashShopItemInfo {
public:
    CLASS_ENUM(ScopeType, Constant, Package, Placement, SeasonTicket, LobbyEvent, Limit, LinkedGoods)
    // What its limit counts.
    CLASS_ENUM(SaleType, Unlimited, Once, Monthly, Daily, Weekly, OncePerUser)
    CLASS_ENUM(SaleRibbon, None, First, Once, Special, HalfSale, OncePerDay, New, Popularity, Recommend,
               SeasonTicket)

    void Read(const JsonObject& json);       // for money
    void ReadGoods(const JsonObject& json);  // for goods
    // Without those that can't be read.
    static std::vector<CashShopItemInfo> ReadList(const json::array& list, bool forGoods);

    bool isForGoods = false;
    int id = 0;             // of CashShops, or GoodsShops
    std::string productId;  // by which the store knows it
    std::string productType;
    std::string name, content;  // keys: what it is called, and how much is in it …
    EnumData::GoodsType rewardType = EnumData::GoodsType::None;  // … of these
    ScopeType scopeType = ScopeType::Constant;                   // which list shows it
    std::string imageName, tooltipDesc;
    std::string price;  // as it is shown: outside of Korea the store's own
    int reward0 = 0;    // Rewards id
    int order = 0;
    bool is1st = false;  // of a chain of products, which are offered one after the other …
    int nextId = 0;      // … this one next
    bool onSale = true;
    DateTime startTime = DateTime::MinValue, endTime = DateTime::MaxValue;  // both inclusive
    DateTime subsFinishTime = DateTime::MinValue;  // until when the player's subscription runs
    SaleRibbon saleRibbon = SaleRibbon::None;
    SaleType saleType = SaleType::Unlimited;
    int saleCount = 0, buyCount = 0;
    // Hours in which OncePerUser sells: from the start, from registering, from coming back.
    int salePeriod = 0;

    bool isSubscription() const { return productType == "subs"; }
    bool HasOwnPeriod() const { return saleType == SaleType::OncePerUser && !isForGoods; }
    bool LimitedTimeOffer() const { return startTime != DateTime::MinValue || endTime != DateTime::MaxValue; }

    bool IsOnSalesPeriod() const;
    bool CanPurchase() const;
    // Below zero when no time applies.
    TimeSpan GetRemainTime() const;             // of its sale
    TimeSpan GetLastSubsActivatedTime() const;  // of the player's subscription

    // Whether the list that holds it shows it: a successor takes the place of what isn't shown any more.
    bool WillShow(const std::vector<CashShopItemInfo>& list) const;

    static std::string_view GetSaleRibbonToString(SaleRibbon ribbon);  // a key, or empty

private:
    void ReadCommon(const JsonObject& json);
    // When the hours of OncePerUser end that count for the player now; none when they are over.
    std::optional<DateTime> EndOfOwnPeriod() const;
    bool WillShow(const std::vector<CashShopItemInfo>& list, int depth) const;
};

// The server's choice among both kinds.
struct RecommendShopItemInfo {
    CLASS_ENUM(ShopType, None, CashShop, GoodsShop)

    void Read(const JsonObject& json);

    int id = 0, productId = 0;  // of CashShops or GoodsShops
    ShopType shopType = ShopType::None;
    int order = 0;
    CashShopItemInfo::SaleRibbon saleRibbon = CashShopItemInfo::SaleRibbon::None;
};
