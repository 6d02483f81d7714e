// A cell for long lists of the player's items.
//
//     m_grid->ChangeItem(std::move(items));      // a std::vector<std::shared_ptr<ItemCellData>>
#pragma once

#include "ui/ui_reuse_grid.h"
#include "ui/widgets/goods/item_ui.h"

struct ItemCellData {
    std::shared_ptr<UserItem> userItem;
    bool dim = false;
    bool isSelected = false;
    bool focus = false;  // selects the item, as a tap does, when it is first seen
    engine::Callback<void(ItemCellData&)> OnItemClicked, OnItemDoubleClicked;
};

class ReuseItemList : public UIReuseScrollViewCell<std::shared_ptr<ItemCellData>> {
public:
    void UpdateData(const std::shared_ptr<ItemCellData>& data) override;
};
