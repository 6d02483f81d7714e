/*
 * Lists the lineages, shows the heroes and the opening condition of the selected one, and opens it
 * free of charge or for gold. Everything follows m_selected: a pressed row changes it through
 * OnSelectUnitTree, which redraws the popup, and SelectUnitTree stores it and passes it to the
 * enclosing UnitTreeUI. Unlock and Bypass both run Open, which sends the request and then redraws.
 */
#include "heroes/lineage/popup_unit_tree_select.h"

#include "core/build.h"
#include "core/looks/prefabs_lib.h"
#include "data/tables/jobs.h"
#include "data/tables/towns.h"
#include "data/tables/units.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/scroll_view.h"
#include "heroes/lineage/unit_tree_hero_search_popup.h"
#include "heroes/lineage/unit_tree_ui.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/land/user_states.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "player/units/user_unit_trees.h"
#include "player/units/user_units.h"
#include "ui/construction.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/unit_ui.h"

COMPONENT(PopupUnitTreeSelect)
COMPONENT(UnitTreeListItem)

using EnumData::GoodsType;

namespace {

constexpr const char* lastTreeKey = "lastUnitTreeId";
const UnitTree* RowOf(int treeId) { return Rows<UnitTree>()[treeId]; }

bool IsLocked(int treeId) {
    // A lineage without a record is as locked as one whose status says so.
    const auto& known = (*Mine().unitTrees)[treeId];
    return !known || known->status <= UnitTreeStatus::locked;
}
const UserUnits::Pointer& Own(int unitId) { return Mine().units->GetUserUnitFromID(unitId); }

}  // namespace

void PopupUnitTreeSelect::Describe(engine::ComponentClass& type) {
    type.Field("trees", &PopupUnitTreeSelect::m_trees);
    type.Operation("SelectUnitTree", &PopupUnitTreeSelect::SelectUnitTree);
    type.Operation("Unlock", &PopupUnitTreeSelect::Unlock);
    type.Operation("Bypass", &PopupUnitTreeSelect::Bypass);
    type.Operation("OnBtnSearch", &PopupUnitTreeSelect::OnBtnSearch);
}

void PopupUnitTreeSelect::ShowPanel(int unitTreeId) {
    object().SetActive(true);
    std::vector<int> trees;
    for (const UnitTree& tree : Rows<UnitTree>())
        if (Util::OpenedContentByCountryCode(tree.country)) trees.push_back(tree.id);
    // An id from the caller wins over the stored one. If nothing was stored, 0 is sought.
    const int wanted = unitTreeId != 0 ? unitTreeId : engine::Stored().GetInt(lastTreeKey, 0);
    const auto place = std::ranges::find(trees, wanted);
    // The wanted lineage may be absent, for instance when the country filter above left it out;
    // then the first one is taken. With lineages 3, 7 and 9, wanting 7 gives index 1, while
    // wanting 5 gives index 0 and selects 3.
    const auto index = place == trees.end() ? 0 : static_cast<int>(place - trees.begin());
    m_selected = trees.empty() ? 0 : trees[static_cast<std::size_t>(index)];
    // The selection is read before the list is moved away, and it is set before the rows are
    // filled because they ask selected() for their highlight. The position comes after, as it
    // refers to the new list.
    m_trees->ChangeItem(std::move(trees));
    m_trees->SetPostion(index);
    UpdateUI();
    PluginManager::ShowPlacementContent("UnitTreeSelect");
}

void PopupUnitTreeSelect::OnSelectUnitTree(int unitTreeId) {
    // Browsing changes only the display. The choice is not stored until SelectUnitTree, so looking
    // at other lineages does not alter which one is selected next time.
    m_selected = unitTreeId;
    UpdateUI();
    if (auto* const heroes = object().Find("Info/Heroes"))
        heroes->GetInChildren<engine::ScrollView>()->ResetPosition();
}
void PopupUnitTreeSelect::SelectUnitTree() {
    engine::Stored().SetInt(lastTreeKey, m_selected);
    if (auto* const screen = object().GetInParents<UnitTreeUI>()) screen->UnitTreeListItemClicked(m_selected);
}

