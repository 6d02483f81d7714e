// An entry of a store: what is sold, or what the player can sell, and for how much.
#pragma once

#include <memory>

#include "core/date_time.h"
#include "core/enums/items.h"
#include "core/enums/shops.h"
#include "core/json.h"
#include "ui/price.h"

class UserItem;
struct ExchangeShop;
struct GuildShop;
struct Item;
struct TicketShop;

struct StoreItem {
    using ShopMode = EnumData::ShopMode;

    ShopMode shopMode = ShopMode::MARKET;
    const Item* item = nullptr;  // never none in a list; goods are shown by the item that stands for them
    EnumData::GoodsType goods = EnumData::GoodsType::None;
    std::shared_ptr<UserItem> userItem = nullptr;  // set where the player sells: the own item
    std::string listSrl = {};                      // the serial of the server's list that holds the entry
    int srl = 0;                                   // the entry's serial in the list of the server
    int pDataId = 0;  // the id of the row, for lists that the client makes by itself
    int slot = 0;     // the entry's place in the store; VIP levels open some places
    int pieces = 1;   // how many pieces one purchase gives
    int amount = -1;  // how many times the entry can be bought; -1: any number of times
    int price = 0;    // the price of one, in goods of the type costType
    EnumData::GoodsType costType = EnumData::GoodsType::None;
    int costItemId = 0;  // the item that is paid with in place of goods
    int requiredGuildLevel = 0;

    static StoreItem FromServer(ShopMode mode, const std::string& listSrl, const JsonObject& json);
    static StoreItem ToSell(std::shared_ptr<UserItem> userItem);
    static StoreItem OfTickets(const TicketShop& row);
    // `grade` is that of the guild's shop; `bought` by this player this month.
    static StoreItem OfGuild(const GuildShop& row, int grade, int requiredLevel, int bought);
    static StoreItem OfExchange(const ExchangeShop& row, int slot, int bought);

    // whether it is the same offer, also in a list that was made anew
    bool IsSameAs(const StoreItem& other) const;
    Price GetPrice(int count) const;
    // How many can be chosen at once; 0 for what is sold out.
    int GetMaxCount() const;
    int GetOwned() const;  // how many the player has of what is sold
    std::string_view GetSoldOutText() const;
    // The VIP level from which the player may buy the entry, 0 when that is reached.
    int GetVipLock() const;
    int GetGuildLock() const;
};
