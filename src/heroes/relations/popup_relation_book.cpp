/*
 * Lists the bonds between heroes in a grid that reuses its rows, with a filter, a search by hero
 * name and a purchase button. Two paths lead to the screen: UpdateUI finds and sorts the bonds
 * anew and hands them to the grid, while RefreshRows only redraws the rows that are there. New
 * player data takes the second path, so rows don't jump away while the player works with them.
 * Filter and search go through UpdateUI, and the filter that was left is remembered for a search
 * that finds nothing.
 */
#include "heroes/relations/popup_relation_book.h"

#include "core/looks/color_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/localization.h"
#include "data/tables/relations.h"
#include "data/tables/units.h"
#include "heroes/relations/popup_relation_detail.h"
#include "heroes/relations/relation_actions.h"
#include "heroes/relations/relation_view.h"
#include "player/goods/goods.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "player/units/user_unit_relations.h"
#include "player/user_options.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/popup_text_input.h"
#include "ui/price.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/favorite_marks.h"
#include "world/menu/panel_world_map_main.h"

COMPONENT(RelationBookListItem)
COMPONENT(PopupRelationBook)
COMPONENT(PanelRelationListSort)

using RelationView::Progress;

// ---- A row of the book

void RelationBookListItem::Describe(engine::ComponentClass& type) {
    type.Operation("OnPurchaseButton", &RelationBookListItem::OnPurchaseButton);
    type.Operation("OnDetailButton", &RelationBookListItem::OnDetailButton);
}
void RelationBookListItem::OnPurchaseButton() {
    // Nothing is redrawn here: the book listens for new bond and item data and refreshes its rows
    // then.
    StartRoutine(UnitRelationUIUtil::PurchaseUnitRelation(m_relation->id));
}
void RelationBookListItem::OnDetailButton() { PopupRelationDetail::Show(*m_relation); }

// Matches steps to the template's fixed lines by position. With 2 steps and 4 lines, the first two
// lines are filled and the others switched off; steps beyond the last line aren't shown.
static void ShowTerms(engine::Object* lines, const RelationList& relation) {
    if (!lines) return;
    const auto steps = RelationView::StepsOf(relation);
    constexpr engine::Rgba done{0, 255, 36}, open{255, 255, 255};
    for (int i = 0; i < lines->childCount(); ++i) {
        const auto at = static_cast<std::size_t>(i);
        engine::Object& line = *lines->Child(i);
        // Set both ways, because a reused row may have hidden this line for a bond with fewer
        // steps.
        line.SetActive(at < steps.size());
        if (at >= steps.size()) continue;
        const bool isDone = steps[at].IsDone();
        Util::SetUILabel(line.Find("Content"), Util::ToColor(isDone ? done : open), steps[at].text);
        Util::SetObjectVisible(line.Find("Check/On"), isDone);
    }
}

void RelationBookListItem::UpdateData(const RelationList* const& relation) {
    // Compared before the field is overwritten. It tells a refresh of the same bond from the reuse
    // of this row for another one.
    const bool isSame = m_relation == relation;
    m_relation = relation;
    const Progress state = RelationView::StateOf(*relation);
    RelationView::ShowTier(object().Find("Tier"), relation->tier);
    RelationView::ShowFaces(object().Find("Faces"), *relation);
    RelationView::ShowState(object().Find("State"), *relation);
    Util::SetUILabel(object().Find("Name"), relation->name);
    if (auto* const mark = object().GetInChildren<RelationFavoriteUI>()) {
        if (isSame) {
            mark->UpdateUI();
        } else {
            // The row now stands for another bond, so an effect that began for the former one must
            // not run on.
            mark->SetRelation(relation->id);
            mark->StopEffect();
        }
    }
    const bool isUnderWay = state == Progress::Doing || state == Progress::CompleteAble;
    // Each block is set on every call, whatever the state, since the reused row may still show the
    // block of another state.
    Util::SetObjectVisible(object().Find("Info/Terms"), isUnderWay);
    Util::SetObjectVisible(object().Find("Info/Reward"), state == Progress::Completed);
    Util::SetObjectVisible(object().Find("Info/Btn_RelationPay"), state == Progress::Locked);
    Price::OfItem(UnitRelationUIUtil::RelationItemID, relation->needStringCount)
        .Show(object().Find("Info/Btn_RelationPay/Icon"));
    if (isUnderWay) ShowTerms(object().Find("Info/Terms"), *relation);
    // What follows fills only the reward block, which is hidden in the other states.
    if (state != Progress::Completed) return;
    RelationView::ShowStats(object().Find("Info/Reward/Icon_Stats"), *relation);
    RelationView::ShowPassives(object().Find("Info/Reward/Icon_Passive"), *relation);
}

