/*
 * Shows the player's time boxes on three tabs, with the season's looks beside them. Open first
 * fetches the competition details if the tier is missing, then creates the popup and gives it its
 * tab. ShowPanelImpl settles the tab before it selects the button, and then fills units, slots and
 * title. From then on m_tab decides what is shown: a tab change redraws slots and title, while a
 * return of the focus redraws just the slots. The slot objects do the work on a single box
 * themselves.
 */
#include "commerce/time_boxes/popup_time_box.h"

#include "commerce/time_boxes/panel_time_box_info.h"
#include "commerce/time_boxes/time_box_slot_item.h"
#include "commerce/time_boxes/time_box_util.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "data/tables/items.h"
#include "data/tables/seasons.h"
#include "data/tables/units.h"
#include "engine/widgets/grid.h"
#include "net/http_request.h"
#include "player/contests/user_competition_stats.h"
#include "player/goods/user_time_boxes.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "player/user_options.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/heroes/unit_sprite_rotate.h"

COMPONENT(PopupTimeBox)

using enum PopupTimeBox::TabMode;

namespace {

struct Page {
    PopupTimeBox::TabMode tab;
    const char* button;
    std::vector<int> slots;
};
// The slot numbers are taken once, when this table is built; what changes during play, such as
// boxes from the mail, is added by SlotsOf.
const Page pages[] = {{Common, "BtnReward", UserTimeBoxes::OwnSlots()},
                      {Weekly, "BtnWeekReward", UserTimeBoxes::WeeklySlots()},
                      {Arena, "BtnArena", UserTimeBoxes::ArenaSlots()}};
// The result of the search is used unchecked, so a new TabMode needs a row in the table above.
const Page& PageOf(PopupTimeBox::TabMode tab) { return *std::ranges::find(pages, tab, &Page::tab); }

// Boxes that came by mail have no slot of their own on this page, but may wait for the player all the same.
std::vector<int> SlotsOf(PopupTimeBox::TabMode tab) {
    // This is a copy, so the mail slots added below don't pile up in the table.
    std::vector<int> slots = PageOf(tab).slots;
    if (tab != Weekly) return slots;
    // Mail slots run from the mail start up to, but not including, the arena start. Boxes that
    // have been decided on or have expired are left out.
    for (const auto& box : *Mine().userTimeBoxes)
        if (box->index >= ClientConst::TIMEBOX_MAIL_SLOT_START_INDEX &&
            box->index < ClientConst::TIMEBOX_RESERVED_ARENA_SLOT_START_INDEX &&
            box->status != EnumData::TimeBoxStatus::Decide && !box->isExpired())
            slots.push_back(box->index);
    return slots;
}

void Arrange(const engine::Object* grid) {
    if (auto* const layout = grid ? grid->Get<engine::Grid>() : nullptr) layout->Reposition();
}

}  // namespace

void PopupTimeBox::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("ShowInfo", &PopupTimeBox::ShowInfo);
}

// There is no popup yet that could run the routine, so HttpRequest runs it.
void PopupTimeBox::ShowUI(TabMode tab) { HttpRequest::instance().StartRoutine(Open(tab)); }
engine::Routine PopupTimeBox::Open(TabMode tab) {
    UserCompetitionStats& stats = *Mine().competitionStats;
    // The player's tier is only needed for the boxes' descriptions: boxes can be opened without it.
    if (!stats.GetTier() && UserOptions::instance().competitionEnabled) {
        const Reply reply = co_await HttpRequest::SendAndWait("/competition/getCompetitionDetailInfo", {});
        if (reply.success()) stats.DeserializeExtras(reply.body());
    }
    auto* const popup = Util::InstantiateOnUIRoot<PopupTimeBox>(PrefabsLib::popupTimeBox());
    if (!popup) co_return;
    // ShowPanelImpl reads the tab, so it must be set before the panel is shown.
    popup->m_tab = tab;
    popup->ShowPanel();
}

