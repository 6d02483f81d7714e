/*
 * Fills a tooltip-like card from one row of the item table. SetItemData writes the item's own
 * labels and hands its id to the tooltip rows, which fill themselves; the pointer it keeps is what
 * the button handler reads later to open the list of places.
 */
#include "heroes/items/panel_item_info.h"

#include "data/item_kinds.h"
#include "data/tables/items.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/scroll_view.h"
#include "heroes/items/popup_item_place.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "ui/item_texts.h"
#include "ui/price.h"
#include "ui/tooltips/tooltip_parts.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"

COMPONENT(PanelItemInfo)

void PanelItemInfo::Describe(engine::ComponentClass& type) {
    type.Operation("ShowObtainInfo", &PanelItemInfo::ShowObtainInfo);
}

void PanelItemInfo::SetItemData(const Item* item) {
    m_itemData = item;
    // Null just clears the pointer: the card isn't redrawn, and ShowObtainInfo does nothing from
    // then on.
    if (!item) return;
    if (auto* const icon = object().GetInChildren<ItemUI>(true)) icon->SetItem(item->id);
    Util::SetUILabel(object().Find("Name"), item->name);
    Util::SetUILabel(object().Find("Type"), Util::GetItemTypeDesc(EnumData::ItemType{item->itemType}));
    const int count = Mine().items->GetItemCount(item->id);
    Util::SetAmount(object().Find("Count"), count, count > 0);
    Util::SetUILabel(object().Find("Level"), {"착용 LV.{0}", item->unitLv});
    for (const TooltipComponent* const row : object().GetAllInChildren<TooltipComponent>(true))
        row->UpdateComponent({.id = item->id});
    // Laid out after the rows have their new contents, and scrolled back after that, since both
    // depend on the rows' sizes.
    if (auto* const rows = object().GetInChildren<engine::Table>(true)) rows->Reposition();
    if (auto* const view = object().GetInChildren<engine::ScrollView>(true)) view->ResetPosition();
}

void PanelItemInfo::ShowObtainInfo() {
    if (m_itemData) PopupItemPlace::Show(*m_itemData, 0);
}
