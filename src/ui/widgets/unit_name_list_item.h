// A hero's name in a list, marked when it is selected.
#pragma once

#include "engine/callback.h"
#include "engine/object.h"

class UserUnit;

class UnitNameListItem : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void SetUserUnit(std::shared_ptr<UserUnit> unit);  // none empties the row
    const std::shared_ptr<UserUnit>& unit() const { return m_unit; }
    void SetIsSelected(bool isSelected) const;
    engine::Callback<void(UnitNameListItem&)> OnClickHandler, OnDoubleClickHandler;

private:
    void OnClick() { OnClickHandler(*this); }
    void OnDoubleClick() { OnDoubleClickHandler(*this); }

    std::shared_ptr<UserUnit> m_unit;
};
