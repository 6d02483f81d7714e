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
    const Item* item = nullptr;  // never none in a list; stands for goods when these are sold
    EnumData::GoodsType goods = EnumData::GoodsType::None;
    std::shared_ptr<UserItem> userItem = nullptr;  // the player's own: to be sold
    std::string listSrl = {};                      // of the server's list from which it comes …
    int srl = 0;                                   // … and its own there
    int pDataId = 0;                               // the row of what the client lists by itself
    int slot = 0;                                  // its place; VIP ranks open some
    int pieces = 1;                                // that one purchase gives
    int amount = -1;                               // how many can be had; -1: any number
    int price = 0;                                 // of one: in these goods …
    EnumData::GoodsType costType = EnumData::GoodsType::None;
    int costItemId = 0;  // … or items
    int requiredGuildLevel = 0;

    static StoreItem FromServer(ShopMode mode, const std::string& listSrl, const JsonObject& json);
    static StoreItem ToSell(std::shared_ptr<UserItem> userItem);
    static StoreItem OfTickets(const TicketShop& row);
    // `grade` is that of the guild's shop; `bought` by this player this month.
    static StoreItem OfGuild(const GuildShop& row, int grade, int requiredLevel, int bought);
    static StoreItem OfExchange(const ExchangeShop& row, int slot, int bought);

    bool IsSameAs(const StoreItem& other) const;  // also when the list was made anew
    Price GetPrice(int count) const;
    // How many can be chosen at once; 0 for what is sold out.
    int GetMaxCount() const;
    int GetOwned() const;  // of what is sold
    std::string_view GetSoldOutText() const;
    // The rank from which the player may have it; 0 when that is reached.
    int GetVipLock() const;
    int GetGuildLock() const;
};
