// Finds heroes by their names in all lineages.
//
//     const int nodeId = co_await UnitTreeHeroSearchPopup::Search();      // 0: nobody was chosen
#pragma once

#include "engine/objects/routine.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class UnitTreeHeroSearchPopup : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);

    static engine::RoutineOf<int> Search();
    // The player picks one of these UnitTreeNodes; the first is marked.
    static engine::RoutineOf<int> Choose(std::vector<int> nodeIds);

    int selected() const { return m_selected; }
    void Select(int nodeId);  // or nobody, when that one is marked

private:
    void OnYes();

    int m_selected = 0;
    std::shared_ptr<int> m_answer = std::make_shared<int>(0);  // outlives the popup
};

class UnitTreeHeroSearchItem : public UIReuseScrollViewCell<int> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const int& nodeId) override;

private:
    void OnClick();

    int m_nodeId = 0;
};
