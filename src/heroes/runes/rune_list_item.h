// The cell of a rune with its passive, for lists.
//
//     m_grid->ChangeItem(std::move(cells));  // a std::vector<RuneCell::Pointer>
#pragma once

#include "ui/ui_reuse_grid.h"

struct UserRuneItem;

struct RuneCell {
    using Pointer = std::shared_ptr<RuneCell>;

    std::shared_ptr<UserRuneItem> rune;
    bool showsAmount = true;
    bool isSelected = false, isDim = false;
    bool wearing = false;  // the hero wears this rune now
    engine::Callback<void(const Pointer&)> OnClickHandler, OnDoubleClickHandler;
};

class RuneListItem : public UIReuseScrollViewCell<RuneCell::Pointer> {
public:
    void UpdateData(const RuneCell::Pointer& cell) override;
};

namespace RuneUtil {

// The runes in the inventory, ordered by tier; equal tiers are ordered by beast and stat.
std::vector<std::shared_ptr<UserRuneItem>> GetSortedRunes(bool bestFirst);

}  // namespace RuneUtil
