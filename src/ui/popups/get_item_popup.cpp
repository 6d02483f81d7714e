#include "ui/popups/get_item_popup.h"

#include "data/tables/items.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"

COMPONENT(GetItemPopup)

void GetItemPopup::Describe(engine::ComponentClass& type) {
    type.Operation("HidePanel", &GetItemPopup::HidePanel);
}

void GetItemPopup::Show(int itemId, bool showBottomDesc) {
    if (auto* const icon = object().GetInChildren<ItemUI>(true)) {
        icon->showDesc = false;
        icon->OnClickHandler = {this, [this](ItemUI&) { HidePanel(); }};
        icon->SetItem(itemId);
        Util::SetUILabel(object().Find("Name"), icon->itemData() ? icon->itemData()->name : Text());
    }
    Util::SetObjectVisible(object().Find("BottomDesc"), showBottomDesc);
    object().SetActive(true);
}
