// Questions of the treasure workshop to the game data: recipes, chances and prices.
#pragma once

#include "core/date_time.h"
#include "core/enums/items.h"
#include "data/tables/treasures.h"

struct Item;

namespace TreasureWorkshop {

using EnumData::ItemSlotType;

constexpr int tiers = 7, places = 3;  // of ordinary treasures
constexpr int highTier = 6;           // achievements count work on treasures from this tier on
constexpr int stone = 3100269;        // Items id of what heroes' own treasures are polished with
constexpr ItemSlotType slots[places] = {ItemSlotType::WEAPON_TREASURE, ItemSlotType::ARMOR_TREASURE,
                                        ItemSlotType::KIT_TREASURE};

// The recipe by the lowest tier that comes out of it; recipes for pieces are the same every day. An event's
// recipe stands behind the usual one and takes its place.
const TreasureMix* GetRecipe(EnumData::TreasureMixType type, int tierMin, DayOfWeek day);
std::vector<const TreasureMix*> GetPieceRecipes();
const TreasureChange* GetChange(int tier);

// Weights of a recipe's results, by tier from 1 on and by slot.
std::array<int, tiers> TierWeights(const TreasureMix& recipe);
std::array<int, places> SlotWeights(const TreasureMix& recipe, const std::vector<ItemSlotType>& exclude);
int RetryGold(const TreasureMix& recipe, int tier);
int ComposeSilver(const TreasureMix& recipe, int count, int discount);

// The price of enhancing a treasure. Several levels at once never fail, and cost twice as much but for the
// first level.
struct EnhancePrice {
    EnumData::GoodsType goodsType = EnumData::GoodsType::Silver;
    int goods = 0, tickets = 0, freeUses = 0;
};
EnhancePrice GetEnhancePrice(const Item& treasure, int level, int fixedLevels);

}  // namespace TreasureWorkshop
