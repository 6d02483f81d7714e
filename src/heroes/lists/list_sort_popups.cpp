/*
 * Fills small choice lists that belong to a larger screen. Each Show turns its values into pairs
 * of number and label, wraps the typed callback with Typed and passes both to ShowChoices, which
 * rebuilds the rows and marks the current one. A tap on a row only runs the callback and leaves
 * the list open, so whoever passed the callback has to call Close.
 */
#include "heroes/lists/list_sort_popups.h"

#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/item_kinds.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/scroll_view.h"
#include "player/goods/user_items.h"
#include "player/units/unit_sorting.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(PanelHeroDeckListSort)
COMPONENT(PanelHeroListSort)
COMPONENT(PanelItemListSort)
COMPONENT(PanelInventoryListSort)

void ListSortPopup::Describe(engine::ComponentClass& type) { type.Operation("Close", &ListSortPopup::Close); }

void ListSortPopup::ShowChoices(const std::vector<Choice>& choices, int current,
                                const engine::Callback<void(int)>& choose) {
    // Removes the rows of an earlier call, which would otherwise stay above the new ones. Close
    // also hides the list, so setVisible(true) has to follow it.
    Close();
    setVisible(true);
    engine::Object* const grid = object().Find("List/Scroll View/Grid");
    if (!grid) return;
    std::size_t marked = 0;
    for (std::size_t i = 0; i < choices.size(); ++i) {
        const int value = choices[i].value;
        engine::Object* const row = Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/UI/SortRow"), grid);
        if (!row) return;
        Util::SetUILabel(row->Find("Label"), choices[i].label);
        Util::SetButtonClick(row, [choose, value] { choose(value); });
        Util::SetObjectVisible(row->Find("Focus"), value == current);
        if (value == current) marked = i;
    }
    // The rows need their places before the scroll view can measure them.
    grid->Get<engine::Grid>()->Reposition();
    auto* const view = grid->GetInParents<engine::ScrollView>();
    view->ResetPosition();
    view->UpdateBars();
    // A marked row above 0 means at least two choices, so the divisor can't be 0. With five
    // choices and the third one current, this scrolls to 2 / 4 = 0.5.
    if (marked > 0) view->ScrollTo({0, static_cast<float>(marked) / static_cast<float>(choices.size() - 1)});
}

void ListSortPopup::Close() {
    if (engine::Object* const grid = object().Find("List/Scroll View/Grid")) Extensions::DeleteChild(*grid);
    setVisible(false);
}

void PanelHeroDeckListSort::Show(SortType current, engine::Callback<void(SortType)> choose,
                                 const std::vector<SortType>& excluded) {
    std::vector<Choice> choices;
    for (int value = 0; value < ToInt(SortType::END); ++value)
        if (std::ranges::count(excluded, SortType{value}) == 0)
            choices.push_back({value, Util::GetSortingLabel(SortType{value})});
    ShowChoices(choices, ToInt(current), Typed(std::move(choose)));
}

void PanelItemListSort::Show(FilterType current, engine::Callback<void(FilterType)> choose,
                             const Dictionary<FilterType, std::vector<EnumData::ItemSlotType>>& offered) {
    std::vector<Choice> choices;
    // Going through the enumeration, not through `offered`, keeps the rows in the enumeration's
    // order.
    for (const EnumMember& member : TableOf<FilterType>().members())
        if (offered.ContainsKey(FilterType{member.value}))
            choices.push_back({member.value, Util::GetItemFilterTypeDesc(FilterType{member.value})});
    ShowChoices(choices, ToInt(current), Typed(std::move(choose)));
}

void PanelInventoryListSort::Show(SortType current, engine::Callback<void(SortType)> choose) {
    std::vector<Choice> choices;
    for (const SortType type : {SortType::TYPE, SortType::NAME})
        choices.push_back({ToInt(type), Util::GetInventorySortingLabel(type)});
    ShowChoices(choices, ToInt(current), Typed(std::move(choose)));
}
