// A list of treasures of the game data, with the details of the selected one. Popups include it by the
// template "Prefabs/Heroes/Treasures/Catalogue".
#pragma once

#include "heroes/treasures/treasure_book_cell.h"

class TreasureCatalogue : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    // Scrolls to the first treasure and selects it.
    void Show(const std::vector<int>& itemIds);
    int selectedItemId() const { return m_selected ? m_selected->itemID : 0; }

    bool checkIsOwned = false, isHasItemCheck = false;  // passed on to the cells

private:
    void Select(const TreasureBookCellData::Pointer& cell);

    TreasureBookCellData::Pointer m_selected;
};
