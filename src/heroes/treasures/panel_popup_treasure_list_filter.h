// Where the player chooses which treasures the workshop lists.
#pragma once

#include "heroes/lists/list_filter_popup.h"
#include "heroes/treasures/treasure_list_filter.h"

class PanelPopupTreasureListFilter : public ListFilterPopup<TreasureListFilter> {
public:
    static ListFilterPopup* Create(Mode mode) {
        return ListFilterPopup::Create(PrefabsLib::popupTreasureFilter(), mode);
    }
};
