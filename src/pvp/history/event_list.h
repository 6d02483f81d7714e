// The list of instances that are open on the world map, with a filter for the enemies' level and the rewards.
// A tap leads to the instance's place.
#pragma once

#include <variant>

#include "core/enums/shops.h"
#include "heroes/lists/list_filter_popup.h"
#include "heroes/lists/list_sort_popups.h"
#include "ui/ui_reuse_grid.h"

struct Instance;

// Filters instances by the enemies' level, in bands with the bounds ClientConst::EventListFilterRange, and by
// the materials (Items ids) that they reward.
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
