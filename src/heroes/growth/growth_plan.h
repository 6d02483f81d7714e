// The steps to a hero's reinforcement: weapon, armour and kit must first be of the next tier, and missing
// ones are crafted. The plan is made as a whole, so that the player knows the price, and then carried out
// request by request.
//
//     const GrowthPlan plan(*hero, hero->reinforceLevel() + 1, hero->level(), "재료가 부족합니다.");
//     if (!plan.refusal.IsEmpty()) return Toast::Show(plan.refusal, 1.6f);
//     … if (co_await GrowthPlan::CarryOut(hero, plan)) …
#pragma once

#include <vector>

#include "core/dictionary.h"
#include "core/enums/items.h"
#include "core/texts/localized_text.h"
#include "engine/objects/routine.h"

class UserUnit;
struct Item;

class GrowthPlan {
public:
    // `heroLevel` is the level that the hero will have by then. `lackOfMaterials` becomes the refusal when
    // materials are missing.
    GrowthPlan(const UserUnit& hero, int toReinforceLevel, int heroLevel, std::string_view lackOfMaterials);

    LocalizedText refusal;  // why the plan can't be carried out; empty when it can
    int silver = 0;         // the price of the whole plan
    Dictionary<int, int> materials;
    struct Change {
        int reinforceLevel;  // the hero's reinforcement level before this step
        EnumData::ItemSlotType slot;
        const Item* item;
        bool isCrafted = false;
        int silver = 0;  // the price of crafting the item
    };
    std::vector<Change> changes;  // in the order in which they are carried out
    bool HasCrafts() const { return std::ranges::any_of(changes, &Change::isCrafted); }
    // the items to craft, or else those to put on, in the player's language
    std::string NamesOfItems() const;

    // CarryOut and PutOnNextItem return whether the server has done everything. When a later request fails,
    // the earlier steps stay done.
    static engine::RoutineOf<bool> CarryOut(std::shared_ptr<UserUnit> hero, GrowthPlan plan);
    static engine::RoutineOf<bool> PutOnNextItem(std::shared_ptr<UserUnit> hero, EnumData::ItemSlotType slot);

private:
    LocalizedText Prepare(const UserUnit& hero, int heroLevel, class Crafting& stock, int reinforceLevel);
    std::shared_ptr<class UserItem> WornBefore(const UserUnit& hero, EnumData::ItemSlotType slot,
                                               int reinforceLevel) const;
    static engine::RoutineOf<bool> Reinforce(std::shared_ptr<UserUnit> hero);

    int m_toLevel;
    std::string_view m_lackOfMaterials;
};
