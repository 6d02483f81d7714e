// What can be crafted out of the materials that the player here has and no hero wears. What is missing of
// them is crafted too. A material that one recipe has taken isn't there for the next: ask one object about
// several crafts together.
#pragma once

#include "core/dictionary.h"

class Crafting {
public:
    // Without crafting what is missing.
    static bool CanCraft(int itemId);
    static bool CanCraftTreasure(int treasureMixId, int count);

    bool CanCraftRecursively(int itemId, int amount);
    int GetCraftCostRecursively(int itemId, int amount);  // in silver
    Dictionary<int, int> craft;                           // what has to be crafted besides, by Items id
    int craftCount = 0;  // pieces of that, and one for each craft that was asked for

    int Reserve(int itemId, int needCount);  // takes what there is; how many are missing
    const Dictionary<int, int>& reserved() const { return m_usage; }

private:
    bool HasMaterial(int itemId, int needCount);
    int CostOfMaterial(int itemId, int needCount);

    Dictionary<int, int> m_usage;
};
