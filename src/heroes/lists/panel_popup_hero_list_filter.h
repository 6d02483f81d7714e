// The popup with the filter for lists of heroes.
#pragma once

#include "heroes/lists/hero_list_filter.h"
#include "heroes/lists/list_filter_popup.h"

class PanelPopupHeroListFilter : public ListFilterPopup<HeroListFilter> {
public:
    static ListFilterPopup* Create(Mode mode) {
        return ListFilterPopup::Create(PrefabsLib::popupHeroListFilter(), mode);
    }
};