// ---- Display

void PopupUnitTreeSelect::UpdateUI() {
    // The rows are refreshed before the early return below, so their highlight and shade are right
    // even when there are no details to show.
    m_trees->Refresh();
    const UnitTree* const tree = RowOf(m_selected);
    const std::vector<int> units = Util::GetUnitTreeUnitOrderByTierDesc(m_selected);
    Util::SetObjectVisible(object().Find("Info"), tree && !units.empty());
    // Besides skipping the details, this keeps front() from being called on an empty list.
    if (!tree || units.empty()) return;
    const Unit* const first = Rows<Unit>()[units.front()];
    Util::SetUILabel(object().Find("Info/Name"), tree->name);
    Util::SetUILabel(object().Find("Info/UnitName"), {"대표인물 : {0}", first ? first->name : Text()});
    ShowCondition(*tree);
    ShowHeroes();
    UpdateBtn(*tree);
}

void PopupUnitTreeSelect::ShowCondition(const UnitTree& tree) const {
    constexpr engine::Color green{0.2f, 0.99f, 0}, red{1, 0.2f, 0.2f};
    const MyUserData& mine = Mine();
    LocalizedText condition;
    bool isMet = false;
    // A state to conquer takes precedence over a story flag, and a lineage with neither gets an
    // empty text. The result only colours the text; which button appears is decided in UpdateBtn.
    if (const State* const state = Rows<State>()[tree.state]) {
        const auto& known = (*mine.states)[tree.state];
        // A past conquest is enough, so losing a city later does not turn the condition red.
        isMet = known && known->everConquered;
        condition = {"{0} 모든 도시 점령", state->name};
    } else if (!tree.flag.empty()) {
        const auto& flag = (*mine.saveflags)[tree.flag[0]];
        // The saved value must match exactly; a greater one does not count. Only the first entries
        // are compared, so value needs an entry wherever flag has one.
        isMet = flag && flag->saveValue == tree.value[0];
        if (!tree.desc.empty()) condition = tree.desc[0];
    }
    Util::SetUILabel(object().Find("Info/Condition"), isMet ? green : red, condition);
}

void PopupUnitTreeSelect::ShowHeroes() const {
    engine::Object* const grid = object().Find("Info/Heroes/Scroll View/Grid");
    if (!grid) return;
    const std::vector<int> units = Util::GetUnitTreeUnitOrderByTierDesc(m_selected);
    // Existing cells are reused, and the loop runs to the larger of the two counts. With 5 cells
    // and 3 heroes, the last two cells are hidden; with 2 cells and 3 heroes, one cell is added.
    for (int i = 0; i < std::max(grid->childCount(), static_cast<int>(units.size())); ++i) {
        engine::Object* const cell =
            i < grid->childCount()
                ? grid->Child(i)
                : Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/Heroes/LineageFace"), grid);
        if (!cell) return;
        cell->SetActive(i < std::ssize(units));
        // Hidden cells must be skipped here, because their index lies beyond the end of units.
        if (!cell->IsActiveSelf()) continue;
        const int unitId = units[static_cast<std::size_t>(i)];
        const auto& hero = Own(unitId);
        const Unit* const unit = Rows<Unit>()[unitId];
        if (auto* const face = cell->GetInChildren<UnitUI>(true))
            hero ? face->SetUserUnit(hero.get()) : face->SetUnit(unitId, 0);
        constexpr engine::Color white, grey{0.52f, 0.59f, 0.62f};
        Util::SetUILabel(cell->Find("Name"), hero ? white : grey, unit ? unit->name : Text());
        Util::SetUILabel(cell->Find("Class"), hero ? hero->job()->name : Text());
        Util::SetObjectVisible(cell->Find("Shade"), !hero);
    }
    // The layout is done once, after the loop has settled which cells are visible.
    if (auto* const layout = grid->Get<engine::Grid>()) layout->Reposition();
}

