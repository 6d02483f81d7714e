// What items are worth to whoever wears them.
#pragma once

#include "core/enums/items.h"
#include "core/troop_stat.h"

class UserUnit;
struct Item;
struct Passive;

namespace Util {

constexpr bool IsTreasure(EnumData::ItemSlotType slot) {
    using enum EnumData::ItemSlotType;
    return slot == WEAPON_TREASURE || slot == ARMOR_TREASURE || slot == KIT_TREASURE;
}

// Whether such items come in piles, so that icons show how many there are.
constexpr bool IsCountable(EnumData::ItemSlotType slot) {
    using enum EnumData::ItemSlotType;
    return slot == CONSUMABLE || slot == FRUIT || slot == CRAFT || slot == TOKEN || slot == PASSIVE_POINT ||
           slot == SUBSCRIPTION || slot == ETC;
}
// The picture, among those of "Item1", of an empty place for such equipment.
std::string_view GetDefaultItemIcon(EnumData::ItemType itemType);

// At an item level, without what enhancing adds.
TroopStat GetItemBaseStat(const Item& item, int level);
TroopStat GetItemBaseStat(int itemId, int level);

// What a level of enhancement adds to a treasure: stats, and a PassiveLists id. Nothing to other items.
TroopStat GetTreasurerEnhanceStat(int itemId, int level);
int GetTreasureGrowPassiveListId(int itemId, int level);

// What to say when an item was put on: the default, unless the battle mode forbids one of its passives.
std::string GetEquipNotice(std::uint64_t itemSrl, const char* defaultNotice);

// What is left of a rune's passive for a hero who isn't strong enough for all of it.
float GetRunePassiveFixValue(const UserUnit& unit, const Passive& passive, int passiveValue);

}  // namespace Util