void PopupTimeBox::ShowPanelImpl() {
    if (m_tab == Common) ChooseFirstTab();
    if (auto* const tabs = object().GetInChildren<ZorvikTabButtons>()) {
        tabs->SelectTab(PageOf(m_tab).button);
        tabs->OnCheckTabChange = {this, &PopupTimeBox::IsAllowed};
        tabs->OnTabChanged.Add({this, &PopupTimeBox::OnTabChanged});
    }
    UpdateUnits();
    UpdateSlots();
    UpdateTitle();
}
void PopupTimeBox::ChooseFirstTab() {
    // The order is the priority: with boxes ready in both Common and Weekly, Common wins. If no
    // box can be opened, m_tab stays as it was, which is Common here.
    for (const TabMode tab : {Arena, Common, Weekly}) {
        if (tab == Arena && !UserOptions::instance().arenaEnabled) continue;
        for (const int slot : SlotsOf(tab)) {
            const auto box = Mine().userTimeBoxes->GetBoxByIndex(slot);
            if (!box || !box->canOpenNow()) continue;
            m_tab = tab;
            return;
        }
    }
}

bool PopupTimeBox::IsAllowed(ZorvikButton& button) const {
    if (button.object().name() != PageOf(Arena).button || UserOptions::instance().arenaEnabled) return true;
    PanelPopupCenterText::Show("오픈되지 않은 기능입니다.", 1);
    return false;
}
void PopupTimeBox::OnTabChanged(ZorvikButton& button) {
    // The string_view makes the search compare the text of the names; two plain char pointers
    // would be compared by address.
    const Page* const page =
        std::ranges::find(pages, std::string_view(button.object().name()), &Page::button);
    if (page == std::end(pages) || page->tab == m_tab) return;
    m_tab = page->tab;
    UpdateSlots();
    UpdateTitle();
}

// The slots' objects are kept where possible: one of them may be waiting for a reply.
void PopupTimeBox::UpdateSlots() const {
    engine::Object* const grid = object().Find("Slots/Scroll View/Grid");
    if (!grid) return;
    const std::vector<int> slots = SlotsOf(m_tab);
    // Surplus objects go from the end, and at once, because the loop waits for childCount() to
    // fall. With five objects and three slots the last two are destroyed, and the first three are
    // reused with their new slot numbers.
    const int count = static_cast<int>(slots.size());
    while (grid->childCount() > count) grid->Child(grid->childCount() - 1)->DestroyNow();
    for (int i = 0; i < count; ++i) {
        auto* const item = i < grid->childCount()
                               ? grid->Child(i)->Get<TimeBoxSlotItem>()
                               : Util::InstantiateOn<TimeBoxSlotItem>(PrefabsLib::timeBoxListItem(), grid);
        if (item) item->SetSlot(slots[static_cast<std::size_t>(i)]);
    }
    Arrange(grid);
}
void PopupTimeBox::UpdateTitle() const {
    // Without a season the label keeps the text it had, unless the arena tab is open.
    const Season* const season = TimeBoxUtil::GetSeason();
    if (m_tab == Arena)
        Util::SetUILabel(object().Find("Season"), "무장전");
    else if (season)
        Util::SetUILabel(object().Find("Season"), season->round);
    Util::SetUILabel(object().Find("Hint"), m_tab == Arena ? "무장전에 참여해 상자를 획득하세요"
                                                           : "등급전에 참여해 상자를 획득하세요");
}

// Shows the looks that the season brings, on the heroes who can wear them.
void PopupTimeBox::UpdateUnits() const {
    engine::Object* const grid = object().Find("Units");
    // An item leads to its skin, and the skin to its unit; where either is missing, the look is
    // skipped. Figures are added without removing earlier ones, so a second call would show them
    // twice.
    for (const int itemId : TimeBoxUtil::GetSpecialSkinIdsInSeason()) {
        const Skin* const skin = Rows<Skin>()[Rows<Item>()[itemId]->skinId];
        const Unit* const unit = skin ? Rows<Unit>()[skin->unitId] : nullptr;
        engine::Object* const place =
            unit ? Util::InstantiateOn(PrefabsLib::m_ownTroopUnitPathWithName(), grid) : nullptr;
        if (!place) continue;
        if (auto* const figure = place->GetInChildren<UnitSpriteRotate>(true))
            figure->Show(LookOf(UserUnit({.id = unit->id, .jobLevel = 1, .skinItemId = itemId})));
        Util::SetUILabel(place->Find("Name"), unit->name);
    }
    Arrange(grid);
}

void PopupTimeBox::ShowInfo() {
    // The information panel has no weekly page, so Weekly leads to the competition's.
    PanelTimeBoxInfo::ShowUI(m_tab == Arena ? PanelTimeBoxInfo::Tab::Arena
                                            : PanelTimeBoxInfo::Tab::Competition);
}
