// What items are worth to whoever wears them.
#pragma once

#include "core/enums/items.h"
#include "core/troop_stat.h"

struct Item;

namespace Util {

constexpr bool IsTreasure(EnumData::ItemSlotType slot) {
    using enum EnumData::ItemSlotType;
    return slot == WEAPON_TREASURE || slot == ARMOR_TREASURE || slot == KIT_TREASURE;
}

// At an item level, without what enhancing adds.
TroopStat GetItemBaseStat(const Item& item, int level);
TroopStat GetItemBaseStat(int itemId, int level);

// What a level of enhancement adds to a treasure: stats, and a PassiveLists id. Nothing to other items.
TroopStat GetTreasurerEnhanceStat(int itemId, int level);
int GetTreasureGrowPassiveListId(int itemId, int level);

}  // namespace Util