// ---- The book

void PopupRelationBook::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnOpenFilterButton", &PopupRelationBook::OnOpenFilterButton);
    type.Operation("OnSearchUnitButton", &PopupRelationBook::OnSearchUnitButton);
    type.Operation("OnCancelSearchUnitButton", &PopupRelationBook::OnCancelSearchUnitButton);
}

void PopupRelationBook::Show(int relationId) {
    if (!UserOptions::instance().relationEnabled) return;
    // An id of 0 or less means no particular bond and opens the book as usual; a positive id
    // without a row opens nothing.
    if (relationId > 0 && !Rows<RelationList>()[relationId]) return;
    auto* const book = Util::InstantiateOnUIRoot<PopupRelationBook>(PrefabsLib::popupRelationBook());
    if (!book) return;
    // Must be set before ShowPanel, as ShowPanelImpl reads it to scroll.
    book->m_startId = relationId;
    book->ShowPanel();
}

void PopupRelationBook::ShowPanelImpl() {
    // Bond data decides the state of the rows, item data the amount of thread shown in the book,
    // so a change of either refreshes both.
    Mine().unitRelations->deserializeCallback.Add({this, &PopupRelationBook::RefreshRows});
    Mine().items->deserializeCallback.Add({this, &PopupRelationBook::RefreshRows});
    UpdateUI();
    // UpdateUI has moved its own list into the grid, so the list is made again to find the place
    // of the bond. Filter and search are unchanged in between, which makes the index fit the grid.
    const auto relations = FindRelations();
    const auto start = std::ranges::find(relations, m_startId, &RelationList::id);
    auto* const grid = object().GetInChildren<UIReuseGrid>();
    // With no start id, or with a bond that isn't in the list, the search ends at end() and the
    // grid isn't scrolled.
    if (grid && start != relations.end()) grid->SetPostion(static_cast<int>(start - relations.begin()));
}
void PopupRelationBook::ClosePanelImpl() {
    // The count is cleared before the alarms are updated, so that they can take the cleared value
    // into account.
    Mine().unitRelations->ClearNewCount();
    PanelWorldMapMain::UpdateAlarms();
}

// Rows keep their order after a change, until the list is made anew.
void PopupRelationBook::RefreshRows() {
    constexpr int thread = UnitRelationUIUtil::RelationItemID;
    Price::OfItem(thread, Util::GetItemCount(thread)).Show(object().Find("Goods"));
    if (auto* const grid = object().GetInChildren<UIReuseGrid>()) grid->Refresh();
}

static bool HasMember(const RelationList& relation, const std::string& name) {
    return std::ranges::any_of(relation.unitId, [&](int unitId) {
        // The whole localized name has to match, apart from upper and lower case; part of a name
        // finds nothing. Ids without a unit row are passed over.
        const Unit* const unit = Rows<Unit>()[unitId];
        return unit && text::EqualsIgnoreCase(Localization::Get(unit->name), name);
    });
}

// Bonds that the player has marked as favourites come first.
std::vector<const RelationList*> PopupRelationBook::FindRelations() const {
    std::vector<const RelationList*> relations;
    for (const RelationList& relation : Rows<RelationList>()) {
        // The name counts only under All. For the other filters, All takes number 0, so the
        // filter's number less 1 is the state: DontHave is 1 and picks state 0.
        const bool isWanted = m_filter == FilterType::All
                                  ? m_searchUnitName.empty() || HasMember(relation, m_searchUnitName)
                                  : ToInt(RelationView::StateOf(relation)) == ToInt(m_filter) - 1;
        if (isWanted && PermanentDataUtil::IsOpenRelation(relation)) relations.push_back(&relation);
    }
    // False sorts before true, so a favourite with order 9, as (false, 9), stands before another
    // bond with order 1, as (true, 1). A bond without a record counts as no favourite, and equal
    // keys keep the order of the table.
    std::ranges::stable_sort(relations, {}, [](const RelationList* relation) {
        const auto& record = (*Mine().unitRelations)[relation->id];
        return std::pair(!record || !record->favorite, relation->order);
    });
    return relations;
}

