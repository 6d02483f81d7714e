// The list of sets that runes can complete, by beasts: the effect of each, and which of its runes the hero
// wears. The hero's rune page can be changed above the list.
#pragma once

#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class PanelUnitRune;
class UserUnit;
class ZorvikButton;

class PopupRunePassiveList : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show(std::shared_ptr<UserUnit> unit, int runeSlotIndex);

    const std::shared_ptr<UserUnit>& unit() const { return m_unit; }
    int page() const;

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void ShowPanelImpl() override;
    void OnTabChanged(ZorvikButton& tab);
    void UpdatePassiveListUI();

    std::shared_ptr<UserUnit> m_unit;
    int m_runeSlotIndex = 0;
    int m_beast = -1;  // a RuneType; -1: none yet
};

class RunPassiveListListItem : public UIReuseScrollViewCell<int> {  // shows a RuneSets row
public:
    void UpdateData(const int& runeSetId) override;
};
