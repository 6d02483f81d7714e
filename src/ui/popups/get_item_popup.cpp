/*
 * Fills a popup with the icon and name of one item and shows it; hiding destroys the object, so
 * the next item needs a new popup.
 */
#include "ui/popups/get_item_popup.h"

#include "data/tables/items.h"
#include "engine/device/collider.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"

COMPONENT(GetItemPopup)

void GetItemPopup::Describe(engine::ComponentClass& type) {
    type.Operation("HidePanel", &GetItemPopup::HidePanel);
}

void GetItemPopup::Show(int itemId, bool showBottomDesc) {
    if (auto* const icon = object().GetInChildren<ItemUI>(true)) {
        icon->showDesc = false;
        icon->SetItem(itemId);
        // Taps on the icon are for the popup, too.
        if (auto* const area = icon->object().GetInChildren<engine::BoxCollider>()) area->SetEnabled(false);
        // An item without data gets an empty name.
        Util::SetUILabel(object().Find("Name"), icon->itemData() ? icon->itemData()->name : Text());
    }
    Util::SetObjectVisible(object().Find("BottomDesc"), showBottomDesc);
    // Comes last, so that the popup appears already filled.
    object().SetActive(true);
}
