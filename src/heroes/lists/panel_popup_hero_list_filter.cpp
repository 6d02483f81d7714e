#include "heroes/lists/panel_popup_hero_list_filter.h"

#include "core/prefabs_lib.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/scroll_view.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(PanelPopupHeroListFilter)

using Category = HeroListFilter::Category;

void PanelPopupHeroListFilter::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnClickConfirm", &PanelPopupHeroListFilter::OnClickConfirm);
    type.Operation("OnClickCancel", &PanelPopupHeroListFilter::OnClickCancel);
}

PanelPopupHeroListFilter* PanelPopupHeroListFilter::Create(HeroListFilter::Mode mode) {
    auto* const popup =
        Util::InstantiateOnUIRoot<PanelPopupHeroListFilter>(PrefabsLib::popupHeroListFilter());
    if (popup) popup->m_mode = mode;
    return popup;
}

static const char* TitleOf(Category category) {
    constexpr const char* titles[] = {"선호", "출진 구분", "성별",      "인연",      "계열",
                                      "계보", "알람 구분", "승급 단계", "강화 등급", "등급"};
    return titles[ToInt(category)];
}

void PanelPopupHeroListFilter::ShowPanelImpl() {
    m_filter.Load(m_mode);
    engine::Object* const contents = object().Find("ScrollView/Scroll View/Contents");
    if (!contents) return;
    for (const Category category : HeroListFilter::GetCategories(m_mode)) AddGroup(*contents, category);
    ShowChoice();
    contents->GetInParents<engine::ScrollView>()->ResetPosition();
}

void PanelPopupHeroListFilter::AddGroup(engine::Object& contents, Category category) {
    engine::Object* const group = Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/FilterGroup"),
                                                      &contents, {.targetName = EnumName(category)});
    if (!group) return;
    Util::SetUILabel(group->Find("Title"), TitleOf(category));
    engine::Object* const cells = group->Find("Grid");
    int count = 0;
    for (const auto& [value, label] : HeroListFilter::GetOptions(category)) {
        engine::Object* const button = Util::InstantiateOn(
            value == HeroListFilter::all ? PrefabsLib::filterAllButton() : PrefabsLib::filterNormalButton(),
            cells);
        if (!button) return;
        Util::SetUILabel(button->Find("SortType"), label);
        Util::SetButtonClick(button,
                             {this, [this, category, value = value] { OnClickButton(category, value); }});
        m_buttons.push_back({category, value, button});
        ++count;
    }
    const auto& grid = *cells->Get<engine::Grid>();
    const int lines = (count + grid.perLine - 1) / grid.perLine;
    group->Get<engine::Widget>()->SetHeight(static_cast<float>(lines) * grid.cellSize.y);
}

void PanelPopupHeroListFilter::OnClickButton(Category category, int value) {
    m_filter.Choose(category, value, !m_filter.IsChosen(category, value));
    ShowChoice();
}
void PanelPopupHeroListFilter::ShowChoice() {
    for (const auto& [category, value, button] : m_buttons)
        if (button) Util::SetObjectVisible(button->Find("Dim"), !m_filter.IsChosen(category, value));
}

void PanelPopupHeroListFilter::OnClickConfirm() {
    m_filter.Store(m_mode);
    onClickConfirm(m_filter);
    ClosePanel();
}
void PanelPopupHeroListFilter::OnClickCancel() {
    onCancel();
    ClosePanel();
}
