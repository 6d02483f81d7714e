// Where the player chooses what to see of a list of heroes.
#pragma once

#include "heroes/lists/hero_list_filter.h"
#include "heroes/lists/list_filter_popup.h"

class PanelPopupHeroListFilter : public ListFilterPopup<HeroListFilter> {
public:
    static ListFilterPopup* Create(Mode mode) {
        return ListFilterPopup::Create(PrefabsLib::popupHeroListFilter(), mode);
    }
};
