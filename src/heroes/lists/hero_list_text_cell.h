// A hero as a line of text in eight columns. The list's category decides whether they show values or
// equipment.
#pragma once

#include "core/enums/screens.h"
#include "ui/ui_reuse_grid.h"

class ItemUI;
class UserUnit;

struct HeroListTextCellData {
    std::shared_ptr<UserUnit> userUnit;
    std::array<EnumData::SortType, 8> sortTypes{};  // the value that each column shows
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
