/*
 * Answers whether an item or treasure can be made from unworn materials, and what making it costs
 * in silver. The static checks look only one recipe deep. The recursive ones walk down the recipe
 * tree and take stock through Reserve, which notes in m_usage what is spoken for, so branches that
 * share a material can't both count the same pieces. Nothing is given back, so asking one object
 * for both the check and the cost of a craft counts its materials twice.
 */
#include "player/goods/crafting.h"

#include "data/tables/items.h"
#include "data/tables/treasures.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"

namespace {

const Mix* RecipeOf(int itemId) { return Rows<Mix>()[itemId]; }
int Owned(int itemId) { return Mine().items->GetItemCountNotEquipped(itemId); }

// Calls take with each material of a recipe and the amount that `count` pieces need, until take refuses one.
template <class Row, class Take>
bool ForEachMaterial(const Row& recipe, int pieces, const Take& take) {
    // mixId and cnt are parallel lists. A recipe without materials passes.
    for (std::size_t i = 0; i < static_cast<std::size_t>(recipe.mixId.size()); ++i)
        if (!take(recipe.mixId[i], pieces * recipe.cnt[i])) return false;
    return true;
}
bool IsOwned(int itemId, int needCount) { return Owned(itemId) >= needCount; }

}  // namespace

bool Crafting::CanCraft(int itemId) {
    const Mix* const recipe = RecipeOf(itemId);
    // Each material is held against the whole stock by itself; nothing is reserved.
    return recipe && ForEachMaterial(*recipe, 1, IsOwned);
}
bool Crafting::CanCraftTreasure(int treasureMixId, int count) {
    const TreasureMix* const recipe = Rows<TreasureMix>()[treasureMixId];
    return recipe && ForEachMaterial(*recipe, count, IsOwned);
}

int Crafting::Reserve(int itemId, int needCount) {
    int& used = m_usage[itemId];
    // With 5 owned, 3 of them reserved and 4 needed, 2 are taken and 2 returned as missing. The
    // max keeps a stock that has shrunk below the reservation from giving a negative amount.
    const int taken = std::min(needCount, std::max(0, Owned(itemId) - used));
    used += taken;
    return needCount - taken;
}

bool Crafting::CanCraftRecursively(int itemId, int amount) {
    const Mix* const recipe = RecipeOf(itemId);
    // isUse is asked only of the item itself, not of the recipes below it.
    return recipe && recipe->isUse != 0 &&
           ForEachMaterial(*recipe, amount, [this](int id, int need) { return HasMaterial(id, need); });
}
bool Crafting::HasMaterial(int itemId, int needCount) {
    const int missing = Reserve(itemId, needCount);
    if (missing == 0) return true;
    const Mix* const recipe = RecipeOf(itemId);
    return recipe &&
           ForEachMaterial(*recipe, missing, [this](int id, int need) { return HasMaterial(id, need); });
}

int Crafting::GetCraftCostRecursively(int itemId, int amount) {
    const Mix* const recipe = RecipeOf(itemId);
    if (!recipe) return 0;
    ++craftCount;
    int cost = recipe->price * amount;
    ForEachMaterial(*recipe, amount, [&](int id, int need) {
        cost += CostOfMaterial(id, need);
        return true;
    });
    return cost;
}
int Crafting::CostOfMaterial(int itemId, int needCount) {
    const int missing = Reserve(itemId, needCount);
    if (missing == 0) return 0;
    craftCount += missing;
    craft[itemId] += missing;
    const Mix* const recipe = RecipeOf(itemId);
    // A missing material without a recipe is still listed in craft but adds no cost, so the cost
    // alone doesn't tell whether the craft is possible.
    if (!recipe) return 0;
    int cost = recipe->price * missing;
    ForEachMaterial(*recipe, missing, [&](int id, int need) {
        cost += CostOfMaterial(id, need);
        return true;
    });
    return cost;
}
