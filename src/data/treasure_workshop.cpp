/*
 * Reads the workshop's recipes, weights and prices out of the treasure tables. A recipe found by
 * GetRecipe or GetPieceRecipes is handed back to TierWeights, SlotWeights, RetryGold and
 * ComposeSilver, which turn its numbered columns into arrays and sums. Nothing is kept between
 * calls.
 */
#include "data/treasure_workshop.h"

#include "data/tables/items.h"

using EnumData::TreasureMixType;

const TreasureMix* TreasureWorkshop::GetRecipe(TreasureMixType type, int tierMin, DayOfWeek day) {
    const TreasureMix* recipe = nullptr;
    // The search runs on to the last row, because a later match has to replace an earlier one.
    for (const TreasureMix& row : Rows<TreasureMix>())
        if (row.mixType == ToInt(type) && row.tierMin == tierMin &&
            (type == TreasureMixType::Piece || row.day == static_cast<int>(day)))
            recipe = &row;
    return recipe;
}
std::vector<const TreasureMix*> TreasureWorkshop::GetPieceRecipes() {
    std::vector<const TreasureMix*> recipes;
    for (const TreasureMix& row : Rows<TreasureMix>()) {
        if (row.mixType != ToInt(TreasureMixType::Piece)) continue;
        const auto known = std::ranges::find_if(recipes, [&](const TreasureMix* each) {
            return each->tierMin == row.tierMin && each->tierMax == row.tierMax;
        });
        // A later row with the same range of tiers takes the place of the earlier one, so the list
        // keeps its order and holds each range once.
        known == recipes.end() ? recipes.push_back(&row) : void(*known = &row);
    }
    return recipes;
}
const TreasureChange* TreasureWorkshop::GetChange(int tier) {
    return Rows<TreasureChange>().First([=](const TreasureChange& row) { return row.tier == tier; });
}

std::array<int, TreasureWorkshop::tiers> TreasureWorkshop::TierWeights(const TreasureMix& row) {
    return {row.tierPer1, row.tierPer2, row.tierPer3, row.tierPer4, row.tierPer5, row.tierPer6, row.tierPer7};
}
std::array<int, TreasureWorkshop::places> TreasureWorkshop::SlotWeights(
    const TreasureMix& row, const std::vector<ItemSlotType>& exclude) {
    std::array<int, places> weights{row.weaponPer, row.armorPer, row.accPer};
    for (std::size_t i = 0; i < places; ++i)
        if (std::ranges::count(exclude, slots[i]) > 0) weights[i] = 0;
    return weights;
}
int TreasureWorkshop::RetryGold(const TreasureMix& row, int tier) {
    const int gold[] = {row.retryGoldTier1, row.retryGoldTier2, row.retryGoldTier3, row.retryGoldTier4,
                        row.retryGoldTier5, row.retryGoldTier6, row.retryGoldTier7};
    return tier >= 1 && tier <= tiers ? gold[tier - 1] : 0;
}
int TreasureWorkshop::ComposeSilver(const TreasureMix& recipe, int count, int discount) {
    // Each piece is rounded up before it is multiplied: 105 silver at a discount of 10 is 94.5, so
    // 95, and three cost 285 rather than 284.
    return count * ((recipe.mixSilver * (100 - discount) + 99) / 100);
}

TreasureWorkshop::EnhancePrice TreasureWorkshop::GetEnhancePrice(const Item& treasure, int level,
                                                                 int fixedLevels) {
    EnhancePrice price;
    for (int i = 0; i < std::max(fixedLevels, 1); ++i) {
        // Without fixed levels there is one step at the single price. Three fixed levels from
        // level 0 count 1 + 2 + 2 = 5 times; two from level 2 count 2 + 2 = 4.
        const int times = fixedLevels > 0 && level + i > 0 ? 2 : 1;
        price.freeUses += times;
        // The price stands in the row of the level that is reached, hence the + 1. A missing row
        // adds no goods or tickets, but its free uses are already counted.
        const TreasureEnhance* const step =
            PermanentDataUtil::GetTreasureEnhanceData(treasure.tier, treasure.enhanceType, level + i + 1);
        if (!step) continue;
        price.goodsType = EnumData::GoodsType{step->goodsType};
        price.goods += step->goodsValue * times;
        price.tickets += step->enhanceTicket * times;
    }
    return price;
}
