/*
 * Keeps one list of goods for each store and decides when it can still be used. Find makes the
 * lists for selling, materials and the guild anew at each call, and returns the kept one for the
 * other stores. When it returns none, Ask has to fetch from the server; a successful reply goes
 * through Take, which stores the list for the next Find. The guild's list also needs the purchase
 * history that Ask loads.
 */
#include "commerce/store/store_lists.h"

#include "commerce/store/refresh_cost.h"
#include "core/build.h"
#include "core/features.h"
#include "core/game_time.h"
#include "core/of_player.h"
#include "data/kinds.h"
#include "data/period.h"
#include "data/tables/guilds.h"
#include "data/tables/items.h"
#include "data/tables/shops.h"
#include "guild/guild_manager.h"
#include "modes/pedlar_state_manager.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"

using EnumData::ShopMode;

namespace {

// Find hands out pointers into this map. The next Find or Take for the same store overwrites the
// list behind such a pointer, so don't hold one across a wait.
OfPlayer<std::map<ShopMode, StoreLists::List>> fetched;
int marketLevel = 0;  // the level of the market's technology when the market's list came

int MarketLevel() { return Features::Manager::GetTechLevel(Ids::market, 0); }

std::vector<StoreItem> GetStoreSellItemList() {
    std::vector<StoreItem> list;
    for (const auto& item : *Mine().items)
        if (item->isSellable() && !item->IsEquipped() && item->count > 0 && item->sellPrice() > 0)
            list.push_back(StoreItem::ToSell(item));
    return list;
}

std::vector<StoreItem> GetMaterialList() {
    std::vector<StoreItem> list;
    for (const TicketShop& row : Rows<TicketShop>())
        if (row.cost > 0 && Rows<Item>()[row.item]) list.push_back(StoreItem::OfTickets(row));
    return list;
}

// The guild shop's goods depend on its grade, which rises with the guild's level.
std::vector<StoreItem> GetGuildList() {
    // Index 0 is grade 1. Growing the vector fills each new place with this row's level, so a
    // skipped grade opens together with the next one: level 1 with grade 1, then level 5 with
    // grade 3, gives 1, 5, 5. The rows must come in rising order of level.
    std::vector<int> openLevels;  // the guild's level that opens each grade
    int highest = 0;
    for (const Guild& row : Rows<Guild>())
        if (row.guildShopGrade > highest) {
            openLevels.resize(static_cast<std::size_t>(row.guildShopGrade), row.level);
            highest = row.guildShopGrade;
        }
    const auto& bought = MyGuildData::instance().storeHistories;
    std::vector<std::pair<int, StoreItem>> list;
    const DateTime now = ServerTime::Now();
    for (const GuildShop& row : Rows<GuildShop>()) {
        const auto sale = ReadPeriod(row.startDate, row.endDate);
        if (!sale || now < sale->start || now > sale->end || row.cost < 1 || !Rows<Item>()[row.item])
            continue;
        // An openGrade below 1 counts as 1, which also keeps the index from wrapping below 0.
        // Goods of a grade that no guild level opens are left out.
        const auto grade = static_cast<std::size_t>(std::max(row.openGrade, 1)) - 1;
        if (grade >= openLevels.size()) continue;
        const auto history = bought.find(row.id);
        // Goods above the guild's present grade stay in the list and carry the level they need, so
        // that they can be shown as locked.
        list.emplace_back(row.order,
                          StoreItem::OfGuild(row, StoreLists::GetGuildShopGrade(), openLevels[grade],
                                             history == bought.end() ? 0 : history->second));
    }
    // Stable, so rows with the same order keep their order in the table.
    std::ranges::stable_sort(list, {}, &std::pair<int, StoreItem>::first);
    std::vector<StoreItem> items;
    for (auto& [order, item] : list) items.push_back(std::move(item));
    return items;
}

DateTime EndOfMonth() {
    // The fixed 01 in the format turns any day of next month into its first: a day in March gives
    // 1 April.
    const DateTime nextMonth = Util::GetGMTTime(ServerTime::Now()).AddMonths(1);
    return Util::GetDateTime(nextMonth.ToString("yyyyMM01"));
}

}  // namespace

