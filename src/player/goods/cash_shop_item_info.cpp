/*
 * Reads shop products from server replies and decides which are on sale, for how long, and which
 * are shown. ReadList builds the products; the questions then compare their dates and counts with
 * the server's time at each call, so answers change without a new reply. IsOnSalesPeriod is the
 * base of the remaining time, of buying and mostly of showing. Products are linked by nextId, and
 * WillShow follows these links through the whole list.
 */
#include "player/goods/cash_shop_item_info.h"

#include "commerce/purchase/zorvik_iab_manager.h"
#include "core/build.h"
#include "net/server_time.h"
#include "player/my_user_data.h"

// A negative span says that there is no time left, which keeps it apart from a span of zero.
static const TimeSpan noTime = -TimeSpan::FromSeconds(3661);

// ---- Reading replies

// A number that only later versions know is kept: such a ribbon has no text, and such a limit still counts.
template <Enumeration E>
static void ReadNumber(const JsonObject& json, std::string_view key, E& value) {
    const json::value* const told = json.Find(key);
    // The number isn't checked against the enum's names, so code that uses it as an index must
    // test the range, as GetSaleRibbonToString does. Other values and missing keys go to the usual
    // reading.
    if (told && told->is_number())
        value = E{told->to_number<int>()};
    else
        json.Read(key, value);
}

// What can't be read is left out.
template <class Product>
static std::vector<Product> ReadEach(const json::array& list, void (Product::*read)(const JsonObject&)) {
    std::vector<Product> products;
    for (const json::value& element : list) {
        Product product;
        // The try is inside the loop, so one bad product doesn't cost the rest of the list. The
        // product is added only after reading, never half read.
        try {
            (product.*read)(element);
            products.push_back(std::move(product));
        } catch (const std::exception& error) {
            engine::LogWarning(std::string("a product can't be read: ") + error.what());
        }
    }
    return products;
}

void CashShopItemInfo::ReadCommon(const JsonObject& json) {
    json.Read("productId", productId);
    json.Read("pdId", id);
    json.Read("productType", productType);
    // Keys and fields cross over here: "title" fills name, while "name" fills content.
    json.Read("title", name);
    json.Read("name", content);
    json.Read("rewardType", rewardType);
    json.Object("image").Read("name", imageName);
    json.Read("price", price);
    is1st = json.Get("first", 0) != 0;
    json.Read("reward0", reward0);
    json.Read("order", order);
    json.Read("startTime", startTime);
    json.Read("endTime", endTime);
    json.Read("onSale", onSale);
    json.Read("tooltip", tooltipDesc);
    json.Read("subsFinishTime", subsFinishTime);
    ReadNumber(json, "saleRibbon", saleRibbon);
    ReadNumber(json, "saleType", saleType);
    json.Read("saleCount", saleCount);
    json.Read("buyCount", buyCount);
}

void CashShopItemInfo::Read(const JsonObject& json) {
    *this = {};
    ReadCommon(json);
    json.Read("scope", scopeType);
    json.Read("nextId", nextId);
    json.Read("salePeriod", salePeriod);
    // If this check holds, the price from the reply stands. Otherwise the store's price replaces
    // it when details are known, for which productId must have been read already.
    if (Util::IsValidCountryCode(EnumData::CountryCode::KOR)) return;
    if (const auto* const details = ZorvikIABManager::instance().GetSkuDetails(productId))
        price = details->price;
}

void CashShopItemInfo::ReadGoods(const JsonObject& json) {
    *this = {};
    isForGoods = true;
    // Set before ReadCommon, so it is a default that a rewardType in the reply replaces.
    rewardType = EnumData::GoodsType::Food;
    ReadCommon(json);
}

std::vector<CashShopItemInfo> CashShopItemInfo::ReadList(const json::array& list, bool forGoods) {
    return ReadEach(list, forGoods ? &CashShopItemInfo::ReadGoods : &CashShopItemInfo::Read);
}

std::vector<RecommendShopItemInfo> RecommendShopItemInfo::ReadList(const json::array& list) {
    return ReadEach(list, &RecommendShopItemInfo::Read);
}

