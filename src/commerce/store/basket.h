// Several things that one request buys, or sells. Each is tied to the icon that shows it, which tells how
// many are in the basket.
#pragma once

#include "core/enums/shops.h"
#include "player/goods/user_item.h"

class ItemUI;
struct Item;

struct BasketItem {
    const Item* item = nullptr;
    std::shared_ptr<UserItem> userItem = nullptr;  // the player's own: to be sold
    engine::Ref<ItemUI> icon = nullptr;
    int count = 0;

    std::uint64_t id() const;  // of the item; the serial of the player's own
    int silver() const;        // for each
    int maxCount() const;
    void SetCount(int newCount);
};

class Basket {
public:
    explicit Basket(EnumData::ShopMode shopMode) : m_shopMode(shopMode) {}  // BUY or SELL

    // What the icon shows: the player's own in a basket to sell, anything in one to buy. None for another
    // icon.
    BasketItem* Add(ItemUI& icon);
    BasketItem* Find(const ItemUI& icon);
    bool Remove(const ItemUI& icon);
    void Clear() { m_items.clear(); }

    const std::vector<BasketItem>& items() const { return m_items; }
    std::int64_t GetTotalPrice() const;  // silver
    std::string ToText() const;          // as a request tells it

private:
    std::optional<std::uint64_t> KeyOf(const ItemUI& icon) const;

    EnumData::ShopMode m_shopMode;
    std::vector<BasketItem> m_items;
};
