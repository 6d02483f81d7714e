// The list of lineages: the heroes of each, the conditions for opening it, and the way to its board.
#pragma once

#include "ui/ui_reuse_grid.h"

class UnitTreeUI;
struct UnitTree;

class PopupUnitTreeSelect : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void ShowPanel(int unitTreeId);  // 0: selects the lineage that was opened last
    void ClosePanel() { object().SetActive(false); }
    void UpdateUI();

    int selected() const { return m_selected; }
    void OnSelectUnitTree(int unitTreeId);
    void SelectUnitTree();  // opens the board of the selected lineage

private:
    void ShowCondition(const UnitTree& tree) const;
    void ShowHeroes() const;
    void UpdateBtn(const UnitTree& tree) const;

    void Unlock() { StartRoutine(Open(false)); }
    void Bypass() { StartRoutine(Open(true)); }
    engine::Routine Open(bool withGold);
    void OnBtnSearch() { StartRoutine(Search()); }
    engine::Routine Search();

    engine::Ref<UIReuseGrid> m_trees;
    int m_selected = 0;
};

class UnitTreeListItem : public UIReuseScrollViewCell<int> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const int& unitTreeId) override;

private:
    void OnClick();

    int m_unitTreeId = 0;
};