void RecommendShopItemInfo::Read(const JsonObject& json) {
    // The keys differ from those of CashShopItemInfo: "productID" and "id" instead of "productId"
    // and "pdId".
    json.Read("productID", productId);
    json.Read("id", id);
    json.Read("shopType", shopType);
    ReadNumber(json, "saleRibbon", saleRibbon);
    json.Read("order", order);
}

// ---- Time

std::optional<DateTime> CashShopItemInfo::EndOfOwnPeriod() const {
    const TimeSpan period = TimeSpan::FromHours(salePeriod);
    const UserInfo& player = *Mine().info;
    const DateTime now = ServerTime::Now();
    // The first period still running wins, in the order registration, return, start of sale. With
    // a salePeriod of 72, a player who registered 100 hours ago and returned 10 hours ago has 62
    // hours left.
    if (now <= player.regDate + period) return player.regDate + period;
    // MaxValue means that there is no return date; it is tested first so that no period is added
    // to it.
    if (player.returnDate != DateTime::MaxValue && now <= player.returnDate + period)
        return player.returnDate + period;
    if (now <= startTime + period) return startTime + period;
    return std::nullopt;
}

bool CashShopItemInfo::IsOnSalesPeriod() const {
    const DateTime now = ServerTime::Now();
    // Both ends belong to the period.
    if (now < startTime || now > endTime || !onSale) return false;
    return !HasOwnPeriod() || EndOfOwnPeriod();
}

TimeSpan CashShopItemInfo::GetRemainTime() const {
    if (!IsOnSalesPeriod()) return noTime;
    // Reading the optional relies on the check above, which fails when no own period is running.
    return (HasOwnPeriod() ? *EndOfOwnPeriod() : endTime) - ServerTime::Now();
}

TimeSpan CashShopItemInfo::GetLastSubsActivatedTime() const {
    const DateTime now = ServerTime::Now();
    return now > subsFinishTime ? noTime : subsFinishTime - now;
}

// ---- Questions of the shop

bool CashShopItemInfo::CanPurchase() const {
    // Unlimited products ignore the counts; others stop at saleCount, so 3 of 3 bought means no
    // more.
    return IsOnSalesPeriod() && (saleType == SaleType::Unlimited || buyCount < saleCount);
}

bool CashShopItemInfo::WillShow(const std::vector<CashShopItemInfo>& list) const { return WillShow(list, 0); }

bool CashShopItemInfo::WillShow(const std::vector<CashShopItemInfo>& list, int depth) const {
    // True if the product whose nextId leads here is hidden. If A leads to B and A is bought for
    // good, A disappears and B shows. Without a predecessor it is false. A depth beyond the list's
    // size means that the links form a circle, and ends the recursion.
    const auto followsHidden = [&] {
        const auto parent = std::ranges::find(list, id, &CashShopItemInfo::nextId);
        const bool isLoop = depth > static_cast<int>(list.size());
        return parent != list.end() && !isLoop && !parent->WillShow(list, depth + 1);
    };
    const bool isSoldOut = buyCount >= saleCount;
    if (isSubscription()) {
        // A used-up subscription stays visible while it runs, even when its sales period is over.
        if (saleType != SaleType::Unlimited && isSoldOut) return subsFinishTime > ServerTime::Now();
        if (!is1st) return followsHidden();
    }
    if (!IsOnSalesPeriod()) return false;
    if (isSoldOut && saleType != SaleType::Unlimited) {
        // A limit that renews leaves the sold-out product visible, unless its successor is in the
        // list to take its place.
        const bool renews = saleType != SaleType::Once && saleType != SaleType::OncePerUser;
        if (!renews || std::ranges::count(list, nextId, &CashShopItemInfo::id) > 0) return false;
    }
    return is1st || followsHidden();
}

std::string_view CashShopItemInfo::GetSaleRibbonToString(SaleRibbon ribbon) {
    constexpr const char* texts[] = {
        "",          "최초 구매", "1회 한정", "특별 보너스", "50 % 할인", "1일 1회 한정", "신규 상품",
        "인기 상품", "추천 상품", ""};
    // A negative value becomes a huge index, so the one comparison catches both ends. The texts
    // must stay in the order of the enum's values.
    const auto index = static_cast<std::size_t>(ribbon);
    return index < std::size(texts) ? texts[index] : "";
}
