// A treasure in the list of those that a hero could wear.
//
//     m_grid->ChangeItem(std::move(cells));      // a
//     std::vector<std::shared_ptr<TreasureListItem::CellData>>
#pragma once

#include "ui/ui_reuse_grid.h"

class UserData;
class UserItem;
class UserUnit;

struct TreasureListItemCellData {
    std::shared_ptr<UserUnit> userUnit;  // for whom it is listed; may be none
    std::uint64_t itemSrl = 0;
    const UserData* userData = nullptr;  // whose it is: the player's, or the player's side in the arena
    bool quickSlotMode = false;          // the list is for one of the player's treasure sets
    bool isSelected = false;
    bool isEquipped = false;  // somebody wears it
    bool isOwned = false;     // the arena has bound it to a hero
    bool isUseless = false;   // the hero can't wear it
    engine::Callback<void(const std::shared_ptr<TreasureListItemCellData>&)> OnClickHandler,
        OnDoubleClickHandler;

    const std::shared_ptr<UserItem>& item() const;
    int tier() const;  // 0 for one that is gone
    void UpdateEquipInfo();
    void UpdateOwnedInfo();
};

class TreasureListItem : public UIReuseScrollViewCell<std::shared_ptr<TreasureListItemCellData>> {
public:
    using CellData = TreasureListItemCellData;
    void UpdateData(const std::shared_ptr<CellData>& data) override;
};