void PopupRelationBook::UpdateUI() {
    auto relations = FindRelations();
    if (relations.empty() && !m_searchUnitName.empty()) {
        // The message needs the name, so it comes before the name is cleared. Then the filter from
        // before the search returns and the list is made again.
        PanelPopup1BtnConfirm::ShowPopup("알림", {"{0} 장수가 인연 목록에 없습니다.", m_searchUnitName});
        m_searchUnitName.clear();
        m_filter = m_prevFilter;
        relations = FindRelations();
    }
    const bool isSearching = !m_searchUnitName.empty();
    Util::SetObjectVisible(object().Find("TopMenu/BtnSearch"), !isSearching);
    Util::SetObjectVisible(object().Find("TopMenu/BtnSearchCancel"), isSearching);
    Util::SetUILabel(object().Find("TopMenu/BtnSort/Name"), PanelRelationListSort::GetFilterString(m_filter));
    Util::SetObjectVisible(object().Find("Empty"), relations.empty());
    // The list is moved away here, so anything that asks whether it is empty has to come before
    // this line.
    if (auto* const grid = object().GetInChildren<UIReuseGrid>()) grid->ChangeItem(std::move(relations));
    // Also brings the amount of thread up to date, which the grid doesn't show.
    RefreshRows();
}

// ---- Filter and search

std::string_view PanelRelationListSort::GetFilterString(FilterType filter) {
    static constexpr std::string_view names[] = {"전체 인연", "잠긴 인연", "진행 중인 인연", "완료 가능 인연",
                                                 "완료 인연"};
    // The number of the filter is the index, so the names must stand in the order of FilterType,
    // and a new filter needs a name at its place.
    return names[ToInt(filter)];
}
void PanelRelationListSort::Show(FilterType current, engine::Callback<void(FilterType)> choose) {
    std::vector<Choice> choices;
    // The choices come from the enum itself, so a new filter appears here without a change,
    // provided that GetFilterString has a name for it.
    for (const EnumMember& member : TableOf<FilterType>().members())
        choices.push_back({member.value, GetFilterString(FilterType{member.value})});
    ShowChoices(choices, ToInt(current), Typed(std::move(choose)));
}

void PopupRelationBook::OnOpenFilterButton() {
    if (auto* const list = object().GetInChildren<PanelRelationListSort>(true))
        list->Show(m_filter, {this, [this, list](FilterType filter) {
                                  // Closed here and not in SetFilter, which returns at once when
                                  // the present filter is chosen again.
                                  list->Close();
                                  SetFilter(filter);
                              }});
}
void PopupRelationBook::SetFilter(FilterType filter) {
    if (filter == m_filter) return;
    // The filter that is left goes into m_prevFilter, where UpdateUI can find it.
    m_prevFilter = std::exchange(m_filter, filter);
    UpdateUI();
}

void PopupRelationBook::OnSearchUnitButton() { StartRoutine(SearchUnit()); }
engine::Routine PopupRelationBook::SearchUnit() {
    const auto name = co_await PopupTextInput::Ask({.title = "장수 검색",
                                                    .subTitle = "검색할 장수의 이름을 입력해 주세요.",
                                                    .emptyText = "장수 이름을 입력하세요.",
                                                    .notInputAlertText = "장수 이름을 입력하세요"});
    // Without a name, the filter and an earlier search stay as they are.
    if (!name) co_return;
    m_searchUnitName = *name;
    // FindRelations looks at the name only under All, so the search has to switch to it. The
    // former filter is kept in case no bond has such a member.
    m_prevFilter = std::exchange(m_filter, FilterType::All);
    UpdateUI();
}
void PopupRelationBook::OnCancelSearchUnitButton() {
    // Only the name is dropped. The filter stays, so after a search under All the whole list is
    // back.
    m_searchUnitName.clear();
    UpdateUI();
}
