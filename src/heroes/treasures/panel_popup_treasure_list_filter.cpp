/*
 * Makes the treasure filter popup a component; the class itself is header-only.
 */
#include "heroes/treasures/panel_popup_treasure_list_filter.h"

COMPONENT(PanelPopupTreasureListFilter)
