/*
 * Asking for the shop leads to NOT_BUILT and opens no screen.
 */
#include "commerce/panel_popup_cash_shop.h"

#include "engine/log.h"

void PanelPopupCashShop::Show() { NOT_BUILT("the cash shop"); }
