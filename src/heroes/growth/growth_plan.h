// How a hero comes to be reinforced: its weapon, armour and kit have to be of the next tier before, and what
// the player lacks of them is crafted. It is planned as a whole, so that the player knows what it takes, and
// then done request by request.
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
    // Up to that reinforcement level, by a hero who has reached that level then. What to say when materials
    // are missing is the caller's.
    GrowthPlan(const UserUnit& hero, int toReinforceLevel, int heroLevel, std::string_view lackOfMaterials);

    LocalizedText refusal;  // why it can't be done; empty when it can
    int silver = 0;         // for all of it
    Dictionary<int, int> materials;
    struct Change {
        int reinforceLevel;  // for the step from there to the next
        EnumData::ItemSlotType slot;
        const Item* item;
        bool isCrafted = false;
        int silver = 0;  // for crafting it
    };
    std::vector<Change> changes;  // in their order
    bool HasCrafts() const { return std::ranges::any_of(changes, &Change::isCrafted); }
    std::string NamesOfItems() const;  // those to craft, or else those to put on, as the player reads them

    // Each answers whether the server has done it. What has been done stays.
    static engine::RoutineOf<bool> CarryOut(std::shared_ptr<UserUnit> hero, GrowthPlan plan);
    static engine::RoutineOf<bool> PutOnNextItem(std::shared_ptr<UserUnit> hero, EnumData::ItemSlotType slot);

private:
    LocalizedText Prepare(const UserUnit& hero, int heroLevel, class Crafting& stock, int reinforceLevel);
    static engine::RoutineOf<bool> Reinforce(std::shared_ptr<UserUnit> hero);

    int m_toLevel;
    std::string_view m_lackOfMaterials;
};
