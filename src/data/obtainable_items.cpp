/*
 * Gathers the item ids behind the tabs of a box popup. Both classes ask
 * PermanentDataUtil::GetBoxItems for the rows of their boxes, erase what the chosen tab doesn't
 * show and pass the rest through IdsOf. Tab 0 sets no kind apart.
 */
#include "data/obtainable_items.h"

#include "data/tables/items.h"
#include "data/tables/shops.h"

using EnumData::ItemSlotType;

static std::vector<int> IdsOf(const std::vector<const Item*>& items) {
    std::vector<int> ids;
    for (const Item* const item : items) ids.push_back(item->id);
    return ids;
}

std::vector<int> TreasureBook::ObtainableTreasure::GetObtainableItems(int tabIndex) const {
    using enum ItemSlotType;
    // The order is that of the tabs after the first: tab 1 filters by boxes[0], tab 3 by boxes[2].
    constexpr std::pair<ItemSlotType, EnumData::BoxType> boxes[] = {
        {WEAPON_TREASURE, EnumData::BoxType::WeaponTier1Box},
        {ARMOR_TREASURE, EnumData::BoxType::ArmorTier1Box},
        {KIT_TREASURE, EnumData::BoxType::KitTier1Box}};
    std::vector<int> boxTypes;
    // The box types of a kind follow each other by tier, so tier 3 of weapons is WeaponTier1Box +
    // 3 - 1, two after the first.
    for (const int tier : m_tiers)
        for (const auto& [slot, ofFirstTier] : boxes)
            if (std::ranges::count(m_exclude, slot) == 0) boxTypes.push_back(ToInt(ofFirstTier) + tier - 1);
    auto items = PermanentDataUtil::GetBoxItems(boxTypes);
    if (tabIndex >= 1 && tabIndex <= 3)
        std::erase_if(items, [slot = boxes[tabIndex - 1].first](const Item* item) {
            return item->slot != ToInt(slot);
        });
    return IdsOf(items);
}

std::vector<int> TreasureBook::ObtainableUniqueInBoxShop::GetObtainableItems(int tabIndex) const {
    const BoxShop* const shop = Rows<BoxShop>()[m_boxShopId];
    if (!shop) return {};
    auto items = PermanentDataUtil::GetBoxItems({&shop->boxType, 1}, BoxClassZero::none);
    // Tab 1 keeps looks, tab 2 heroes' treasures, any other tab both; the rest of the box goes.
    std::erase_if(items, [tabIndex](const Item* item) {
        const bool isLook = item->itemType == ToInt(EnumData::ItemType::UNIT_SKIN);
        const bool isOfHero = item->tresureType == ToInt(EnumData::TreasureType::MULTIPLAY2);
        return !(isLook && tabIndex != 2) && !(isOfHero && tabIndex != 1);
    });
    // Stable, so items of one type stay in the order that GetBoxItems gave them.
    std::ranges::stable_sort(items, {}, &Item::itemType);
    return IdsOf(items);
}
