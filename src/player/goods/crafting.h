// Crafting finds out what can be crafted from the player's materials that no hero wears; missing materials
// are crafted too. One object reserves what each recipe takes, so ask the same object about crafts that are
// done together.
#pragma once

#include "core/dictionary.h"

class Crafting {
public:
    // CanCraft and CanCraftTreasure don't craft missing materials.
    static bool CanCraft(int itemId);
    static bool CanCraftTreasure(int treasureMixId, int count);

    bool CanCraftRecursively(int itemId, int amount);
    int GetCraftCostRecursively(int itemId, int amount);  // in silver
    Dictionary<int, int> craft;  // the materials to be crafted as well: Items id to amount
    int craftCount = 0;          // the pieces in `craft`, and one for each craft that was asked for

    int Reserve(int itemId, int needCount);  // reserves what the player has; returns how many are missing
    const Dictionary<int, int>& reserved() const { return m_usage; }

private:
    bool HasMaterial(int itemId, int needCount);
    int CostOfMaterial(int itemId, int needCount);

    Dictionary<int, int> m_usage;
};
