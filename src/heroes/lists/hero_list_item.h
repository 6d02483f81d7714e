// A hero in the lists from which heroes are picked or chosen: the portrait with its cost, the number by which
// the list is sorted, its place in the deck, and what keeps it from going.
#pragma once

#include "battle/deck/battle_deck.h"
#include "core/enums/screens.h"
#include "ui/ui_reuse_grid.h"

class UserUnit;

// What the entries of a list have in common.
struct HeroListSettings {
    BattleDeck::Type deckType = BattleDeck::Type::BattleDeck;
    bool useCost = true;
    EnumData::SortType curSortType = EnumData::SortType::LEV;
    const UserUnit* selected = nullptr;  // whose details are shown
    engine::Callback<void(UserUnit&)> OnSelect;
};
struct UnitCellData {
    std::shared_ptr<const HeroListSettings> list;
    std::shared_ptr<UserUnit> userUnit;
    bool duelUnit = false;  // a duel awaits the hero in the coming battle
    int tileId = 0;         // the ground of its place on a battle field; 0: that of the whole battle
};

class HeroListItem : public UIReuseScrollViewCell<UnitCellData> {
public:
    static void Describe(engine::ComponentClass& type);

    void UpdateData(const UnitCellData& data) override;
    void UpdateUnitGrid();  // after the deck has changed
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
