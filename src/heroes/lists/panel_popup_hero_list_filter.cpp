/*
 * Registers the popup's component; its behaviour comes from ListFilterPopup.
 */
#include "heroes/lists/panel_popup_hero_list_filter.h"

COMPONENT(PanelPopupHeroListFilter)
