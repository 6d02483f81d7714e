// The cell of a treasure, for all lists: one of the player's, or one of the game data.
//
//     m_grid->ChangeItem(std::move(cells));  // a std::vector<TreasureBookCellData::Pointer>
#pragma once

#include "ui/ui_reuse_grid.h"

struct TreasureBookCellData {
    using Pointer = std::shared_ptr<TreasureBookCellData>;

    std::uint64_t itemSrl = 0;  // a treasure of the player's inventory; 0: see itemID
    int itemID = 0;             // an Items id, for treasures of the game data
    bool isFocused = false;
    bool checkIsOwned = false;       // the cell is dark unless the player has the treasure
    bool isHasItemCheck = false;     // the cell is marked and dark when the player has the treasure
    bool showEquippedInfo = false;   // shows the hero who wears the treasure
    bool showReinforceInfo = false;  // shows the enhancement level, or the amount
    engine::Callback<void(const Pointer&)> OnClickHandler;
};

class TreasureBookCell : public UIReuseScrollViewCell<TreasureBookCellData::Pointer> {
public:
    void UpdateData(const TreasureBookCellData::Pointer& data) override;
};

// The row of a recipe, which also tells the name of its book.
class TreasureRecipeListItem : public TreasureBookCell {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const TreasureBookCellData::Pointer& data) override;

private:
    void OnClick() { m_data->OnClickHandler(m_data); }

    TreasureBookCellData::Pointer m_data;
};
