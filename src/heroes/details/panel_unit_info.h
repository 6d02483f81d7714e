// The hero's equipment, above those pages of the hero popup that leave room for it.
#pragma once

#include "heroes/details/hero_view.h"

class ItemUI;

class PanelUnitInfo : public HeroView {
    void UpdateUI() override;
    void OnItemClick(ItemUI& icon);
    void OnTreasureItemClick(ItemUI& icon);
    void OnUpdatedItem();
};
