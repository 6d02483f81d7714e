/*
 * Fills the two groups of equipment slots with the shown hero and answers taps on them. UpdateUI
 * hands the hero and the handlers to each EquipUI. A tap then opens a tooltip or the window for
 * choosing an item, and a changed item refreshes the hero's stats.
 */
#include "heroes/details/panel_unit_info.h"

#include "core/battle/scene_data_pipe.h"
#include "core/scene_util.h"
#include "heroes/items/popup_item_equip.h"
#include "player/contests/arena_own_data.h"
#include "ui/tooltips/icon_tooltips.h"
#include "ui/widgets/heroes/equip_ui.h"

COMPONENT(PanelUnitInfo)

void PanelUnitInfo::UpdateUI() {
    if (auto* const items = Util::GetSpecificComponent<EquipUI>(&object(), "Items")) {
        items->SetUserUnit(userUnit());
        items->SetOnClickHandler({this, &PanelUnitInfo::OnItemClick});
        items->SetOnUpdatedItemHandler({this, &PanelUnitInfo::OnUpdatedItem});
    }
    if (auto* const treasures = Util::GetSpecificComponent<EquipUI>(&object(), "Treasures")) {
        treasures->SetUserUnitForTresureEquip(userUnit());
        treasures->SetOnClickNoCheckValidHandler({this, &PanelUnitInfo::OnTreasureItemClick});
    }
}

void PanelUnitInfo::OnItemClick(ItemUI& icon) { IconTooltip::Show(icon, userUnit()); }
void PanelUnitInfo::OnTreasureItemClick(ItemUI& icon) {
    // An empty slot offers a choice of items only for the player's own hero or, in arena mode, for
    // one whose uid is ARENA_UID.
    if (icon.userItem()) return OnItemClick(icon);
    const bool isOfArena = TheBattle().isArenaMode() && userUnit()->uid == ArenaOwnData::ARENA_UID;
    if (userUnit()->isMyUnit() || isOfArena) PopupItemEquip::ShowPopup(userUnit(), icon.slotType());
}

void PanelUnitInfo::OnUpdatedItem() {
    // Stats are invalidated before the listeners hear of the change.
    userUnit()->InvalidateStat();
    userUnit()->deserializeCallback.Raise();
}
