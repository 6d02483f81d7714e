// The book of all bonds between heroes, with the conditions, the player's progress and the benefits of each.
#pragma once

#include "heroes/lists/list_sort_popups.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

struct RelationList;

class RelationBookListItem : public UIReuseScrollViewCell<const RelationList*> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const RelationList* const& relation) override;

private:
    void OnPurchaseButton();
    void OnDetailButton();

    const RelationList* m_relation = nullptr;
};

class PopupRelationBook : public ZorvikUIModalPopup {
public:
    // The filters after All stand in the order of RelationView::Progress.
    CLASS_ENUM(FilterType, All, DontHave, Doing, CompleteAble, Complete)

    static void Describe(engine::ComponentClass& type);
    static void Show(int relationId = 0);  // scrolls to this bond

private:
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;

    void UpdateUI();
    std::vector<const RelationList*> FindRelations() const;
    void RefreshRows();
    void OnOpenFilterButton();
    void SetFilter(FilterType filter);
    void OnSearchUnitButton();
    void OnCancelSearchUnitButton();
    engine::Routine SearchUnit();

    FilterType m_filter = FilterType::All, m_prevFilter = FilterType::All;
    std::string m_searchUnitName;  // the name of a member; empty without a search
    int m_startId = 0;
};

class PanelRelationListSort : public ListSortPopup {
public:
    using FilterType = PopupRelationBook::FilterType;
    static std::string_view GetFilterString(FilterType filter);
    void Show(FilterType current, engine::Callback<void(FilterType)> choose);
};
