// Treasures of the game data in a list, with all that there is to know of the selected one beside it. Popups
// have it by "Prefabs/Heroes/Treasures/Catalogue".
#pragma once

#include "heroes/treasures/treasure_book_cell.h"

class TreasureCatalogue : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    // The list begins at its first, which is selected.
    void Show(const std::vector<int>& itemIds);
    int selectedItemId() const { return m_selected ? m_selected->itemID : 0; }

    bool checkIsOwned = false, isHasItemCheck = false;  // as its cells show it

private:
    void Select(const TreasureBookCellData::Pointer& cell);

    TreasureBookCellData::Pointer m_selected;
};
