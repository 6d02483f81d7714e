/*
 * Makes store entries from a server reply, the player's own items, or rows of the ticket, guild
 * and exchange tables, and answers what a screen asks about them. The makers bring each source's
 * idea of stock into one field, amount, where -1 means unlimited and 0 means sold out. Price,
 * largest count and locks then branch on shopMode. An entry is a snapshot, but owned counts, VIP
 * level and guild level are read afresh at each call.
 */
#include "commerce/store/store_item.h"

#include "core/build.h"
#include "core/features.h"
#include "data/item_kinds.h"
#include "data/tables/guilds.h"
#include "data/tables/items.h"
#include "data/tables/shops.h"
#include "guild/guild_manager.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"

using EnumData::GoodsType;

static const Item* FindItem(int id) { return Rows<Item>()[id]; }

// A reply without an amount gives -1, so the entry is unlimited rather than sold out. The item is
// none for an unknown id; StoreLists::Take drops such entries.
StoreItem StoreItem::FromServer(ShopMode mode, const std::string& listSrl, const JsonObject& json) {
    return {.shopMode = mode,
            .item = FindItem(json.Get("id", 0)),
            .listSrl = listSrl,
            .srl = json.Get("srl", 0),
            .slot = json.Get("slot", 0),
            .amount = json.Get("amount", -1),
            .price = json.Get("price", 0),
            .costType = json.Get("priceType", GoodsType::None)};
}
StoreItem StoreItem::ToSell(std::shared_ptr<UserItem> userItem) {
    return {.shopMode = ShopMode::SELL,
            .item = userItem->itemInfo,
            .userItem = userItem,
            .amount = userItem->count,
            .price = userItem->sellPrice(),
            .costType = GoodsType::Silver};
}
// At least one piece, because GetMaxCount divides by pieces.
StoreItem StoreItem::OfTickets(const TicketShop& row) {
    return {.shopMode = ShopMode::MATERIAL,
            .item = FindItem(row.item),
            .pDataId = row.id,
            .pieces = std::max(row.amount, 1),
            .price = row.cost,
            .costItemId = row.itemtype};
}
StoreItem StoreItem::OfGuild(const GuildShop& row, int grade, int requiredLevel, int bought) {
    // A grade outside the row's columns gives no stock. The clamp below keeps amount from falling
    // to -1, which would read as unlimited: stock 5 with 7 bought gives 0.
    const int stock = grade >= 1 && grade <= row.num.size() ? row.num[grade - 1] : 0;
    return {.shopMode = ShopMode::GUILD,
            .item = FindItem(row.item),
            .pDataId = row.id,
            .amount = std::max(0, stock - bought),
            .price = row.cost,
            .costType = GoodsType::GuildPoint,
            .requiredGuildLevel = requiredLevel};
}
StoreItem StoreItem::OfExchange(const ExchangeShop& row, int slot, int bought) {
    // An item id in the slot wins over its goods type. Goods still get an item to be shown by, so
    // that item can be used for the icon either way.
    const GoodsType goods = row.itemId[slot] > 0 ? GoodsType::None : GoodsType{row.goodsType[slot]};
    const int itemId = goods == GoodsType::None ? row.itemId[slot] : Util::GoodTypeToItemID(goods);
    const Item* const item = FindItem(itemId);
    const bool isUnique = item && Util::IsUnique(*item);
    // For a unique item already owned, stock and bought are made equal and at least 1, so amount
    // becomes 0. Without the 1, a storage of 0 would end as -1, unlimited. Otherwise storage 3
    // with 1 bought leaves 2.
    const int stock = isUnique && Util::GetItemCount(itemId) > 0 ? std::max(bought, 1) : row.storage[slot];
    if (isUnique && Util::GetItemCount(itemId) > 0) bought = stock;  // the player has the unique item already
    return {.shopMode = ShopMode::EXCHANGE,
            .item = item,
            .goods = goods,
            .pDataId = row.id,
            .slot = slot,
            .pieces = row.amount[slot],
            .amount = stock > 0 ? std::max(0, stock - bought) : -1,
            .price = row.cost[slot],
            .costItemId = row.tradeItemID};
}

// Price and amount are left out of the key on purpose: they may change between two lists while the
// offer stays the same. Fields that a kind of entry doesn't use keep their defaults and compare
// equal.
bool StoreItem::IsSameAs(const StoreItem& other) const {
    const auto key = [](const StoreItem& entry) {
        return std::tuple(entry.shopMode, entry.userItem ? entry.userItem->srl : 0, entry.listSrl, entry.srl,
                          entry.pDataId, entry.slot);
    };
    return key(*this) == key(other);
}

Price StoreItem::GetPrice(int count) const {
    if (shopMode == ShopMode::SELL) return Price::Earned(costType, count * price);
    // A cost item takes precedence over costType, which OfTickets and OfExchange leave at None.
    return costItemId > 0 ? Price::OfItem(costItemId, count * price) : Price(costType, count * price);
}

int StoreItem::GetMaxCount() const {
    const auto& items = *Mine().items;
    if (shopMode == ShopMode::SELL) return amount;
    if (shopMode == ShopMode::EXCHANGE) {
        const ExchangeShop* const shop = Rows<ExchangeShop>()[pDataId];
        // A row that is gone allows nothing. Otherwise the row's limit per trade and the remaining
        // stock both apply: a limit of 10 with 3 left gives 3.
        const int most = !shop ? 0 : Util::IsUnique(*item) ? 1 : shop->maxNum[slot];
        return amount < 0 ? most : std::min(most, amount);
    }
    if (shopMode == ShopMode::MATERIAL) {
        const int mostOwned = Util::IsValidCountryCode(EnumData::CountryCode::KOR) ? 99999 : 999;
        // Room is counted in pieces, then rounded down to whole purchases: with 990 owned of 999
        // and 5 pieces each, 9 / 5 allows 1.
        return std::max(0, mostOwned - items.GetItemCount(item->id)) / pieces;
    }
    if (amount >= 0) return amount;
    // Only unlimited entries get here, so the room left in the player's bag decides. Equipment
    // being worn doesn't count: 95 unworn pieces leave room for 4.
    return std::max(0, Util::IsEquip(item) ? 99 - items.GetItemCountNotEquipped(item->id)
                                           : 999 - items.GetItemCount(item->id));
}

int StoreItem::GetOwned() const {
    const auto& items = *Mine().items;
    return goods != GoodsType::None ? Util::GetOwnedGoods(goods)
           : Util::IsEquip(item)    ? items.GetItemCountNotEquipped(item->id)
                                    : items.GetItemCount(item->id);
}
std::string_view StoreItem::GetSoldOutText() const {
    return shopMode == ShopMode::EXCHANGE && Util::IsUnique(*item) ? "보유 상품" : "품절";
}

int StoreItem::GetVipLock() const {
    if (shopMode != ShopMode::VIP) return 0;
    // The entry's slot is looked up as the value of the feature, which gives the level that opens
    // this place. If that is 5, a player at 3 gets 5 and a player at 5 gets 0.
    const int level = Features::Manager::GetLevelWithValue("VIP상점", slot);
    return Mine().info->vipLevel() < level ? level : 0;
}
int StoreItem::GetGuildLock() const {
    return shopMode == ShopMode::GUILD && GuildManager::myGuild().level < requiredGuildLevel
               ? requiredGuildLevel
               : 0;
}
