// The kinds of items: their names, the look of their empty places, and their uses. Texts are keys.
#pragma once

#include <string_view>

#include "core/enums/battle.h"
#include "core/enums/items.h"
#include "core/enums/units.h"

struct Item;
struct JobType;
struct Mix;

namespace Util {

using EnumData::ItemSlotType;
using EnumData::ItemType;

// The descriptions are empty for kinds without a name.
std::string_view GetItemTypeDesc(ItemType itemType);
std::string_view GetItemFilterTypeDesc(EnumData::ItemFilterType filterType);
std::string_view GetItemSlotTypeDesc(ItemSlotType slotType);
std::string_view GetItemStatLabel(EnumData::StatType type);  // throws for a type that is no stat
// The picture, among those of "Item1", of an empty place for such an item.
std::string_view GetDefaultItemIcon(ItemType itemType);

constexpr bool IsTreasure(ItemSlotType slot) {
    return slot >= ItemSlotType::WEAPON_TREASURE && slot <= ItemSlotType::KIT_TREASURE;
}
constexpr bool isUniqueTreasure(ItemSlotType slot, EnumData::TreasureType treasureType) {
    return treasureType == EnumData::TreasureType::SCENARIO ||
           (IsTreasure(slot) && treasureType == EnumData::TreasureType::MULTIPLAY2);
}
bool IsEquip(const Item* item);       // whether heroes can wear the item
bool IsBattleItem(const Item* item);  // equipment other than kits
constexpr bool IsHealHPConsumeItemType(ItemType itemType) {
    return itemType == ItemType::CONSUME_HPMP_HEAL || itemType == ItemType::CONSUME_HP_HEAL;
}
constexpr bool IsHealMPConsumeItemType(ItemType itemType) {
    return itemType == ItemType::CONSUME_HPMP_HEAL || itemType == ItemType::CONSUME_MP_HEAL;
}
// Kinds of items that players have once, or not at all.
constexpr bool isUniqueItem(ItemType itemType) {
    return itemType == ItemType::UNIT_SKIN || itemType == ItemType::EMOTICON ||
           itemType == ItemType::EXCLUSIVE_TREASURE_TICKET;
}
bool IsUnique(const Item& item);          // items of a unique kind, and unique treasures
bool IsCountable(ItemSlotType slotType);  // whether icons tell how many there are
bool CanUseItemInBattleMode(EnumData::BattleMode battleMode, const Item* item);

// Whether any class of a line can wear a kind of item; and the names of all lines that can wear an item, in
// the player's language, where the current line stands out.
bool IsAvailableItemWithItemType(const JobType& jobType, ItemType itemType);
std::string GetItemJobTypes(int itemId, int currJobType);

// How many pieces of a material a recipe takes; 1 without a recipe.
int GetMaterialCount(const Mix* recipe, int itemId);

}  // namespace Util
