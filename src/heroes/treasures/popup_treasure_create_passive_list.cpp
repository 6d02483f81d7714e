/*
 * Lists the effects that crafted treasures can get, in tabs by kind of weapon. TabOf links both
 * ends: it picks the opening tab from the given treasure, and it decides which table rows belong
 * to the tab that was pressed. The cells receive pointers to the table's rows and turn them into
 * an icon, a name and a description.
 */
#include "heroes/treasures/popup_treasure_create_passive_list.h"

#include "core/enums/items.h"
#include "core/looks/prefabs_lib.h"
#include "data/passive_util.h"
#include "data/tables/items.h"
#include "data/tables/treasures.h"
#include "player/goods/user_item.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/heroes/special_state_ui.h"

COMPONENT(TreasureCreatePassiveListItem)
COMPONENT(PopupTreasureCreatePassiveList)

void TreasureCreatePassiveListItem::UpdateData(const CraftTreasurePassive* const& effect) {
    if (auto* const icon = object().GetInChildren<EnhancePassiveUI>(true)) {
        icon->UpdateWithPassiveListId(effect->passiveListId);
        icon->SetClickHandler({});
    }
    Util::SetUILabel(object().Find("Name"), Util::GetPassiveNameByList(effect->passiveListId));
    Util::SetUILabel(object().Find("Value"), Util::GetPassiveDescByList(effect->passiveListId));
}

// The tab for weapons of this kind; -1 for armour and kits.
static int TabOf(int enhanceType) {
    using EnumData::EnhanceType;
    // These numbers are compared with the positions of the tab buttons, so they must follow the
    // buttons' order in the template.
    switch (EnhanceType{enhanceType}) {
        case EnhanceType::Melee:
        case EnhanceType::Indirect:
            return 0;
        case EnhanceType::Art:
            return 1;
        case EnhanceType::Hybrid:
            return 2;
        default:
            return -1;
    }
}

void PopupTreasureCreatePassiveList::Show(const UserItem* treasure) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupTreasureCreatePassiveList>(
        PrefabsLib::popupTreasureCreatePassiveList());
    if (!popup) return;
    popup->ShowPanel();
    auto* const tabs = popup->object().GetInChildren<ZorvikTabButtons>(true);
    if (!tabs) return;
    tabs->OnTabChanged.Add({popup, &PopupTreasureCreatePassiveList::OnTabChanged});
    // Armour and kits give -1, which is raised to 0, so they open the first tab, as does a call
    // without a treasure.
    tabs->SelectTab(treasure ? std::max(0, TabOf(treasure->itemInfo->enhanceType)) : 0);
}

void PopupTreasureCreatePassiveList::OnTabChanged(ZorvikButton& button) {
    std::vector<const CraftTreasurePassive*> effects;
    // Rows that TabOf puts at -1 match no button, as positions start at 0. Several rows can lead
    // to the same effect, of which the first is kept: lists 7, 7 and 9 show two entries.
    for (const CraftTreasurePassive& row : Rows<CraftTreasurePassive>())
        if (TabOf(row.enhanceType) == button.object().siblingIndex() &&
            std::ranges::count(effects, row.passiveListId, &CraftTreasurePassive::passiveListId) == 0)
            effects.push_back(&row);
    auto* const grid = object().GetInChildren<UIReuseGrid>(true);
    if (!grid) return;
    grid->ChangeItem(std::move(effects));
    // The grid is reused between tabs, so without this a new list would open at the old scroll
    // position.
    grid->SetPostion(0);
}
