// The cash shop. "_bought" counts the products of each player by CashShops and GoodsShops ids,
// "_subscriptions" tells until when they last.
#include "server/shops.h"

#include "core/game_time.h"
#include "data/permanent_data.h"
#include "data/tables/shops.h"
#include "player/cash_shop_item_info.h"
#include "server/goods.h"

using EnumData::GoodsType;
using EnumData::SubScriptionType;

namespace {

// Days that a subscription lasts; 0 for what isn't one.
int DaysOf(const CashShop& product) {
    switch (SubScriptionType{product.type}) {
        using enum SubScriptionType;
        case Day_7:
            return 7;
        case Day_14:
            return 14;
        case Day_28:
            return 28;
        case Day_30:
            return 30;
        case FastForward_Day_31:
        case Energy_Day_31:
        case Instance_31:
            return 31;
        default:
            return 0;
    }
}

// Gives DateTime::MinValue where the player has no such subscription, so that GiveProduct, which
// takes the later of this and now, begins a first subscription now.
DateTime EndOf(Call& call, int cashShopId) {
    const json::object* const subscription =
        call.player["_subscriptions"].Find(static_cast<ServerRecords::Key>(cashShopId));
    return subscription ? JsonObject(*subscription).Get("end", DateTime::MinValue) : DateTime::MinValue;
}

// Tells subscriptions that have ended too, since nothing here compares the end with the clock.
// Each record needs its "end", which GiveProduct writes in the same step that adds the record.
void GetSubscriptions(Call& call) {
    json::array subscriptions;
    for (const auto& [id, subscription] : call.player["_subscriptions"])
        subscriptions.push_back({{"pdID", id}, {"subsFinishTime", subscription.at("end")}});
    call.packet["subscriptions"] = std::move(subscriptions);
}

const Serves shops({{"/cashshop/getSubscriptions", GetSubscriptions}});

}  // namespace

// The days, weeks or months that a limit counts anew in; purchases without one are counted for ever.
static std::string PeriodOf(const World& world, int saleType) {
    const DateTime today = world.Now();
    switch (CashShopItemInfo::SaleType{saleType}) {
        using enum CashShopItemInfo::SaleType;
        case Monthly:
            return today.ToString("yyyy-MM");
        case Weekly:
            // A week goes by the date of its Monday: on Thursday the 16th the text ends in 13, and
            // it stays so until Sunday the 19th has passed.
            return Util::BeginOfWeek(today, DayOfWeek::Monday).ToString("yyyy-MM-dd");
        case Daily:
            return today.ToString("yyyy-MM-dd");
        default:
            return "";
    }
}

// A count from another period reads as 0, though the record still holds it until the next
// purchase. So nothing has to run at midnight or at the month's end.
int TimesBought(Call& call, int productId, int saleType) {
    const json::object* const bought =
        call.player["_bought"].Find(static_cast<ServerRecords::Key>(productId));
    return bought && JsonObject(*bought).Get("period", "") == PeriodOf(call.world, saleType)
               ? static_cast<int>(NumberOf(*bought, "count"))
               : 0;
}
void CountBought(Call& call, int productId, int saleType) {
    // Has to come before the record gets its new period, as TimesBought compares the old one. With
    // 3 bought last month and a monthly limit this gives 0 + 1 = 1, within the same month 3 + 1 =
    // 4.
    const int count = TimesBought(call, productId, saleType) + 1;
    json::object& bought = call.player["_bought"].ChangeOrAdd(static_cast<ServerRecords::Key>(productId));
    bought["count"] = count;
    bought["period"] = PeriodOf(call.world, saleType);
}

bool CanBuy(Call& call, const CashShop& product) {
    if (product.type == ToInt(SubScriptionType::RankUpGift)) return TimesBought(call, product.id, 1) == 0;
    // A saleType of 0 means no limit. With a saleCount of 3, a player who has bought 2 in this
    // period may buy once more, and one who has bought 3 may not.
    return product.saleType == 0 || TimesBought(call, product.id, product.saleType) < product.saleCount;
}

// Doesn't ask CanBuy itself: a purchase beyond the limit would be counted and given all the same.
void GiveProduct(Call& call, const CashShop& product, json::object& given) {
    CountBought(call, product.id, product.saleType);
    if (const int days = DaysOf(product)) {
        // Days that are left aren't lost: with 5 days to go, a product of 30 days ends 35 days
        // from now. One that has already ended counts from now, not from its old end.
        const DateTime begin = std::max(EndOf(call, product.id), call.world.Now());
        call.player["_subscriptions"].ChangeOrAdd(static_cast<ServerRecords::Key>(product.id))["end"] =
            (begin + TimeSpan::FromDays(days)).ToString("yyyy-MM-dd HH:mm:ss");
    }
    if (product.vipExp > 0) Give(call.player, GoodsType::VipPoint, product.vipExp);
    if (product.reward0 > 0) GiveReward(call, EnumData::RewardType{product.type0}, product.reward0, given);
}
