// Finds heroes by name in all lineages.
//
//     const int nodeId = co_await UnitTreeHeroSearchPopup::Search();      // 0: the player has chosen none
#pragma once

#include "engine/objects/routine.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class UnitTreeHeroSearchPopup : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);

    static engine::RoutineOf<int> Search();
    // Lets the player choose one of these UnitTreeNodes; the first is selected already.
    static engine::RoutineOf<int> Choose(std::vector<int> nodeIds);

    int selected() const { return m_selected; }
    void Select(int nodeId);  // selecting the selected hero again selects none

private:
    void OnYes();

    int m_selected = 0;
    // shared with Choose, as it must outlive the popup
    std::shared_ptr<int> m_answer = std::make_shared<int>(0);
};

class UnitTreeHeroSearchItem : public UIReuseScrollViewCell<int> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const int& nodeId) override;

private:
    void OnClick();

    int m_nodeId = 0;
};