void PopupUnitTreeSelect::UpdateBtn(const UnitTree& tree) const {
    // At most one of the two buttons is visible: the free one if the lineage can be opened without
    // payment, otherwise the gold one. An open lineage shows neither.
    const bool isLocked = IsLocked(tree.id), isFree = Util::IsUnitTreeCanFreeUnlock(tree);
    Util::SetObjectVisible(object().Find("Info/BtnUnlock"), isLocked && isFree);
    Util::SetObjectVisible(object().Find("Info/BtnGold"), isLocked && !isFree);
    Price(GoodsType::Gold, tree.gold).Show(object().Find("Info/BtnGold/Icon"));
}

void UnitTreeListItem::Describe(engine::ComponentClass& type) {
    type.Operation("Select", &UnitTreeListItem::OnClick);
}
void UnitTreeListItem::UpdateData(const int& unitTreeId) {
    m_unitTreeId = unitTreeId;
    // The row is dereferenced without a check, which relies on ShowPanel filling the list with ids
    // from this very table.
    const UnitTree& tree = *RowOf(unitTreeId);
    const auto* const list = object().GetInParents<PopupUnitTreeSelect>();
    // The lineage shows the face of its greatest hero, with the look that the player has given it.
    const std::vector<int> units = Util::GetUnitTreeUnitOrderByTierDesc(unitTreeId);
    const int unitId = units.empty() ? 0 : units.front();
    if (auto* const face = object().GetInChildren<UnitUI>(true)) {
        // The plain hero is set first, so that the player's own version, set after it, has the
        // last word. The second call receives null while the player lacks the hero.
        face->SetUnit(unitId, 0);
        face->SetUserUnit(Own(unitId).get());
    }
    Util::SetUILabel(object().Find("name"), tree.name);
    Util::SetObjectVisible(object().Find("Select"), list && list->selected() == unitTreeId);
    Util::SetObjectVisible(object().Find("Dim"), IsLocked(unitTreeId));
    Util::SetObjectVisible(object().Find("newtag"),
                           IsLocked(unitTreeId) && Util::IsUnitTreeCanFreeUnlock(tree));
}
void UnitTreeListItem::OnClick() {
    // The row does not highlight itself. The popup changes its selection and refreshes the rows,
    // which also clears the old highlight.
    if (auto* const list = object().GetInParents<PopupUnitTreeSelect>()) list->OnSelectUnitTree(m_unitTreeId);
}

// ---- The player's actions

engine::Routine PopupUnitTreeSelect::Open(bool withGold) {
    // The row is fetched before the first wait, so payment and request concern the lineage that
    // was selected at the press, even if m_selected changes meanwhile.
    const UnitTree* const tree = RowOf(m_selected);
    if (!tree || (!withGold && !Util::IsUnitTreeCanFreeUnlock(*tree))) co_return;
    // Free opening skips the payment popup, and a declined payment ends the routine before a
    // request is sent.
    if (withGold &&
        !co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "계보 구매", .text = {"{0}을(를) 구매합니다.", tree->name}, .button = "구매"},
            {{GoodsType::Gold, tree->gold}}))
        co_return;
    const Reply reply = co_await HttpRequest::SendAndWait(withGold ? "/UnitTree/bypass" : "/UnitTree/unlock",
                                                          {{"treeId", tree->id}});
    if (reply.failed()) PanelPopupCenterText::Show("계보를 열지 못했습니다. 잠시 후 다시 시도해 주세요.", 2);
    // The redraw follows a failed request as well as a successful one.
    UpdateUI();
}

engine::Routine PopupUnitTreeSelect::Search() {
    const int nodeId = co_await UnitTreeHeroSearchPopup::Search();
    const UnitTreeNode* const node = Rows<UnitTreeNode>()[nodeId];
    auto* const screen = object().GetInParents<UnitTreeUI>();
    // An id without a node leaves the current selection as it was.
    if (!node || !screen) co_return;
    // The order matters: SelectUnitTree opens whatever m_selected holds, so the selection must
    // change first, and the node can be focused once its lineage has been passed to the screen.
    OnSelectUnitTree(node->setId);
    SelectUnitTree();
    screen->FocusUnitTreeNode(nodeId);
}
