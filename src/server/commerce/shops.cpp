// The cash shop. "_bought" counts the products of each player by CashShops and GoodsShops ids,
// "_subscriptions" tells until when subscriptions last.
#include "server/commerce/shops.h"

#include "core/build.h"
#include "core/game_time.h"
#include "data/item_kinds.h"
#include "data/tables/items.h"
#include "data/tables/rewards.h"
#include "data/tables/shops.h"
#include "data/tables/towns.h"
#include "player/goods/cash_shop_item_info.h"
#include "player/goods/daily_gifts.h"
#include "server/commerce/boxes.h"
#include "server/commerce/event_calendar.h"
#include "server/goods.h"
#include "server/people/mail.h"

using EnumData::GoodsType;
using EnumData::ItemSlotType;
using EnumData::SubScriptionType;

// The day, week or month in which a limit counts; purchases without a period are counted for ever.
static std::string PeriodOf(const World& world, int saleType) {
    // The text doubles as a key: two dates lie in the same period exactly when their texts are
    // equal, so callers compare strings and need no date arithmetic.
    const DateTime today = world.Now();
    switch (CashShopItemInfo::SaleType{saleType}) {
        using enum CashShopItemInfo::SaleType;
        case Monthly:
            return today.ToString("yyyy-MM");
        case Weekly:
            // The week goes by the date of its Monday, so a Wednesday and the Sunday after it give
            // the same text.
            return Util::BeginOfWeek(today, DayOfWeek::Monday).ToString("yyyy-MM-dd");
        case Daily:
            return today.ToString("yyyy-MM-dd");
        default:
            return "";
    }
}

// Nothing clears old counts when a period ends. A record whose stored period differs from the
// current one counts as 0 here, and so does a missing record. For a product without a period both
// texts are empty, so its count goes on for good.
static int TimesBought(Call& call, int productId, int saleType) {
    const json::object* const bought =
        call.player["_bought"].Find(static_cast<ServerRecords::Key>(productId));
    return bought && JsonObject(*bought).Get("period", "") == PeriodOf(call.world, saleType)
               ? Number(*bought, "count")
               : 0;
}
static void CountBought(Call& call, int productId, int saleType) {
    // The count has to be read before the period is overwritten below. With 3 purchases last
    // month, TimesBought gives 0 now, so the record restarts at 1; reading "count" directly would
    // give 4.
    const int count = TimesBought(call, productId, saleType) + 1;
    json::object& bought = call.player["_bought"].ChangeOrAdd(static_cast<ServerRecords::Key>(productId));
    bought["count"] = count;
    bought["period"] = PeriodOf(call.world, saleType);
}

