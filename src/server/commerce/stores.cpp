// The stores of the realm. Each player's stock lies in "_stores" by the kind of store, until its day is over.
#include "commerce/store/refresh_cost.h"
#include "core/build.h"
#include "core/game_time.h"
#include "data/item_kinds.h"
#include "data/kinds.h"
#include "data/level_util.h"
#include "data/period.h"
#include "data/tables/guilds.h"
#include "data/tables/items.h"
#include "data/tables/shops.h"
#include "player/goods/goods.h"
#include "server/goods.h"
#include "server/guild/guild.h"
#include "server/heroes/decks.h"
#include "server/land/towns.h"

using EnumData::GoodsType;
using EnumData::ShopMode;
using Key = ServerRecords::Key;

namespace {

int TechLevel(Call& call, int techId) {
    // A technology without a record has level 0. The level is read from "lev", with "level" as the
    // fallback for records that lack it.
    const json::object* const tech = call.player["techs"].Find(static_cast<Key>(techId));
    return tech ? static_cast<int>(NumberOf(*tech, "lev", NumberOf(*tech, "level"))) : 0;
}

json::object Offer(std::size_t srl, int item, int cost, int goodType, int slot, int amount) {
    // The "srl" is how PurchaseItems finds the offer again, so it has to be unique within a stock;
    // callers number from 1. The price type is stored by name and read back from it on purchase. A
    // negative amount means that the offer never runs out.
    return {{"srl", srl},   {"id", item},      {"price", cost}, {"priceType", EnumName(GoodsType{goodType})},
            {"slot", slot}, {"amount", amount}};
}

// The market sells the best row that its research has reached.
json::array StockOfMarket(Call& call) {
    const MarketShop* best = nullptr;
    // The last row that qualifies wins, so the table has to be sorted by rising lv. With rows for
    // 1, 3 and 5 and a research level of 4, the row for 3 is taken. If none qualifies, the stock
    // stays empty.
    for (const MarketShop& row : Rows<MarketShop>())
        if (row.lv <= TechLevel(call, Ids::market)) best = &row;
    json::array stock;
    for (int i = 0; best && i < best->itemId.size(); ++i)
        stock.push_back(Offer(stock.size() + 1, best->itemId[i], best->cost[i], best->goodType[i], 0, -1));
    return stock;
}

// Offers for each place, drawn among those for the lord's level.
template <class Row>
json::array DrawStock(Call& call, const Table<Row>& rows, int offersEach = 1) {
    const int level = LordLevel(call.player);
    // Places are sorted as text, so "10" comes before "2", and the numbers of the offers follow
    // that order.
    std::map<std::string, std::vector<const Row*>, std::less<>> bySlot;
    for (const Row& row : rows)
        if (row.lordLv <= level && Util::OpenedContentByCountryCode(row.country))
            bySlot[std::string(row.slot)].push_back(&row);
    json::array stock;
    // Draws up to offersEach different rows for each place; a place with fewer rows gives what it
    // has.
    for (auto& [slot, offers] : bySlot)
        for (int i = 0; i < offersEach && !offers.empty(); ++i) {
            int left = 0;
            for (const Row* const row : offers) left += row->ratio;
            // A row's chance is its ratio out of the sum of those still left. The lower bound of 1
            // keeps the range valid when all ratios are 0.
            left = call.world.Draw(1, std::max(left, 1));
            // Subtracts ratios until the drawn number is used up. With ratios 50, 30 and 20, a
            // draw of 60 leaves 10 after the first row and falls below 0 at the second, which is
            // taken. The check for the end stops the walk at the last row.
            auto drawn = offers.begin();
            while ((left -= (*drawn)->ratio) > 0 && drawn + 1 != offers.end()) ++drawn;
            const Row& offer = **drawn;
            stock.push_back(Offer(stock.size() + 1, offer.item, offer.cost, offer.goodType,
                                  text::Parse<int>(slot).value_or(0),
                                  call.world.Draw(offer.minNum, offer.maxNum)));
            // Taking the row out keeps it from being drawn twice for the same place, and the sum
            // is formed anew for the next draw.
            offers.erase(drawn);
        }
    return stock;
}

// How far the research has come on which a store's stock depends.
int ResearchFor(Call& call, ShopMode mode) {
    constexpr int trade = 2501002, greatTrade = 2501003;
    // Stores that don't depend on research give 0 each time, so the comparison in StockOf never
    // makes them restock.
    return mode == ShopMode::MARKET  ? TechLevel(call, Ids::market)
           : mode == ShopMode::TRADE ? TechLevel(call, trade) + TechLevel(call, greatTrade)
                                     : 0;
}

ShopMode ModeOf(Call& call) {
    // A request without a mode gets NUM, which isn't among the stores allowed below and is
    // refused.
    const auto mode = call.arguments.Get("shopMode", ShopMode::NUM);
    Require(mode == ShopMode::MARKET || mode == ShopMode::TRADE || mode == ShopMode::VIP ||
                mode == ShopMode::HONOR || mode == ShopMode::PACKMAN,
            "no such store");
    return mode;
}

// The time at which the pedlar leaves: a player who has rescued him can buy from him for a while.
DateTime PedlarLeaves(Call& call) {
    // There is a single record, under key 1. Without it the pedlar counts as having left long ago.
    const json::object* const pedlar = call.player["_pedlar"].Find(1);
    return pedlar ? JsonObject(*pedlar).Get("until", DateTime::MinValue) : DateTime::MinValue;
}

// The pedlar sells what the store for VIPs does, for the seven tenths that he promises in his battle.
json::array StockOfPedlar(Call& call) {
    // Once he has left, the stock is empty, so nothing can be bought from him even though the
    // store itself can still be asked for.
    if (call.world.Now() >= PedlarLeaves(call)) return {};
    json::array stock = DrawStock(call, Rows<VIPShop>());
    for (json::value& offer : stock) {
        json::value& price = offer.at("price");
        // Multiplying first keeps the rounding small: 25 becomes 175 / 10 = 17, whereas dividing
        // first would give 14.
        price = price.as_int64() * 7 / 10;
    }
    return stock;
}

json::object& Restock(Call& call, ShopMode mode) {
    json::object& list = call.player["_stores"].ChangeOrAdd(static_cast<Key>(ToInt(mode)) + 1);
    // The number goes up with each new stock, because ChangeOrAdd keeps the old record.
    // PurchaseItems relies on it to recognise orders that were made from an earlier list.
    list["list"] = NumberOf(list, "list") + 1;
    const int research = ResearchFor(call, mode);
    // Research widens the trade store: at a combined level of 2, three offers are drawn for each
    // place instead of one.
    list["items"] = mode == ShopMode::MARKET  ? StockOfMarket(call)
                    : mode == ShopMode::TRADE ? DrawStock(call, Rows<TradeShop>(), 1 + research)
                    : mode == ShopMode::VIP   ? DrawStock(call, Rows<VIPShop>())
                    : mode == ShopMode::HONOR ? DrawStock(call, Rows<HonorShop>())
                                              : StockOfPedlar(call);
    // Kept so that StockOf can notice when the research has moved on since this stock was drawn.
    list["techLevel"] = research;
    const DateTime nextDay = call.world.Now() + call.world.Shorten(TimeSpan::FromDays(1));
    const DateTime pedlarLeaves = PedlarLeaves(call);
    const bool isOfPedlar = mode == ShopMode::PACKMAN && call.world.Now() < pedlarLeaves;
    // While the pedlar is there, his stock ends when he leaves and not a day later, so his goods
    // can't outlast his visit.
    list["validDate"] = DateOf(isOfPedlar ? pedlarLeaves : nextDay);
    return list;
}
json::object& StockOf(Call& call, ShopMode mode) {
    const Key key = static_cast<Key>(ToInt(mode)) + 1;
    const json::object* const list = call.player["_stores"].Find(key);
    // A stock is renewed when it is asked for, not by a timer: when its date has passed, or when
    // the research differs from the level stored with it. Finishing research therefore brings new
    // goods at once.
    const bool isGood = list && JsonObject(*list).Get("validDate", DateTime::MinValue) > call.world.Now() &&
                        NumberOf(*list, "techLevel") == ResearchFor(call, mode);
    return isGood ? call.player["_stores"].Change(key) : Restock(call, mode);
}

void TellStock(Call& call, ShopMode mode, const json::object& list) {
    call.packet["shopMode"] = EnumName(mode);
    // The number goes out as text, and PurchaseItems expects it back in the same form.
    call.packet["itemList"] = {{"srl", std::to_string(NumberOf(list, "list"))},
                               {"validDate", list.at("validDate")},
                               {"items", list.at("items")}};
}
void RequestStoreItemList(Call& call) { TellStock(call, ModeOf(call), StockOf(call, ModeOf(call))); }

// Refreshing a store gets dearer each time, until the day is over.
void RefreshStoreItemList(Call& call) {
    const ShopMode mode = ModeOf(call);
    const bool isVip = mode == ShopMode::VIP;
    Require(isVip || mode == ShopMode::TRADE, "can't be refreshed");
    json::object& counts = CountsOfToday(call);
    // The two stores count apart, so refreshing one doesn't make the other dearer.
    const char* const counter = isVip ? "vip_shop_reset" : "general_shop_reset";
    // The number of the refresh about to happen, 1 for the first of the day. It decides both the
    // limit and the price.
    const int count = Number(counts, counter) + 1;
    // Five refreshes are open to everyone and the VIP level adds to them: with a value of 3 the
    // eighth passes and the ninth is refused.
    Require(count <= VipValue(call.player, "상점리셋(한도)") + 5, "no more today");
    const int thrift =
        EffectOfLord(call.player).In({EnumData::LeaderEffectType::CostGoldSub}, RefreshCost::Ranges(mode));
    Pay(call.player, GoodsType::Gold, RefreshCost::Of(mode, count, thrift));
    counts[counter] = count;
    // Calls Restock directly, since StockOf would give back the present stock for as long as it is
    // valid.
    TellStock(call, mode, Restock(call, mode));
}

void PurchaseItems(Call& call) {
    const ShopMode mode = ModeOf(call);
    json::object& list = StockOf(call, mode);
    // If the stock ran out of date in the meantime, StockOf has just drawn a new one with a higher
    // number. The order is then refused here instead of being filled with other goods under the
    // same "srl".
    Require(call.arguments.Get("listSrl", "") == std::to_string(NumberOf(list, "list")), "old list");
    const json::value wanted = call.arguments.Nested("buyItems");
    Require(wanted.is_array(), "nothing to buy");
    for (const JsonObject each : wanted.get_array()) {
        const int amount = each.Get("amount", 0);
        // The lower bound also keeps the sum handed to Pay from becoming negative.
        Require(amount >= 1 && amount <= 999, "invalid amount");
        json::array& items = list["items"].as_array();
        const auto offer = std::ranges::find_if(items, [&](const json::value& entry) {
            // Offers are numbered from 1, so an entry without "srl" finds none.
            return NumberOf(entry.as_object(), "srl") == each.Get("srl", -1);
        });
        Require(offer != items.end(), "no such offer");
        json::object& entry = offer->as_object();
        // In the VIP store the slot is also the VIP value needed to buy from it.
        Require(mode != ShopMode::VIP || VipValue(call.player, "VIP상점") >= Number(entry, "slot"),
                "VIP level too low");
        const auto stock = Number(entry, "amount");
        Require(stock < 0 || stock >= amount, "sold out");
        const auto type = JsonObject(entry).Get("priceType", GoodsType::None);
        Pay(call.player, type, Number(entry, "price") * amount);
        GiveItems(call.player, Number(entry, "id"), amount);
        // What is left is written into the stored stock, so a later entry of the same order sees
        // it: of 5 pieces, a first entry takes 3 and a second one for 3 is refused. Offers with a
        // negative amount stay as they are.
        if (stock >= 0) entry["amount"] = stock - amount;
    }
    TellStock(call, mode, list);
}

void PurchaseMaterialStore(Call& call) {
    const TicketShop* const row = Rows<TicketShop>()[call.arguments.Get("ticketShopId", 0)];
    const int count = call.arguments.Get("buyAmount", 0);
    Require(row && row->cost > 0 && count >= 1 && count <= 99999, "no such offer");
    // Cost and yield both grow with the count. At a cost of 4, three purchases need 12 tickets.
    Require(CountItems(call.player, row->itemtype) >= row->cost * count, "Not enough MaterialTicket");
    PayItems(call.player, row->itemtype, row->cost * count);
    // A row without an amount still gives one piece for each purchase.
    GiveItems(call.player, row->item, std::max(row->amount, 1) * count);
}

void SellItems(Call& call) {
    const json::value wanted = call.arguments.Nested("items");
    for (const JsonObject each : JsonObject(wanted).Array("items")) {
        const Key srl = each.Get("srl", Key{0});
        const json::object& item = call.player["items"][srl];
        const Item* const row = Rows<Item>()[Number(item, "item_id")];
        const int held = Number(item, "amount"), amount = each.Get("amount", 0);
        Require(row && !Util::IsTreasure(EnumData::ItemSlotType{row->slot}), "cannot sell treasuretype");
        Require(amount >= 1 && amount <= held, "invalid amount");
        // The division comes first and drops everything below a hundred: a price of 1,250 gives 12
        // * 10 = 120 silver for each piece, and a price under 100 gives nothing.
        Give(call.player, GoodsType::Silver, row->price / 100 * 10 * amount);
        // A stack sold completely is removed, so no record with an amount of 0 stays behind.
        if (amount == held)
            call.player["items"].Remove(srl);
        else
            call.player["items"].Change(srl)["amount"] = held - amount;
    }
}

// ---- The exchange: how often each of its places was used stands in "_exchanges"

void TellExchanges(Call& call) {
    json::array histories;
    // Sends the history of all shops each time, not just the place that was used last.
    for (const auto& [srl, history] : call.player["_exchanges"]) histories.push_back(history);
    call.packet["exchangeShopHistory"] = {{"upserted", std::move(histories)}};
}

void PurchaseExchangeStore(Call& call) {
    const ExchangeShop* const shop = Rows<ExchangeShop>()[call.arguments.Get("shopId", 0)];
    const int slot = call.arguments.Get("slotIndex", -1), count = call.arguments.Get("buyCount", 0);
    // The slot is the index into the shop's parallel lists of items, costs, amounts and limits.
    Require(shop && slot >= 0 && slot < shop->itemId.size(), "no such offer");
    const auto sale = ReadPeriod(shop->startDate, shop->endDate, Util::GetGMTTime);
    const DateTime now = Util::GetGMTTime(call.world.Now());
    // A shop with an openItemID is open to whoever holds that item, whatever its dates say. The
    // others go by their period, both sides in GMT, and are closed if no period can be read.
    Require(shop->openItemID > 0 ? CountItems(call.player, shop->openItemID) > 0
                                 : sale && sale->start <= now && now < sale->end,
            "closed");
    Require(count >= 1 && count <= shop->maxNum[slot], "invalid amount");
    // Packs shop and slot into one key: shop 12 and slot 3 give 1204. Keys stay distinct as long
    // as a shop has no more than 100 slots.
    const Key key = static_cast<Key>(shop->id) * 100 + static_cast<Key>(slot) + 1;
    json::object& history = call.player["_exchanges"].ChangeOrAdd(key);
    const std::int64_t used = NumberOf(history, "purchase_count") + count;
    // A storage of 0 means no limit. The count has no period, so with a storage of 10 and 8 used,
    // an order for 3 is refused on any later day too.
    Require(shop->storage[slot] == 0 || used <= shop->storage[slot], "sold out");
    history["shop_id"] = shop->id;
    history["shop_slot"] = slot;
    history["purchase_count"] = used;
    PayItems(call.player, shop->tradeItemID, shop->cost[slot] * count);
    // A slot without an item pays out goods of its goodsType instead.
    if (shop->itemId[slot] > 0)
        GiveItems(call.player, shop->itemId[slot], shop->amount[slot] * count);
    else
        Give(call.player, GoodsType{shop->goodsType[slot]}, shop->amount[slot] * count);
    TellExchanges(call);
}

// ---- The guild's shop. What a member has bought this month stands in "_guildStore".

std::string MonthOf(const World& world) { return world.Now().ToString("yyyyMM"); }
void TellGuildStore(Call& call) {
    json::array histories;
    // Records of earlier months stay stored but aren't told; the next purchase of that product
    // overwrites them.
    for (const auto& [shopId, bought] : call.player["_guildStore"])
        if (JsonObject(bought).Get("month", "") == MonthOf(call.world))
            histories.push_back({{"guild_shop_id", shopId}, {"amount", NumberOf(bought, "amount")}});
    call.packet["store_history"] = std::move(histories);
}

void PurchaseFromGuild(Call& call) {
    const std::uint64_t guildId = OwnGuild(call);
    const int shopId = call.arguments.Get("guild_shop_id", 0), amount = call.arguments.Get("amount", 0);
    const GuildShop* const row = Rows<GuildShop>()[shopId];
    Require(row && row->cost > 0 && amount >= 1, "no such offer");
    const int level = LevelUtil::GetGuildLevel(Number(ToldGuild(call.world, guildId), "exp"));
    int grade = 1;
    // The last row within the guild's level decides, so the rows have to be sorted by rising
    // level. With rows for 1, 5 and 10, a guild of level 7 gets the grade of the row for 5.
    for (const Guild& guild : Rows<Guild>())
        if (guild.level <= level) grade = guild.guildShopGrade;
    // The grade is also the place in `num`, counted from 1, so it must not exceed the length of
    // that list.
    Require(row->openGrade <= grade && grade <= row->num.size(), "lack guild level");
    json::object& bought = call.player["_guildStore"].ChangeOrAdd(static_cast<Key>(shopId));
    const bool isThisMonth = JsonObject(bought).Get("month", "") == MonthOf(call.world);
    // An amount from an earlier month counts as 0. With a limit of 5 and 3 bought this month, 2
    // more pass and 3 are refused.
    const std::int64_t sum = (isThisMonth ? NumberOf(bought, "amount") : 0) + amount;
    Require(sum <= row->num[grade - 1], "cannot buy more");
    // Guild points lie in the records common to the realm, under the player's uid, and not with
    // the player.
    json::object& member = call.world.common()["guildMembers"].ChangeOrAdd(call.player.uid);
    // Computed in 64 bits, so that a large cost times amount can't overflow an int.
    const std::int64_t points = NumberOf(member, "guild_point") - std::int64_t{row->cost} * amount;
    Require(points >= 0, "not enough goods");
    member["guild_point"] = points;
    bought["amount"] = sum;
    bought["month"] = MonthOf(call.world);
    GiveItems(call.player, row->item, amount);
    call.packet["new_items"] = json::array(1, {{"itemId", row->item}});
    // The member's points have changed, so the guild is told again together with the purchase
    // history.
    TellOwnGuild(call.world, call.player, call.packet);
    TellGuildStore(call);
}

// Buys the silver and food that the player lacks with gold.
void ExchangeGoods(Call& call) {
    int gold = 0;
    for (const auto& [argument, type] :
         {std::pair("silver", GoodsType::Silver), std::pair("food", GoodsType::Food)}) {
        // The request names the whole amount needed, not the part to buy: 1,000 silver asked for
        // with 400 in hand leaves 600 lacking. An argument left out counts as 0 and so never
        // lacks.
        const int lacking = call.arguments.Get(argument, 0) - GoodsOf(call.player, type);
        if (lacking <= 0) continue;
        // Silver and food are converted at rates of their own and added up, so the player pays a
        // single sum in gold.
        gold += Util::GetExchangeGold(lacking, Util::ExchangeGoldRate(type));
        Give(call.player, type, lacking);
    }
    Require(gold > 0, "nothing lacks");
    Pay(call.player, GoodsType::Gold, gold);
}

// The link between request paths and the handlers above, which can't be named from other files.
// Looking at a list, refreshing it and buying from it are separate requests that share the stock
// in "_stores".
const Serves stores({{"/goods/ExchangeGoods", ExchangeGoods},
                     {"/store/requestStoreItemList", RequestStoreItemList},
                     {"/store/refreshStoreItemList", RefreshStoreItemList},
                     {"/store/purchaseItems", PurchaseItems},
                     {"/store/purchaseMaterialStore", PurchaseMaterialStore},
                     {"/store/requestExchangeStoreHistory", TellExchanges},
                     {"/store/purchaseExchangeStore", PurchaseExchangeStore},
                     {"/item/sellItems", SellItems},
                     {"/guild/store/get_history", TellGuildStore},
                     {"/guild/store/purchase", PurchaseFromGuild}});

}  // namespace
