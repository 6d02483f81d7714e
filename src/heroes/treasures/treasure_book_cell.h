// A cell of any list of treasures: one of the player's, or one of the game data.
//
//     m_grid->ChangeItem(std::move(cells));      // a std::vector<TreasureBookCellData::Pointer>
#pragma once

#include "ui/ui_reuse_grid.h"

struct TreasureBookCellData {
    using Pointer = std::shared_ptr<TreasureBookCellData>;

    std::uint64_t itemSrl = 0;  // of the player's inventory …
    int itemID = 0;             // … else of the game data
    bool isFocused = false;
    bool checkIsOwned = false;       // dark unless the player has one
    bool isHasItemCheck = false;     // the player has one already: marked, and dark
    bool showEquippedInfo = false;   // who wears it
    bool showReinforceInfo = false;  // its enhancement, or how many there are
    engine::Callback<void(const Pointer&)> OnClickHandler;
};

class TreasureBookCell : public UIReuseScrollViewCell<TreasureBookCellData::Pointer> {
public:
    void UpdateData(const TreasureBookCellData::Pointer& data) override;
};
