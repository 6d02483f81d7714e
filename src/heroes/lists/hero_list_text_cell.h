// A hero as a line of text: eight columns of the category that the player reads, with numbers or with what
// the hero wears.
#pragma once

#include "core/enums/screens.h"
#include "ui/ui_reuse_grid.h"

class ItemUI;
class UserUnit;

struct HeroListTextCellData {
    std::shared_ptr<UserUnit> userUnit;
    std::array<EnumData::SortType, 8> sortTypes{};  // of the columns
    bool isFocused = false;
    engine::Callback<void(UserUnit&)> OnSelectUnit;
};

class HeroListTextCell : public UIReuseScrollViewCell<HeroListTextCellData> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const HeroListTextCellData& data) override;

private:
    void OnClick();
    void ShowItem(ItemUI& icon, EnumData::SortType type) const;

    HeroListTextCellData m_data;
};
