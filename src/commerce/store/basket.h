// Several things that one request buys, or sells. Each is tied to the icon that shows it, which tells how
// many are in the basket.
#pragma once

#include "core/enums/shops.h"
#include "player/goods/user_item.h"

class ItemUI;
struct Item;

struct BasketItem {
    const Item* item = nullptr;
    std::shared_ptr<UserItem> userItem = nullptr;  // set in a basket to sell: the player's own item
    engine::Ref<ItemUI> icon = nullptr;
    int count = 0;

    std::uint64_t id() const;  // the item's id, or the serial of the player's own item
    int silver() const;        // the price of one
    int maxCount() const;
    void SetCount(int newCount);
};

class Basket {
public:
    explicit Basket(EnumData::ShopMode shopMode) : m_shopMode(shopMode) {}  // the mode is BUY or SELL

    // Adds what the icon shows: the player's own item to a basket to sell, any item to one to buy. None for
    // an icon that shows something else.
    BasketItem* Add(ItemUI& icon);
    BasketItem* Find(const ItemUI& icon);
    bool Remove(const ItemUI& icon);
    void Clear() { m_items.clear(); }

    const std::vector<BasketItem>& items() const { return m_items; }
    std::int64_t GetTotalPrice() const;  // in silver
    std::string ToText() const;          // the basket as a request tells it

private:
    std::optional<std::uint64_t> KeyOf(const ItemUI& icon) const;

    EnumData::ShopMode m_shopMode;
    std::vector<BasketItem> m_items;
};
