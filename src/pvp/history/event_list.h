// The instances that have opened on the world map, as a list: narrowed by the level of the enemies and by
// what they pay, and sorted. A tap leads to the place.
#pragma once

#include <variant>

#include "core/enums/shops.h"
#include "heroes/lists/list_filter_popup.h"
#include "heroes/lists/list_sort_popups.h"
#include "ui/ui_reuse_grid.h"

struct Instance;

// Levels go by bands, whose bounds are ClientConst::EventListFilterRange; rewards by materials (Items ids).
class EventListFilter : public ListFilter<EventListFilter, EnumData::EventFilterType, std::monostate, 0> {
public:
    bool IsPassedBy(const Instance& instance) const;

    static const char* GetKey(Category category);
    static const char* GetTitle(Category category);
    static std::vector<Option> GetOptions(Category category);
    static std::vector<Category> GetCategories(Mode) { return {Category::EnemyLevel, Category::Reward}; }
    static std::string GetFilterKey(Mode);
};
class PanelPopupEventListFilter : public ListFilterPopup<EventListFilter> {};

class PanelHistoryEventListSort : public ListSortPopup {
public:
    using SortType = EnumData::SortType;
    void Show(SortType current, engine::Callback<void(SortType)> choose);
};

class EventListItem : public UIReuseScrollViewCell<int> {  // Instances id
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const int& instanceId) override;

private:
    void OnClick();
    int m_instanceId = 0;
};

class HistoryEventList : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnEnabled() override;

private:
    void UpdateUI();
    void OnFilterPress();
    void OpenSorting();
    void ShowMissions();

    EventListFilter m_filter;
    EnumData::SortType m_sortType = EnumData::SortType::ENEMY_LEV;
};
