// The popup where the player chooses a filter's options. Each filter has its own:
//
//     class PanelPopupHeroListFilter : public ListFilterPopup<HeroListFilter> {};
#pragma once

#include "core/looks/prefabs_lib.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/scroll_view.h"
#include "heroes/lists/list_filter.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/zorvik_ui_modal_popup.h"

namespace Util {

// Shows on the button that opens the filter whether the filter is on.
inline void ShowFilterButton(const engine::Object* button, bool isOn) {
    constexpr engine::Color gold{1, 0.816f, 0.336f}, white;
    // The button may be null; then nothing is shown.
    if (button) SetUILabel(button->Find("Label"), isOn ? gold : white, isOn ? "필터 적용중" : "필터");
}

}  // namespace Util

// Lets the player edit a private copy of the filter. Create sets the mode, the caller adds the
// callbacks, and showing the panel loads the stored choice and builds a button for each option.
// Taps change only the copy until it is confirmed.
template <class Filter>
class ListFilterPopup : public ZorvikUIModalPopup {
public:
    using Mode = typename Filter::Mode;
    using Category = typename Filter::Category;

    static void Describe(engine::ComponentClass& type) {
        ZorvikUIModalPopup::Describe(type);
        type.Operation("OnClickConfirm", &ListFilterPopup::OnClickConfirm);
        type.Operation("OnClickCancel", &ListFilterPopup::OnClickCancel);
    }
    // The popup isn't shown yet. Null without a template.
    static ListFilterPopup* Create(const engine::Object* original, Mode mode) {
        auto* const popup = Util::InstantiateOnUIRoot<ListFilterPopup>(original);
        // Must be set before the popup is shown, because the mode selects the stored choice and
        // the categories.
        if (popup) popup->m_mode = mode;
        return popup;
    }

    engine::Callback<void(const Filter&)> onClickConfirm;  // called after the filter was stored
    engine::Callback<void()> onCancel;

    // Tapping beside the popup counts as cancelling, so the changes are dropped.
    void OnTappingOutSide() override { OnClickCancel(); }

protected:
    Filter m_filter;

private:
    void ShowPanelImpl() override {
        // The result isn't needed: if the stored choice can't be read, the filter has all options
        // chosen.
        m_filter.Load(m_mode);
        engine::Object* const contents = object().Find("ScrollView/Scroll View/Contents");
        if (!contents) return;
        for (const Category category : Filter::GetCategories(m_mode)) AddGroup(*contents, category);
        // Follows the loop because it walks the buttons that AddGroup has collected. The scroll
        // position is reset last, when the groups have their heights.
        ShowChoice();
        contents->GetInParents<engine::ScrollView>()->ResetPosition();
    }
    void AddGroup(engine::Object& contents, Category category) {
        engine::Object* const group =
            Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/FilterGroup"), &contents,
                                {.targetName = EnumName(category)});
        if (!group) return;
        Util::SetUILabel(group->Find("Title"), Filter::GetTitle(category));
        engine::Object* const cells = group->Find("Grid");
        int count = 0;
        for (const auto& [value, label] : Filter::GetOptions(category)) {
            engine::Object* const button = Util::InstantiateOn(
                value == Filter::all ? PrefabsLib::filterAllButton() : PrefabsLib::filterNormalButton(),
                cells);
            if (!button) return;
            Util::SetUILabel(button->Find("SortType"), label);
            // The capture copies the number, since the list of options behind the binding is gone
            // by the time of a tap.
            Util::SetButtonClick(button,
                                 {this, [this, category, value = value] { OnClickButton(category, value); }});
            Util::SetButtonEnable(button, Filter::CanChoose(m_mode, category, value));
            m_buttons.push_back({category, value, button});
            ++count;
        }
        const auto& grid = *cells->Get<engine::Grid>();
        // Rounds up to whole lines: 7 buttons at 3 per line give (7 + 3 - 1) / 3 = 3. The grid
        // must have at least one button per line.
        const int lines = (count + grid.perLine - 1) / grid.perLine;
        group->Get<engine::Widget>()->SetHeight(static_cast<float>(lines) * grid.cellSize.y);
    }

    void OnClickButton(Category category, int value) {
        // A tap flips the option's current state.
        m_filter.Choose(category, value, !m_filter.IsChosen(category, value));
        // Refreshes all buttons, since one tap can change several: switching off a single option
        // also switches off "all".
        ShowChoice();
    }
    void ShowChoice() {
        // "Dim" covers the options that aren't chosen. The reference is tested in case the button
        // no longer exists.
        for (const auto& [category, value, button] : m_buttons)
            if (button) Util::SetObjectVisible(button->Find("Dim"), !m_filter.IsChosen(category, value));
    }

    void OnClickConfirm() {
        m_filter.Store(m_mode);
        // The receiver gets a reference to the popup's own filter, so the panel is closed only
        // after the call.
        onClickConfirm(m_filter);
        ClosePanel();
    }
    void OnClickCancel() {
        // Nothing is stored on this path, so the next opening loads the earlier choice.
        onCancel();
        ClosePanel();
    }

    struct Button {
        Category category;
        int value;
        engine::Ref<engine::Object> object;
    };
    std::vector<Button> m_buttons;
    Mode m_mode{};
};
