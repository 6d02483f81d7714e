// A hero's name in a list, marked when it is selected.
#pragma once

#include <memory>

#include "ui/ui_reuse_grid.h"

class UserUnit;

struct UnitNameCellData {
    std::shared_ptr<UserUnit> unit;
    bool isSelected = false;
    engine::Callback<void(const std::shared_ptr<UserUnit>&)> OnClick;
};

class UnitNameListItem : public UIReuseScrollViewCell<UnitNameCellData> {
public:
    static void Describe(engine::ComponentClass& type);

    void UpdateData(const UnitNameCellData& data) override;

private:
    void OnClick() { m_data.OnClick(m_data.unit); }

    UnitNameCellData m_data;
};
