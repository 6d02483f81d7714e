// A hero in lists for picking or choosing: the portrait with its cost, the value by which the list is sorted,
// the place in the deck, and what keeps the hero from being picked.
#pragma once

#include "battle/deck/battle_deck.h"
#include "core/enums/screens.h"
#include "ui/ui_reuse_grid.h"

class UserUnit;

// The settings that all entries of a list share.
struct HeroListSettings {
    BattleDeck::Type deckType = BattleDeck::Type::BattleDeck;
    bool useCost = true;
    EnumData::SortType curSortType = EnumData::SortType::LEV;
    const UserUnit* selected = nullptr;  // the hero whose details are shown
    engine::Callback<void(UserUnit&)> OnSelect;
};
struct UnitCellData {
    std::shared_ptr<const HeroListSettings> list;
    std::shared_ptr<UserUnit> userUnit;
    bool duelUnit = false;  // the hero will fight a duel in the coming battle
    int tileId = 0;         // the ground at the hero's place on a battle field; 0: the whole battle's ground
};

class HeroListItem : public UIReuseScrollViewCell<UnitCellData> {
public:
    static void Describe(engine::ComponentClass& type);

    void UpdateData(const UnitCellData& data) override;
    void UpdateUnitGrid();  // call it after the deck has changed
    const UserUnit* userUnit() const { return m_data.userUnit.get(); }

private:
    void OnClick();
    void ShowHero() const;
    void ShowPlaceInDeck() const;
    void ShowObstacles() const;
    void ShowRole() const;
    void ShowSynergy() const;

    UnitCellData m_data;
};
