/*
 * The store and management buttons each open the map's menu at their own page, and the base
 * class's hook sets their marks from what waits at the moment.
 */
#include "world/menu/menu_buttons.h"

#include "commerce/events/shop_events.h"
#include "player/land/management_alarm.h"
#include "ui/widget_util.h"
#include "world/menu/navigator.h"

COMPONENT(MenuButtons)

void MenuButtons::Describe(engine::ComponentClass& type) {
    type.Operation("ShowStore", &MenuButtons::ShowStore);
    type.Operation("ShowManagement", &MenuButtons::ShowManagement);
}

// Each mark is set both ways, so it also goes out once nothing waits.
void MenuButtons::ShowAlarms() const {
    Util::SetObjectVisible(object().Find("BtnManagement/newtag"), Util::CheckManagementBtnAlarm());
    Util::SetObjectVisible(object().Find("BtnStore/Limit"), ShopEvents::HasNews());
    Util::SetObjectVisible(object().Find("BtnStore/newtag"), IsMarkedShop());
}

// Battles are left out of the menu, since the player is preparing one already.
void MenuButtons::ShowStore() { WorldMapMenu::Navigator::Show("상점", {"전투"}); }
void MenuButtons::ShowManagement() { WorldMapMenu::Navigator::Show("관리", {"전투"}); }
