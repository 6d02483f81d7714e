// The popup with the filter for the workshop's treasures.
#pragma once

#include "heroes/lists/list_filter_popup.h"
#include "heroes/treasures/treasure_list_filter.h"

class PanelPopupTreasureListFilter : public ListFilterPopup<TreasureListFilter> {
public:
    static ListFilterPopup* Create(Mode mode) {
        return ListFilterPopup::Create(PrefabsLib::popupTreasureFilter(), mode);
    }
};
