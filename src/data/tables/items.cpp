/*
 * Answers which items a set of boxes can yield and which item stands for a tier and type. Both
 * return pointers to table rows, not copies.
 */
#include "data/tables/items.h"

#include "core/build.h"
#include "data/derived.h"

std::vector<const Item*> PermanentDataUtil::GetBoxItems(std::span<const int> boxTypes, BoxClassZero zero) {
    std::vector<const Item*> result;
    const auto add = [&](const Item& item) {
        // Comparing addresses keeps an item once, at its first place, when several rows yield it.
        if (Util::OpenedContentByCountryCode(item.country) && std::ranges::count(result, &item) == 0)
            result.push_back(&item);
    };
    // For a row with tier 0, any accepts items of every tier, while none accepts just those whose
    // own tier is 0.
    const auto matches = [zero](int wanted, int value) {
        return wanted == value || (wanted <= 0 && zero == BoxClassZero::any);
    };
    for (const ItemRatio& row : Rows<ItemRatio>()) {
        if (std::ranges::count(boxTypes, row.boxType) == 0 || row.itemCount <= 0 || row.itemRatio <= 0 ||
            !Util::OpenedContentByCountryCode(row.country))
            continue;
        // A named item takes precedence: the row's class columns are then ignored, even if the id
        // has no row.
        if (row.itemId > 0) {
            if (const Item* item = Rows<Item>()[row.itemId]) add(*item);
            continue;
        }
        for (const Item& item : Rows<Item>())
            if (matches(row.treasureType, item.tresureType) && matches(row.tier, item.tier) &&
                matches(row.slot, item.slot))
                add(item);
    }
    return result;
}

const Item* PermanentDataUtil::GetItemWithTier(int tier, int itemType) {
    static Derived items([] {
        std::map<std::pair<int, int>, const Item*> result;
        // try_emplace leaves an existing key alone, so the earliest row wins.
        for (const Item& item : Rows<Item>()) result.try_emplace({item.tier, item.itemType}, &item);
        return result;
    });
    const auto item = items->find({tier, itemType});
    return item == items->end() ? nullptr : item->second;
}
