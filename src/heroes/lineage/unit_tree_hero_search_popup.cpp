/*
 * Turns a typed hero name into one lineage node id, or 0 when nothing is picked. Search asks for a
 * name until one matches or the player gives up, then hands the matching ids to Choose, which
 * lists them and waits for the popup to disappear. The list's cells report clicks to the popup,
 * which keeps the selection and refreshes them. The answer changes only in OnYes.
 */
#include "heroes/lineage/unit_tree_hero_search_popup.h"

#include "core/build.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/localization.h"
#include "data/tables/units.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_text_input.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/unit_ui.h"

COMPONENT(UnitTreeHeroSearchPopup)
COMPONENT(UnitTreeHeroSearchItem)

void UnitTreeHeroSearchPopup::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnYes", &UnitTreeHeroSearchPopup::OnYes);
}

// The whole name must match, not a part of it. A hero who stands in two open lineages yields two
// ids, so even one name can need a choice.
static std::vector<int> FindHeroes(const std::string& name) {
    std::vector<int> nodes;
    for (const UnitTreeNode& node : Rows<UnitTreeNode>()) {
        const UnitTree* const tree = Rows<UnitTree>()[node.setId];
        const Unit* const unit = Rows<Unit>()[node.getId];
        if (tree && unit && Util::OpenedContentByCountryCode(tree->country) &&
            text::EqualsIgnoreCase(Localization::Get(unit->name), name))
            nodes.push_back(node.id);
    }
    return nodes;
}

engine::RoutineOf<int> UnitTreeHeroSearchPopup::Search() {
    std::string typed;
    for (;;) {
        const auto name = co_await PopupTextInput::Ask(
            {.title = "장수 검색", .emptyText = "장수 이름을 입력하세요.", .defaultValue = typed});
        if (!name) co_return 0;
        // Kept outside the loop, so the next question starts with the rejected name. A name of
        // blanks becomes empty and counts as not found.
        typed = text::Trim(*name);
        const std::vector<int> found = typed.empty() ? std::vector<int>() : FindHeroes(typed);
        if (!found.empty()) co_return co_await Choose(found);
        PanelPopupCenterText::Show("입력하신 이름의 장수가 존재하지 않습니다.", 2);
    }
}

engine::RoutineOf<int> UnitTreeHeroSearchPopup::Choose(std::vector<int> nodeIds) {
    const engine::Ref popup =
        Util::InstantiateOnUIRoot<UnitTreeHeroSearchPopup>(PrefabsLib::unitTreeHeroSearchOverlapPopup());
    auto* const list = popup ? popup->object().GetInChildren<UIReuseGrid>(true) : nullptr;
    if (!list) co_return 0;
    // The vector must not be empty. The selection is set before the cells are filled, because they
    // compare their id with it, and the first id is read before the vector is moved away.
    popup->m_selected = nodeIds.front();
    list->ChangeItem(std::move(nodeIds));
    popup->ShowPanel();
    // Closing the popup without OnYes leaves the initial 0, which Search passes on as no choice.
    const auto answer = popup->m_answer;
    while (popup) co_await engine::NextFrame();
    co_return *answer;
}

void UnitTreeHeroSearchPopup::Select(int nodeId) {
    m_selected = m_selected == nodeId ? 0 : nodeId;
    if (auto* const list = object().GetInChildren<UIReuseGrid>()) list->Refresh();
}
void UnitTreeHeroSearchPopup::OnYes() {
    *m_answer = m_selected;
    ClosePanel();
}

void UnitTreeHeroSearchItem::Describe(engine::ComponentClass& type) {
    type.Operation("Select", &UnitTreeHeroSearchItem::OnClick);
}
void UnitTreeHeroSearchItem::UpdateData(const int& nodeId) {
    const auto* const popup = object().GetInParents<UnitTreeHeroSearchPopup>();
    const UnitTreeNode& node = *Rows<UnitTreeNode>()[nodeId];
    m_nodeId = nodeId;
    Util::SetUILabel(object().Find("Name"), Rows<Unit>()[node.getId]->name);
    Util::SetUILabel(object().Find("Tree"), Rows<UnitTree>()[node.setId]->name);
    if (auto* const face = object().GetInChildren<UnitUI>(true)) face->SetUnit(node.getId, 0);
    Util::SetObjectVisible(object().Find("Select"), popup && popup->selected() == nodeId);
}
void UnitTreeHeroSearchItem::OnClick() {
    if (auto* const popup = object().GetInParents<UnitTreeHeroSearchPopup>()) popup->Select(m_nodeId);
}
