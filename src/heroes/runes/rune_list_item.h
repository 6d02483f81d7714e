// A rune of a list, with its passive.
//
//     m_grid->ChangeItem(std::move(cells));      // a std::vector<RuneCell::Pointer>
#pragma once

#include "ui/ui_reuse_grid.h"

struct UserRuneItem;

struct RuneCell {
    using Pointer = std::shared_ptr<RuneCell>;

    std::shared_ptr<UserRuneItem> rune;
    bool showsAmount = true;
    bool isSelected = false, isDim = false;
    bool wearing = false;  // the one that the hero has now
    engine::Callback<void(const Pointer&)> OnClickHandler, OnDoubleClickHandler;
};

class RuneListItem : public UIReuseScrollViewCell<RuneCell::Pointer> {
public:
    void UpdateData(const RuneCell::Pointer& cell) override;
};

namespace RuneUtil {

// Those in the inventory, the best last or first; those of one tier by their beasts and stats.
std::vector<std::shared_ptr<UserRuneItem>> GetSortedRunes(bool bestFirst);

}  // namespace RuneUtil
