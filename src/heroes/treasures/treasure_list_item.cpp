/*
 * Presents treasures that a hero could wear, taken from the player's normal inventory or from the
 * arena run. The cell data looks its treasure up by id on each call instead of holding it, and its
 * two update methods refresh flags that UpdateData merely reads; they must run before the cell is
 * drawn.
 */
#include "heroes/treasures/treasure_list_item.h"

#include "core/battle/scene_data_pipe.h"
#include "data/tables/items.h"
#include "player/contests/arena_own_data.h"
#include "player/contests/user_arena_units.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "ui/widgets/goods/item_ui.h"

COMPONENT(TreasureListItem)

const std::shared_ptr<UserItem>& TreasureListItemCellData::item() const {
    return (*userData->items)[itemSrl];
}
int TreasureListItemCellData::tier() const { return item() ? item()->itemInfo->tier : 0; }

void TreasureListItemCellData::UpdateEquipInfo() {
    // Id 0 stands for no treasure and is never looked up among the units.
    isEquipped = itemSrl != 0 && userData->units->IsEquippedItem(itemSrl);
}
void TreasureListItemCellData::UpdateOwnedInfo() {
    using EnumData::ArenaLockState;
    // Reset first, so the flag can't stay set outside the arena.
    isOwned = false;
    if (!TheBattle().isArenaMode()) return;
    const auto& treasures = *Mine().userArenaTreasures;
    // The arena keeps its own ids, so the inventory id is translated before the lookup.
    const auto& bound = treasures[treasures.ItemSrl2Srl(itemSrl)];
    // A complete lock is enough by itself; a plain lock counts only with an owner.
    isOwned = bound && (bound->lockState == ArenaLockState::CompleteLock ||
                        (bound->lockState == ArenaLockState::Lock && bound->ownerUnit != 0));
}

void TreasureListItem::UpdateData(const std::shared_ptr<CellData>& data) {
    auto* const icon = object().GetInChildren<ItemUI>(true);
    if (!icon) return;
    icon->isOwned = data->isOwned;
    icon->showAvailable = !data->isUseless;  // a dark icon says it without a word over the picture
    // Compares addresses: only the arena's single instance marks the icon as an arena item.
    icon->arenaItem = data->userData == &ArenaOwnData::instance();
    icon->SetUserItem(data->item());
    if (data->quickSlotMode) {
        // Cells are reused, so equipment info from an earlier treasure has to be hidden here.
        icon->HideEquippedInfo();
        icon->ShowQuickSlotInfo(data->userUnit);
        icon->ShowEquippedDeckNumber();
    } else {
        icon->SetShowEquippedInfo(data->userUnit, true, true);
    }
    constexpr engine::Color white, dark{0.33f, 0.33f, 0.33f};
    icon->SetColor(data->isUseless ? dark : white);
    icon->SetIsSelected(data->isSelected);
    icon->SetIsScrollable(true);
    icon->OnClickHandler = [data](ItemUI&) { data->OnClickHandler(data); };
    icon->OnDoubleClickHandler = [data](ItemUI&) { data->OnDoubleClickHandler(data); };
}