namespace {

// The days that a subscription lasts; 0 for other products.
int DaysOf(const CashShop& product) {
    // A result above 0 is also what marks a product as a subscription for DescribeProduct and
    // GiveProduct, so a new kind of subscription needs its case here.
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

// The chain that sells the product; the shop's lists don't have it then.
const LinkedGoods* ChainOf(int productId) {
    // Takes the first chain in table order that has the product and is open in this country, or
    // null. A chain closed here doesn't hide its products from the ordinary lists.
    return Rows<LinkedGoods>().First([=](const LinkedGoods& chain) {
        return chain.productID.Contains(productId) && Util::OpenedContentByCountryCode(chain.country);
    });
}

// Gives DateTime::MinValue where there was no subscription. That lies before any present time, so
// callers can compare the result with now, or take the later of both, without a check of their
// own.
DateTime EndOf(Call& call, int cashShopId) {
    const json::object* const subscription =
        call.player["_subscriptions"].Find(static_cast<ServerRecords::Key>(cashShopId));
    return subscription ? JsonObject(*subscription).Get("end", DateTime::MinValue) : DateTime::MinValue;
}

void GetSubscriptions(Call& call) {
    json::array subscriptions;
    // Subscriptions that have run out are listed too, since nothing here compares their end with
    // the present.
    for (const auto& [id, subscription] : call.player["_subscriptions"])
        subscriptions.push_back({{"pdID", id}, {"subsFinishTime", subscription.at("end")}});
    call.packet["subscriptions"] = std::move(subscriptions);
}

// The members that lists of CashShops and of GoodsShops have in common.
template <class Product>
json::object Describe(Call& call, const Product& row) {
    // The table is chosen at compile time. It has to be `if constexpr`, because the two returns
    // have different types, and the declared `const auto&` hands out the table itself instead of a
    // copy.
    const auto& rows = []() -> const auto& {
        if constexpr (std::same_as<Product, CashShop>)
            return Rows<CashShop>();
        else
            return Rows<GoodsShop>();
    }
    ();
    // A product that another row names in its nextId comes later in a sequence and gets "first" 0;
    // one that no row points to gets 1.
    const bool isSuccessor =
        std::ranges::any_of(rows, [&](const Product& other) { return other.nextId == row.id; });
    // "buyCount" covers the current period only, so it falls back to 0 when the day, week or month
    // changes, while "saleCount" is the fixed limit to hold against it.
    json::object product{{"pdId", row.id},
                         {"title", row.title},
                         {"name", row.name},
                         {"rewardType", row.rType},
                         {"image", {{"name", row.texture}}},
                         {"first", isSuccessor ? 0 : 1},
                         {"reward0", row.reward0},
                         {"order", row.order},
                         {"tooltip", row.desc},
                         {"saleRibbon", row.saleRibbon},
                         {"nextId", row.nextId},
                         {"saleType", row.saleType},
                         {"saleCount", row.saleCount},
                         {"buyCount", TimesBought(call, row.id, row.saleType)}};
    // Dates are left out when the row has none, so the members are absent rather than empty.
    if (!row.startDate.empty()) product["startTime"] = row.startDate;
    if (!row.endDate.empty()) product["endTime"] = row.endDate;
    return product;
}

void RequestShopList(Call& call) {
    json::array products;
    for (const CashShop& row : Rows<CashShop>()) {
        if (!Util::OpenedContentByCountryCode(row.country)) continue;
        if (row.type == ToInt(SubScriptionType::RankUpGift) || row.boxId > 0 || ChainOf(row.id))
            continue;  // gifts for ranks, boxes and chains have screens of their own
        // No value means that the product isn't tied to an event and is listed as usual. One that
        // is tied to an event appears only while that event is open.
        const std::optional<EventSale> sale = SaleOf(call.world, row.id);
        if (sale && !sale->isOpen) continue;
        json::object product = DescribeProduct(call, row);
        // The dates of the event replace those that Describe may have taken from the row, so this
        // must come after DescribeProduct.
        if (sale) {
            product["startTime"] = sale->shop.at("start_date");
            product["endTime"] = sale->shop.at("end_date");
        }
        products.push_back(std::move(product));
    }
    call.packet["cashShopItemList"] = std::move(products);
    call.packet["eventShops"] = PresentRows(call.world, "eventShops");
}
void RequestGoodsShopList(Call& call) {
    // The answer uses the same "cashShopItemList" member as the cash shop's list, but its entries
    // come from Describe alone and so lack a price text and the store's product id.
    json::array products;
    for (const GoodsShop& row : Rows<GoodsShop>())
        if (Util::OpenedContentByCountryCode(row.country) && !ChainOf(row.id))
            products.push_back(Describe(call, row));
    call.packet["cashShopItemList"] = std::move(products);
}
void RequestRecommendShopList(Call& call) {
    json::array recommended;
    // Entries only refer to products by id and shop type; they carry no description or purchase
    // count.
    for (const RecommendShop& row : Rows<RecommendShop>())
        if (Util::OpenedContentByCountryCode(row.country))
            recommended.push_back({{"id", row.id},
                                   {"productID", row.productID},
                                   {"shopType", row.shopType},
                                   {"order", row.order},
                                   {"saleRibbon", row.saleRibbon}});
    call.packet["RecommendShopItemList"] = std::move(recommended);
}

// ---- Chains of products, each of which opens the next

const json::object* RecordOfChain(Call& call, int chainId) {
    // Searches by the member "id", which holds the chain's id. The key of the record is something
    // else, and ResetCycle has to ask KeyOf for it before it can change the record.
    return call.player["linkedGoodses"].First("id", chainId);
}
const json::object* NodeOf(Call& call, int chainId, int productId) {
    // Both ids must match, so a product's count in one chain is kept apart from its count in
    // another.
    for (const auto& [srl, node] : call.player["linkedGoodsNodes"])
        if (Number(node, "linked_goods_id") == chainId && Number(node, "id") == productId) return &node;
    return nullptr;
}
int TimesBoughtIn(Call& call, int chainId, int productId) {
    const json::object* const node = NodeOf(call, chainId, productId);
    return node ? Number(*node, "purchase_count") : 0;
}
// Whether the player has bought what stands before the product in its chain, and can still buy the product.
bool IsOpenInChain(Call& call, int productId) {
    // Products outside of chains pass, which lets BuyGoods and CanBuy ask about any product
    // without looking for a chain first.
    const LinkedGoods* const chain = ChainOf(productId);
    if (!chain) return true;
    // The limit is looked up by the product's place in the chain, and 0 means no limit. In a chain
    // A, B, C with a limit of 1 each, B opens when A's count reaches 1 and closes when its own
    // does.
    const int place = chain->productID.IndexOf(productId), allowed = chain->saleCount.Nearest(place);
    return (place == 0 || TimesBoughtIn(call, chain->id, chain->productID[place - 1]) > 0) &&
           (allowed == 0 || TimesBoughtIn(call, chain->id, productId) < allowed);
}
void CountInChain(Call& call, int productId) {
    // Keeps the progress that IsOpenInChain reads. It is separate from "_bought", so a purchase
    // has to go through both CountBought and this; for products outside of chains it does nothing.
    const LinkedGoods* const chain = ChainOf(productId);
    if (!chain) return;
    const json::object* record = RecordOfChain(call, chain->id);
    // The chain's own record must exist before a node is added, because the node stores that
    // record's "srl".
    if (!record) record = &call.player["linkedGoodses"].Add({{"id", chain->id}, {"reset_count", 0}});
    ServerRecords& nodes = call.player["linkedGoodsNodes"];
    if (const json::object* const node = NodeOf(call, chain->id, productId))
        nodes.Change(nodes.KeyOf(*node))["purchase_count"] = Number(*node, "purchase_count") + 1;
    else
        nodes.Add({{"linked_goods_srl", record->at("srl")},
                   {"linked_goods_id", chain->id},
                   {"id", productId},
                   {"purchase_count", 1}});
}

void GetLinkedProducts(Call& call) {
    const LinkedGoods* const chain = Rows<LinkedGoods>()[call.arguments.Get("linkedGoodsId", 0)];
    Require(chain, "no such offer");
    json::array forMoney, forGoods;
    for (const int id : chain->productID) {
        // CashShops are searched first, and only an id that isn't there is looked up among
        // GoodsShops. Ids that neither table has are passed over. The two lists keep the chain's
        // order within themselves.
        if (const CashShop* const row = Rows<CashShop>()[id])
            forMoney.push_back(DescribeProduct(call, *row));
        else if (const GoodsShop* const goods = Rows<GoodsShop>()[id])
            forGoods.push_back(Describe(call, *goods));
    }
    call.packet["cashShopItemList"] = std::move(forMoney);
    call.packet["goodsShopItemList"] = std::move(forGoods);
}

void ResetCycle(Call& call) {
    const LinkedGoods* const chain = Rows<LinkedGoods>()[call.arguments.Get("linkedGoodsId", 0)];
    const json::object* const record = chain ? RecordOfChain(call, chain->id) : nullptr;
    // A purchase of the last product is proof enough for the whole chain, as IsOpenInChain lets
    // nobody buy a product before the one ahead of it.
    Require(record && TimesBoughtIn(call, chain->id, chain->productID.Nearest(INT_MAX)) > 0, "not complete");
    // With a cycleCount of 2 the chain can be started anew twice, at reset counts 0 and 1; a third
    // request is refused.
    Require(Number(*record, "reset_count") < chain->cycleCount, "exceed reset count");
    ServerRecords& records = call.player["linkedGoodses"];
    json::object& anew = records.Change(records.KeyOf(*record));
    anew["reset_count"] = Number(anew, "reset_count") + 1;
    ServerRecords& nodes = call.player["linkedGoodsNodes"];
    // The keys are gathered first, so that no record is changed while the loop still runs over
    // them.
    std::vector<ServerRecords::Key> bought;
    for (const auto& [srl, node] : nodes)
        if (Number(node, "linked_goods_id") == chain->id) bought.push_back(srl);
    // The nodes stay, with a count of 0. That opens the first product and closes the later ones
    // again, and CountInChain goes on with the same records. "_bought" isn't touched, so a limit
    // by saleType still holds after a reset.
    for (const auto srl : bought) nodes.Change(srl)["purchase_count"] = 0;
}

// ---- The payments of a month

// The price as a number; the shop shows it as "₩30,000".
int WonOf(const CashShop& product) {
    // Reads "₩30,000" digit by digit as 3, 30, 300, 3000, 30000. The bytes of the currency sign
    // and the comma fall outside '0' to '9' and are skipped, and a text without digits gives 0. A
    // decimal point would be skipped as well, so prices have to be whole numbers.
    int won = 0;
    for (const char character : product.price)
        if (character >= '0' && character <= '9') won = won * 10 + (character - '0');
    return won;
}

// Whether a letter that the player hasn't opened yet brings the item.
bool IsSent(Call& call, int itemId) {
    return std::ranges::any_of(call.player["_mails"], [&](const auto& each) {
        // Rewards in unclaimed letters count only until the letter expires; a letter without
        // "expire_date" is treated as lasting for ever.
        const JsonObject mail(each.second);
        return mail.Get("got_items", 0) == 0 &&
               mail.Get("expire_date", DateTime::MaxValue) > call.world.Now() &&
               std::ranges::any_of(mail.Object("rewards").Array("items"),
                                   [=](const JsonObject item) { return item.Get("itemID", 0) == itemId; });
    });
}
// The letter that brings the bonus. Of what one can only have once, an owner gets another one of its kind,
// and gold when there is none left; the letter says so.
json::object BonusFor(Call& call, const PurchaseEvent& event, int itemId) {
    // Letters on their way count as owned. Otherwise an item that can only be had once could be
    // promised again while the first one still waits in the mail.
    const auto isOwned = [&](const Item& item) {
        return CountItems(call.player, item.id) > 0 || IsSent(call, item.id);
    };
    const Item* const promised = Rows<Item>()[itemId];
    const Item* bonus = promised;
    // Only unique items are replaced; anything else is sent again even if the player has it.
    if (promised && Util::IsUnique(*promised) && isOwned(*promised))
        bonus = Rows<Item>().First([&](const Item& item) {
            // A substitute must share both slot and item type, be open in this country and not be
            // owned or on its way. The first such row in table order is taken, and without one
            // `bonus` becomes null, which leads to the gold below.
            return item.slot == promised->slot && item.itemType == promised->itemType &&
                   Util::OpenedContentByCountryCode(item.country) && !isOwned(item);
        });
    constexpr int gold = 300;
    // Comparing the pointers tells whether the item was replaced: the event's own text goes with
    // the promised item, the other two with a substitute and with gold.
    const std::string message = bonus == promised ? std::string(event.desc)
                                : bonus ? "이미 가지고 계신 선물이라, 같은 종류의 다른 것을 드립니다."
                                        : "이미 가지고 계신 선물이라, 대신 금전 300을 드립니다.";
    json::object rewards;
    if (bonus)
        rewards["items"] = json::array{{{"itemID", bonus->id}, {"amount", 1}}};
    else
        rewards["goods"] = json::array{{{"goodsType", ToInt(GoodsType::FreeGold)}, {"amount", gold}}};
    return {{"type", mailOfTheGame},
            {"title", std::string(event.title)},
            {"message", message},
            {"rewards", std::move(rewards)}};
}

void AddToMonth(Call& call, const CashShop& product) {
    const DateTime now = call.world.Now();
    // The month is the key of the sum, so a new month finds no record and starts from 0 with no
    // rewards taken.
    const std::string month = now.ToString("yyyyMM");
    ServerRecords& months = call.player["userCumulativePurchaseAmounts"];
    json::object* record = nullptr;
    for (const auto& [srl, held] : months)
        if (JsonObject(held).Get("yyyymm", "") == month) {
            record = &months.Change(srl);
            // The loop has to end here, right after Change, instead of going on over records that
            // have just been touched.
            break;
        }
    if (!record)
        record = &months.Add(
            {{"yyyymm", month}, {"purchase_amount", 0}, {"currency_code", "KRW"}, {"reward", json::array()}});
    const int paid = Number(*record, "purchase_amount") + WonOf(product);
    (*record)["purchase_amount"] = paid;
    // Refers to the list inside the month's record, so steps added below are stored with it and
    // the same step can be reached again next month.
    json::array& taken = record->at("reward").as_array();
    for (const PurchaseEvent& event : Rows<PurchaseEvent>()) {
        const auto start = DateTime::Parse(event.startDate), end = DateTime::Parse(event.endDate);
        // An event runs from its start up to but not including its end. Rows with a date that
        // can't be parsed are passed over.
        if (!start || !end || now < *start || now >= *end || !Util::OpenedContentByCountryCode(event.country))
            continue;
        // One purchase can reach several steps. With steps at 10,000, 30,000 and 50,000, a
        // purchase that lifts the sum from 5,000 to 35,000 sends the gifts of indexes 0 and 1. The
        // stored indexes keep the next purchase from sending them again.
        for (int i = 0; i < event.itemId.size(); ++i) {
            const bool isTaken = std::ranges::any_of(
                taken, [i](const json::value& reward) { return JsonObject(reward).Get("index", -1) == i; });
            if (isTaken || paid < event.price.Nearest(i)) continue;
            SendMail(call.world, call.player, BonusFor(call, event, event.itemId[i]));
            taken.push_back({{"index", i}});
        }
        // Only the first running event is handled. The steps taken are stored by index alone,
        // without the event, so two events in one month would mix up their steps.
        return;
    }
}

void RequestRecommendedOfEvent(Call& call) {
    // Answers in the order of the ids asked for and skips those that aren't CashShops. Whether the
    // player can buy them isn't looked at here.
    json::array products;
    for (const int id : EachIn<int>(call.arguments, "cashshopIds"))
        if (const CashShop* const row = Rows<CashShop>()[id]) products.push_back(DescribeProduct(call, *row));
    call.packet["cashShopItemList"] = std::move(products);
}

void BuyGoods(Call& call) {
    const GoodsShop* const row = Rows<GoodsShop>()[call.arguments.Get("pdID", 0)];
    Require(row && Util::OpenedContentByCountryCode(row->country), "no such product");
    // All conditions stand before Pay, so a refused purchase costs nothing. A saleType of 0 means
    // no limit; otherwise a saleCount of 3 lets the purchase through at counts 0, 1 and 2.
    Require(IsOpenInChain(call, row->id) &&
                (row->saleType == 0 || TimesBought(call, row->id, row->saleType) < row->saleCount),
            "cannot buy more");
    Pay(call.player, GoodsType{row->goodType}, row->cost);
    // Both counters are needed: this one for the limit by period, the next for opening the
    // following product of a chain.
    CountBought(call, row->id, row->saleType);
    CountInChain(call, row->id);
    json::object given;
    GiveReward(call, EnumData::RewardType{row->type0}, row->reward0, given);
    call.reply["goodsShopItems"] = std::move(given);
}

// ---- Packages that pay out as the player's level rises. "_gifts" has the steps that were taken.

void GetRankupGiftHistories(Call& call) {
    const int productId = call.arguments.Get("cashshopId", 0);
    const CashShop* const row = Rows<CashShop>()[productId];
    Require(row, "no such product");
    json::array taken;
    // Steps are matched by the package's gift id and not by the product, so products that share a
    // rankUpGiftID share their history.
    for (const auto& [srl, step] : call.player["_gifts"])
        if (NumberOf(step, "gift") == row->rankUpGiftID)
            taken.push_back({{"rankupgift_index", step.at("index")}});
    call.reply["cashshopItemInfo"] = DescribeProduct(call, *row);
    call.reply["cashshopItemPurchased"] = TimesBought(call, productId, row->saleType) > 0;
    call.reply["rankupGiftHistories"] = std::move(taken);
}

void RequestRankupGiftReward(Call& call) {
    const CashShop* const row = Rows<CashShop>()[call.arguments.Get("cashshopId", 0)];
    // The product and the gift id both come from the request and have to belong together, and the
    // product must have been bought.
    Require(row && row->rankUpGiftID == call.arguments.Get("rankupGiftId", 0) &&
                TimesBought(call, row->id, row->saleType) > 0,
            "not bought");
    const int index = call.arguments.Get("rankupGiftIndex", -1);
    const RankUpGiftReward* const steps = Util::GetRankupGiftReward(row->rankUpGiftID);
    // lordRank, rewardType and reward are read with the same index, so they must run parallel. An
    // index missing from the request becomes -1 and is refused here.
    Require(steps && index >= 0 && index < steps->lordRank.size(), "no such reward");
    const int level = LordLevel(call.player);
    // With steps at levels 10, 20 and 30, a lord of level 25 can take indexes 0 and 1 in either
    // order, but not 2.
    Require(level >= steps->lordRank[index], "level too low");
    for (const auto& [srl, step] : call.player["_gifts"])
        Require(NumberOf(step, "gift") != row->rankUpGiftID || NumberOf(step, "index") != index,
                "taken already");
    // This record is what the loop above looks for, so each step of a package pays out once.
    call.player["_gifts"].Add({{"gift", row->rankUpGiftID}, {"index", index}});
    json::object given;
    GiveReward(call, EnumData::RewardType{steps->rewardType[index]}, steps->reward[index], given);
    call.reply["rankupGiftIndex"] = index;
    call.reply["rewardSet"] = std::move(given);
}

// Adds the days of the item to the subscription of its kind.
void UseSubscriptionItem(Call& call) {
    const auto srl = call.arguments.Get("itemSrl", std::uint64_t{0});
    // The item is sought among the player's own. If it isn't there, `item` becomes null and the
    // next check refuses the request.
    const json::object* const owned = call.player["items"].Find(srl);
    const Item* const item = owned ? Rows<Item>()[JsonObject(*owned).Get("item_id", 0)] : nullptr;
    Require(item && ItemSlotType{item->slot} == ItemSlotType::SUBSCRIPTION, "notEnough");
    // The item's payType names a type of subscription. Its days go to the first CashShop of that
    // type, as "_subscriptions" is kept by product id.
    const CashShop* const product = Rows<CashShop>().First(&CashShop::type, item->payType);
    // Has to come before PayItems, or the item would be used up without a subscription to add to.
    Require(product != nullptr, "disabled");
    PayItems(call.player, item->id, 1);
    // A running subscription is prolonged from its end, one that has run out starts from now.
    // Seven days added to five remaining ones give twelve; after a lapse they give seven.
    const DateTime begin = std::max(EndOf(call, product->id), call.world.Now());
    call.player["_subscriptions"].ChangeOrAdd(static_cast<ServerRecords::Key>(product->id))["end"] =
        DateOf(begin + TimeSpan::FromDays(item->typeValue));
}

// ---- Protection from attacks

void ProlongProtectTime(Call& call) {
    const Protect* const kind = Rows<Protect>()[call.arguments.Get("protectID", 0)];
    Require(kind, "no such protection");
    ServerRecords& records = call.player["_protections"];
    const auto key = static_cast<ServerRecords::Key>(kind->id);
    const json::object* const before = records.Find(key);
    const DateTime now = call.world.Now();
    // The waiting time is kept for each kind of protection separately. With a coolTime of 24, one
    // bought at 10:00 can be bought again after 10:00 on the next day, not at that minute itself.
    Require(!before || JsonObject(*before).Get("bought", now) + TimeSpan::FromHours(kind->coolTime) < now,
            "too early");
    Pay(call.player, GoodsType::Gold, kind->gold);
    records.ChangeOrAdd(key)["bought"] = DateOf(now);
    json::object& user = call.player.ChangeUser();
    // Time still left isn't lost: 8 hours bought with 3 remaining end 11 hours from now. An end in
    // the past is replaced by the present.
    const DateTime until = std::max(now, JsonObject(user).Get("protect_limit_time", now));
    user["protect_limit_time"] = DateOf(until + TimeSpan::FromHours(kind->protectTime));
    call.packet["protectReceipt"] = {{std::to_string(kind->id), DateOf(now)}};
}

// The handlers are local to this file, so this table is what ties them to requests. A new handler
// isn't reached until its path stands here.
const Serves shops({{"/user/prolongProtectTime", ProlongProtectTime},
                    {"/linkedGoods/getProductList", GetLinkedProducts},
                    {"/linkedGoods/resetCycle", ResetCycle},
                    {"/cashshop/getCumulativePurchaseAmount",
                     [](Call&) {}},  // the change of records tells the amount
                    {"/cashshop/requestShopListForEventRecommend", RequestRecommendedOfEvent},
                    {"/cashshop/getRankupGiftHistories", GetRankupGiftHistories},
                    {"/cashshop/requestRankupGiftReward", RequestRankupGiftReward},
                    {"/cashshop/getSubscriptions", GetSubscriptions},
                    {"/item/useSubscriptionItem", UseSubscriptionItem},
                    {"/cashshop/requestShopList", RequestShopList},
                    {"/cashshop/requestRecommendShopList", RequestRecommendShopList},
                    {"/goodsshop/requestGoodsShopList", RequestGoodsShopList},
                    {"/goodsshop/goodsShopBuyItem", BuyGoods}});

}  // namespace

json::object DescribeProduct(Call& call, const CashShop& row) {
    json::object product = Describe(call, row);
    // A subscription differs from a single purchase by its days alone, which also decide whether
    // an end is looked up below.
    const int days = DaysOf(row);
    product["productId"] = ProductId(row.id);
    product["productType"] = days > 0 ? "subs" : "inapp";
    product["scope"] = row.scope;
    product["price"] = row.price;
    product["salePeriod"] = row.salePeriod;
    // The end is told only while the subscription runs, unlike in GetSubscriptions, which also
    // lists past ones.
    if (days > 0 && EndOf(call, row.id) > call.world.Now())
        product["subsFinishTime"] = DateOf(EndOf(call, row.id));
    return product;
}

// Some products follow others that are sold out, and some are only for who has just begun or come back.
static bool IsOffered(Call& call, const CashShop& product) {
    const CashShop* const former =
        Rows<CashShop>().First([&](const CashShop& other) { return other.nextId == product.id; });
    // Holds a product back while the one whose nextId points to it can still be bought. CanBuy
    // asks IsOffered in turn and so walks back along nextId, which is why these links must never
    // form a ring.
    if (former && CanBuy(call, *former)) return false;
    const JsonObject user(call.player.user());
    // A date that the user lacks becomes DateTime::MinValue and thus counts as long past. With a
    // salePeriod of 72 the product is offered for three days after either date.
    const auto isRecent = [&](const char* date) {
        return call.world.Now() <=
               user.Get(date, DateTime::MinValue) + TimeSpan::FromHours(product.salePeriod);
    };
    return product.salePeriod == 0 || isRecent("reg_date") || isRecent("return_date");
}

bool CanBuy(Call& call, const CashShop& product) {
    // The general conditions come first: event, predecessor, time window and chain. After them
    // exactly one rule about the number of purchases applies, depending on the kind of product.
    if (const std::optional<EventSale> sale = SaleOf(call.world, product.id); sale && !sale->isOpen)
        return false;
    if (!IsOffered(call, product) || !IsOpenInChain(call, product.id)) return false;
    if (product.type == ToInt(SubScriptionType::RankUpGift)) return TimesBought(call, product.id, 1) == 0;
    // For boxes the choice of a box decides, and saleType and saleCount aren't looked at.
    if (product.boxId > 0) return HasChosenBox(call, product.id);
    // A product whose count has reached saleCount becomes available again when PeriodOf gives a
    // new text, without any record being changed.
    return product.saleType == 0 || TimesBought(call, product.id, product.saleType) < product.saleCount;
}

void GiveProduct(Call& call, const CashShop& product, json::object& given) {
    // Doesn't ask CanBuy itself, so callers have to do so beforehand. The steps below are
    // independent of each other: one product can bring days, VIP points, a box and a reward
    // together.
    CountBought(call, product.id, product.saleType);
    CountInChain(call, product.id);
    AddToMonth(call, product);
    if (const int days = DaysOf(product)) {
        // Buying early loses nothing: 30 days bought with 4 left end 34 days from now.
        const DateTime begin = std::max(EndOf(call, product.id), call.world.Now());
        call.player["_subscriptions"].ChangeOrAdd(static_cast<ServerRecords::Key>(product.id))["end"] =
            DateOf(begin + TimeSpan::FromDays(days));
    }
    if (product.vipExp > 0) Give(call.player, GoodsType::VipPoint, product.vipExp);
    if (product.boxId > 0) GiveChosenBox(call, product.id, given);
    if (product.reward0 > 0) GiveReward(call, EnumData::RewardType{product.type0}, product.reward0, given);
}

bool IsSubscribed(Call& call, SubScriptionType type) {
    // Several products can have the same type, and one running subscription among them is enough.
    // At the very moment of its end a subscription no longer counts.
    return std::ranges::any_of(Rows<CashShop>(), [&](const CashShop& product) {
        return product.type == ToInt(type) && EndOf(call, product.id) > call.world.Now();
    });
}
