// The cell of a treasure that a hero could wear.
//
//     m_grid->ChangeItem(std::move(cells));  // std::shared_ptr<TreasureListItem::CellData> each
#pragma once

#include "ui/ui_reuse_grid.h"

class UserData;
class UserItem;
class UserUnit;

struct TreasureListItemCellData {
    std::shared_ptr<UserUnit> userUnit;  // the hero who could wear the treasure; may be null
    std::uint64_t itemSrl = 0;
    const UserData* userData = nullptr;  // the treasure's owner: the player, or the player's run in the arena
    bool quickSlotMode = false;          // the list is for one of the player's treasure sets
    bool isSelected = false;
    bool isEquipped = false;  // a hero wears the treasure
    bool isOwned = false;     // the arena has bound the treasure to a hero
    bool isUseless = false;   // the hero can't wear the treasure
    engine::Callback<void(const std::shared_ptr<TreasureListItemCellData>&)> OnClickHandler,
        OnDoubleClickHandler;

    const std::shared_ptr<UserItem>& item() const;
    int tier() const;  // 0 when the treasure is gone
    void UpdateEquipInfo();
    void UpdateOwnedInfo();
};

class TreasureListItem : public UIReuseScrollViewCell<std::shared_ptr<TreasureListItemCellData>> {
public:
    using CellData = TreasureListItemCellData;
    void UpdateData(const std::shared_ptr<CellData>& data) override;
};
