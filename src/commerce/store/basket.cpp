/*
 * Keeps the goods of one purchase or sale, one entry for each key. KeyOf turns an icon into the
 * key that suits the shop mode, and Find, Add and Remove compare it with the ids of the entries.
 * The counts set on the entries go into the total and the request text.
 */
#include "commerce/store/basket.h"

#include "data/tables/items.h"
#include "ui/widgets/goods/item_ui.h"

using EnumData::ShopMode;

std::uint64_t BasketItem::id() const {
    return userItem ? userItem->srl : static_cast<std::uint64_t>(item->id);
}
int BasketItem::silver() const { return userItem ? userItem->sellPrice() : item->price; }
int BasketItem::maxCount() const {
    constexpr int mostBought = 99;
    // An own item can go up to its whole pile, a shop item up to its maxValue, or 99 where that is
    // below 1.
    return userItem ? userItem->count : item->maxValue >= 1 ? item->maxValue : mostBought;
}

void BasketItem::SetCount(int newCount) {
    count = newCount;
    if (!icon) return;
    constexpr engine::Color cyan{0, 1, 1};
    icon->SetSelectedCount(count);
    if (count > 0 && !icon->isSelected()) icon->SetSelectedColor(cyan);
}

std::optional<std::uint64_t> Basket::KeyOf(const ItemUI& icon) const {
    if (m_shopMode == ShopMode::SELL && icon.userItem()) return icon.userItem()->srl;
    if (m_shopMode == ShopMode::BUY && icon.itemData())
        return static_cast<std::uint64_t>(icon.itemData()->id);
    return std::nullopt;
}

BasketItem* Basket::Find(const ItemUI& icon) {
    // An icon without a key matches no entry, since an empty optional equals no id.
    const auto key = KeyOf(icon);
    const auto found =
        std::ranges::find_if(m_items, [&](const BasketItem& each) { return each.id() == key; });
    return found == m_items.end() ? nullptr : &*found;
}
BasketItem* Basket::Add(ItemUI& icon) {
    if (BasketItem* const held = Find(icon)) return held;
    if (!KeyOf(icon)) return nullptr;
    // The entry starts with a count of 0. Growth of the vector can move the entries, so a pointer
    // from here or from Find holds until the entries next change.
    return &m_items.emplace_back(BasketItem{
        .item = icon.itemData(),
        .userItem = m_shopMode == ShopMode::SELL ? icon.userItem() : nullptr,
        .icon = &icon,
    });
}
bool Basket::Remove(const ItemUI& icon) {
    const auto key = KeyOf(icon);
    return std::erase_if(m_items, [&](const BasketItem& each) { return each.id() == key; }) > 0;
}

std::int64_t Basket::GetTotalPrice() const {
    std::int64_t total = 0;
    // Widened before multiplying: 3 pieces at 1,000,000,000 make 3,000,000,000, more than a 32-bit
    // int holds.
    for (const BasketItem& each : m_items) total += std::int64_t{each.silver()} * each.count;
    return total;
}

std::string Basket::ToText() const {
    json::array items;
    for (const BasketItem& each : m_items) {
        if (each.userItem)
            items.push_back({{"srl", each.id()}, {"item_id", each.item->id}, {"amount", each.count}});
        else if (each.item->slot == ToInt(EnumData::ItemSlotType::CONSUMABLE))
            items.push_back({{"item_id", each.item->id}, {"amount", each.count}});
        else  // things that don't come in piles have an entry each
            for (int i = 0; i < each.count; ++i) items.push_back({{"item_id", each.item->id}, {"amount", 1}});
    }
    return ToJson(json::object{{"items", std::move(items)}});
}