namespace StoreLists {

bool List::IsOver() const { return validDate < ServerTime::Now(); }

// Apart from the pedlar's, a kept list is returned even after its validDate, so the caller has to
// check IsOver itself.
const List* Find(ShopMode mode) {
    if (mode == ShopMode::SELL) return &((*fetched)[mode] = {GetStoreSellItemList()});
    if (mode == ShopMode::MATERIAL) return &((*fetched)[mode] = {GetMaterialList()});
    if (mode == ShopMode::GUILD) return &((*fetched)[mode] = {GetGuildList(), EndOfMonth()});
    // A market list taken at another technology level counts as missing. Take notes the new level,
    // which ends this state.
    if (mode == ShopMode::MARKET && MarketLevel() != marketLevel) return nullptr;
    const auto found = fetched->find(mode);
    if (found == fetched->end()) return nullptr;
    // The pedlar who comes next has other goods.
    const bool isAway = !PedlarStateManager::IsShopOpen() || found->second.IsOver();
    return mode == ShopMode::PACKMAN && isAway ? nullptr : &found->second;
}

engine::Routine Ask(ShopMode mode) {
    // The guild's goods come from the client's tables; only the counts already bought have to be
    // asked for.
    if (mode == ShopMode::GUILD) {
        co_await GuildManager::GetShopHistory();
        co_return;
    }
    const Reply reply =
        co_await HttpRequest::SendAndWait("/store/requestStoreItemList", {{"shopMode", EnumName(mode)}});
    // After a failed request the earlier list, if there is one, stays in place.
    if (reply.success()) Take(reply.packet());
}

void Take(const JsonObject& packet) {
    const auto mode = packet.Get("shopMode", ShopMode::SELL);
    const JsonObject told = packet.Object("itemList");
    // A reply without a date gives a list that is over at once, unlike the default of the struct,
    // which never ends.
    List list{.validDate = told.Get("validDate", DateTime::MinValue)};
    const std::string srl = told.Get("srl", "");
    for (const JsonObject entry : told.Array("items")) {
        StoreItem item = StoreItem::FromServer(mode, srl, entry);
        // Screens use the item without checking it, so entries without a known item must not get
        // past here. The sort below relies on this too.
        if (item.item && item.price > 0) list.items.push_back(std::move(item));
    }
    if (mode == ShopMode::MARKET) {
        marketLevel = MarketLevel();
        std::ranges::stable_sort(list.items, {}, [](const StoreItem& entry) { return entry.item->id; });
    }
    (*fetched)[mode] = std::move(list);
}

bool IsActivatedShopMode(ShopMode mode) {
    constexpr int first = 5080001;
    constexpr std::pair<ShopMode, int> orders[] = {
        {ShopMode::MARKET, 0},   {ShopMode::TRADE, 1}, {ShopMode::VIP, 2},    {ShopMode::HONOR, 3},
        {ShopMode::MATERIAL, 4}, {ShopMode::SELL, 5},  {ShopMode::PACKMAN, 6}};
    const auto order = std::ranges::find(orders, mode, &std::pair<ShopMode, int>::first);
    // Stores without an entry in the table above, such as the guild's, count as open.
    if (order == std::end(orders)) return true;
    constexpr int materialTicket = 3100037;
    if (mode == ShopMode::MATERIAL && Mine().items->GetItemCount(materialTicket) < 1) return false;
    // The number in the pair is added to the first row's id: VIP with 2 reads row 5080003. A store
    // whose row is missing is closed.
    const ShopOrder* const row = Rows<ShopOrder>()[first + order->second];
    return row && Util::OpenedContentByCountryCode(row->country);
}

int GetGuildShopGrade() {
    const auto& guilds = Rows<Guild>();
    const int level = GuildManager::isGuildMember() ? GuildManager::myGuild().level : 1;
    int grade = 1;
    for (const Guild& row : guilds)
        if (row.level <= std::max(level, 1)) grade = row.guildShopGrade;
    return grade;
}

int GetRefreshCost(ShopMode mode, int refreshCount) {
    // For refresh 1 without a bonus, the step is 20 / 10 = 2, so the price is 2 * 10 + 50 = 70, or
    // 2 * 30 + 150 = 210 in the VIP store. From refresh 10 on the step stays at 39, which gives
    // 440 and 1320.
    return RefreshCost::Of(mode, refreshCount, Mine().GetGoldCostBonus(RefreshCost::Ranges(mode)));
}

}  // namespace StoreLists
