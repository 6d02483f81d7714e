// The page where a treasure for one hero is made from an ordinary one, with a secret book.
#pragma once

#include "heroes/treasures/treasure_book_cell.h"
#include "heroes/treasures/workshop_page.h"

struct CraftTreasure;

class TreasureCreatePage : public WorkshopPage {
public:
    void OnCreated() override;
    void UpdateUI() override;
    void Clear() override;
    LocalizedText GetDescription() const override;
    LocalizedText GetListTitle() const override;
    UserItems::List GetItems() const override;
    bool IsChosen(std::uint64_t itemSrl) const override;
    engine::Routine Choose(Treasure treasure) override;
    Offer GetOffer() const override;
    engine::Routine Run(bool withTickets) override;

private:
    void ShowRecipes();
    void ShowRecipe(const CraftTreasure& recipe);
    engine::Routine SelectRecipe(const CraftTreasure& recipe);

    const CraftTreasure* m_recipe = nullptr;
    Treasure m_base, m_stuff;
};
