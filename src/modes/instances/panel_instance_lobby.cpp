/*
 * Shows the hall in which the player browses instances by tab, page and slot, and leads from there
 * to battles, delegated runs and expeditions. Nearly all of it hangs on m_place, which names the
 * mode, the page and the chosen instance. Navigation changes m_place and calls UpdateUI, which
 * draws the list of categories or a page; Select ends the drawing of a page by writing the chosen
 * instance back and passing it to the information panel. Open must have loaded the records and
 * chosen a page before updates and the timer may draw. TheBattle().lastInstanceInfo carries the
 * place across a battle.
 */
#include "modes/instances/panel_instance_lobby.h"

#include "core/battle/scene_data_pipe.h"
#include "core/central_timer.h"
#include "core/client_const.h"
#include "core/game_time.h"
#include "core/looks/bgm_player.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "core/texts/time_texts.h"
#include "core/tutorial_util.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/instances.h"
#include "data/tables/items.h"
#include "data/tables/towns.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/sprite.h"
#include "modes/instances/instance_information.h"
#include "modes/instances/instance_list.h"
#include "modes/instances/instance_run.h"
#include "modes/instances/instance_run_popups.h"
#include "modes/instances/popup_instance_expedition.h"
#include "modes/pedlar_state_manager.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "player/goods/user_subscriptions.h"
#include "player/land/user_states.h"
#include "player/missions/user_instance_expedition.h"
#include "player/missions/user_instances.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/countdown_icons.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "world/map/world_map_instance.h"

COMPONENT(PanelInstanceLobby)

using EnumData::EventType;

void PanelInstanceLobby::Describe(engine::ComponentClass& type) {
    type.Operation("TurnLeft", &PanelInstanceLobby::TurnLeft);
    type.Operation("TurnRight", &PanelInstanceLobby::TurnRight);
    type.Operation("ShowList", &PanelInstanceLobby::ShowList);
    type.Operation("GoBack", &PanelInstanceLobby::GoBack);
    type.Operation("Delegate", &PanelInstanceLobby::Delegate);
    type.Operation("ShowExpedition", &PanelInstanceLobby::ShowExpedition);
}

// Gives null while no lobby is registered, so the result has to be tested.
PanelInstanceLobby* PanelInstanceLobby::instance() {
    engine::Object* const lobby = UIComponents::instance().IsExist("PanelInstanceLobby")
                                      ? UIComponents::instance().Item("PanelInstanceLobby")
                                      : nullptr;
    return lobby ? lobby->Get<PanelInstanceLobby>() : nullptr;
}
ZorvikTabButtons* PanelInstanceLobby::Tabs() const { return Part("Tabbuttons")->Get<ZorvikTabButtons>(); }
InstanceInformation* PanelInstanceLobby::Information() const {
    return Part("Right")->Get<InstanceInformation>();
}

// ---- Entering and leaving the hall

void PanelInstanceLobby::OnCreated() {
    ZorvikTabButtons& tabs = *Tabs();
    // Needed for the special tab: tapping it again inside a category leads back to the list of
    // categories, which OnTabChanged lets through for this tab alone.
    tabs.CanSelectRepeatedly = true;
    tabs.OnCheckTabChange = {this, &PanelInstanceLobby::CanOpen};
    tabs.OnTabChanged.Add({this, &PanelInstanceLobby::OnTabChanged});
    InstanceInformation& information = *Information();
    // The category is read when the player taps, so it is the one that is marked in the list at
    // that moment.
    information.onEnter = {this, [this] { Go(InstancePages::Category(m_category)); }};
    information.onPlayed = {this, &PanelInstanceLobby::OnPlayed};
    // The panel stays empty until Open has chosen a page.
    information.Show(nullptr);
}

void PanelInstanceLobby::OnStarted() {
    TheBattle().SetBattleMode(EnumData::BattleMode::Instance);
    BGMPlayer::instance().Play(SoundsLib::GetAudioClip("BGM/Track16"), true);
    PluginManager::ShowPlacementContent("instance_lobby");
    StartRoutine(Open());
}
void PanelInstanceLobby::OnDestroyed() {
    // Undoes the registrations made in Open. Object and method must be the same pair as there, or
    // the callbacks would go on reaching a destroyed panel.
    Mine().subScriptions->updateCallback.Remove({this, &PanelInstanceLobby::UpdateUI});
    Mine().instanceExpedition->updateCallback.Remove({this, &PanelInstanceLobby::UpdateUI});
}

// Waits for the check of the instances that are on, then redraws. During the first call, from
// Open, no page has been chosen yet and there is nothing to draw; Open does it afterwards through
// Go.
engine::Routine PanelInstanceLobby::Refresh() {
    UserInstances& instances = *Mine().instances;
    co_await instances.CheckInstances(instances.GetIDsOnInstance());
    if (m_place.Mode != EventType::None) UpdateUI();
}
// The order matters. The records come first, because drawing a page reads them; then a page is
// chosen; then the callbacks and the timer are added, which would otherwise draw without a page.
// The loading screen goes last, and the tutorial waits for it, so that it finds a finished hall.
engine::Routine PanelInstanceLobby::Open() {
    co_await StartRoutine(Refresh());
    // After a battle this names the page the player came from. Mode None means that there was
    // none, and the hall opens with the first normal page.
    const LastInstanceInfo& last = TheBattle().lastInstanceInfo;
    if (m_place.Mode == EventType::None)  // otherwise a shortcut has chosen a page meanwhile
        Go(last.Mode == EventType::None ? InstancePages::First(EventType::Normal) : last);
    Mine().subScriptions->updateCallback.Add({this, &PanelInstanceLobby::UpdateUI});
    Mine().instanceExpedition->updateCallback.Add({this, &PanelInstanceLobby::UpdateUI});
    CentralTimer::instance().AddTimer(1, {this, &PanelInstanceLobby::Tick});
    ZorvikLoadIndicator::instance().DestroyLoadingUI(
        {this, [] { TutorialUtil::RunTutorialCheckingScript(TutorialUtil::TutorialType::Instance); }});
}

// Inside a special category the way back leads to the list of categories; from the list and from
// the other tabs it leaves the hall. A CategoryId above 0 marks an open category.
void PanelInstanceLobby::GoBack() {
    if (m_place.Mode == EventType::Special && m_place.CategoryId > 0)
        ChangeTab(EventType::Special);
    else
        ClosePanel();
}
void PanelInstanceLobby::ClosePanel() {
    // Leaving by this way forgets the place, so the next visit starts on the first normal page
    // instead of returning as after a battle.
    TheBattle().lastInstanceInfo = {};
    ZorvikLoadIndicator::instance().LoadScene("WorldMap");
}

// Called after an instance was entered or was settled without a battle. With a battle the scene
// changes, so it is enough to keep the place for the return; without one the hall stays open and
// has to be brought up to date.
void PanelInstanceLobby::OnPlayed(bool isFought) {
    InstancePages::Remember(m_place);
    if (isFought) {
        TheBattle().lastInstanceInfo = m_place;
        return;
    }
    // The mine that was cleared makes way for the best one that is left.
    if (m_place.CategoryId == InstancePages::silverMines) m_place.InstanceId = -1;
    Check();
}

// m_place must name the instance before OnPlayed stores it. A normal instance may belong to
// another province than the one shown, so the page is turned to it; for other kinds the page stays
// and just the choice changes. The player must have a record of the instance, because it is
// dereferenced without a test.
void PanelInstanceLobby::Enter(const Instance& instance) {
    if (EventType{instance.eventType} == EventType::Normal)
        GoToNormalInstance(instance.id);
    else
        m_place.InstanceId = instance.id;
    OnPlayed(true);
    WorldMapInstance::EnterRenewalInstance(*(*Mine().instances)[instance.id]);
}

// All instances that the province has left are played by themselves.
void PanelInstanceLobby::Delegate() {
    if (InstanceInformation::IsExpeditionOut())
        return PanelPopupCenterText::Show("지금은 수행할 수 없습니다.", 1);
    const auto tell = [](LocalizedText why) { PanelPopup1BtnConfirm::ShowPopup("알림", std::move(why)); };
    // A province without a record is treated like one that isn't conquered.
    const auto& state = (*Mine().states)[m_place.StateId];
    if (!state || !state->isConquered) return tell("통일한 주의 사건만 위임할 수 있습니다.");
    const auto next = Mine().instances->GetAvailableInstanceOfState(m_place.StateId);
    if (!next) return tell(InstanceRun::TextOfAllDone(m_place.StateId));
    if (const LocalizedText why = InstanceInformation::WhyClosed(*next->instData); !why.IsEmpty())
        return PanelPopupCenterText::Show(why, 1);
    PopupInstanceRun::Show(EnumData::AutoInstanceType::Sequential, *next->instData);
}

void PanelInstanceLobby::ShowExpedition() {
    // While an expedition is out, the popup opens even if no further instance could be sent, so
    // that the player can look after the one under way.
    if (!InstanceInformation::IsExpeditionOut() && Mine().instances->GetEnableExpeditionCount() == 0)
        return PanelPopupCenterText::Show("원정 가능한 사건이 없습니다.", 1);
    PopupInstanceExpedition::Show();
}

// ---- Pages

static bool HasLimited() { return !Mine().instances->GetLimitedUserInstances(false).empty(); }

// Jumps to a place that is given in full. A limited place may have ended in the meantime, for
// instance during a battle; if no limited instance is left, the first normal page takes its place.
void PanelInstanceLobby::Go(const LastInstanceInfo& place) {
    const bool isGone = place.Mode == EventType::Limited && !HasLimited();
    const LastInstanceInfo target = isGone ? InstancePages::First(EventType::Normal) : place;
    // The tab is selected before m_place is set: if the selection reaches OnTabChanged, that puts
    // m_place on the first page of the tab, and the target must have the last word. The number of
    // the mode serves as the tab's index, so the order of the tabs and the values of EventType
    // belong together.
    Tabs()->SelectTab(ToInt(target.Mode));
    m_place = target;
    UpdateUI();
}
// An id that isn't in the table changes nothing. The province comes from the row, so the caller
// needs just the id.
void PanelInstanceLobby::GoToNormalInstance(int instanceId) {
    if (const Instance* const row = Rows<Instance>()[instanceId])
        Go({.Mode = EventType::Normal, .StateId = row->state, .InstanceId = row->id});
}

// A tab with a name other than the first two counts as the limited one.
static EventType ModeOf(const ZorvikButton& tab) {
    const std::string& name = tab.object().name();
    return name == "tab_01" ? EventType::Normal : name == "tab_02" ? EventType::Special : EventType::Limited;
}
// Asked before the tabs change, so a refusal leaves the player on the present page.
bool PanelInstanceLobby::CanOpen(ZorvikButton& tab) {
    if (ModeOf(tab) != EventType::Limited || HasLimited()) return true;
    PanelPopupCenterText::Show("지금은 이용할 수 있는 한정 사건이 없습니다.", 2);
    return false;
}
// The special tab always opens with the list of categories.
void PanelInstanceLobby::OnTabChanged(ZorvikButton& tab) {
    const EventType mode = ModeOf(tab);
    // Tapping the open normal or limited tab again keeps the page and the chosen instance. The
    // special tab goes on and returns to its list.
    if (mode == m_place.Mode && mode != EventType::Special) return;
    m_place = InstancePages::First(mode);
    UpdateUI();
}

void PanelInstanceLobby::Turn(int step) {
    InstancePages::Turn(m_place, step);
    UpdateUI();
}

// There must be one row for each province, in the order of the sorted list, since ShowList turns
// the index of a tapped row back into a province by that order. Bright rows are conquered
// provinces that still have something to play; a province without a record is neither cleared nor
// bright.
static std::vector<InstanceList::Row> StateRows(int current) {
    std::vector<InstanceList::Row> rows;
    for (const State* const state : PermanentDataUtil::GetSortedStateList()) {
        const auto& record = (*Mine().states)[state->id];
        const bool isCleared = record && record->AllInstancesCleared();
        rows.push_back({.name = state->name,
                        .levels = {"LV.{0}~{1}", state->instanceMinLv, state->instanceMaxLv},
                        .isCurrent = state->id == current,
                        .isCleared = isCleared,
                        .isBright = record && record->isConquered && !isCleared});
    }
    return rows;
}
static std::vector<InstanceList::Row> DayRows(DayOfWeek current) {
    std::vector<InstanceList::Row> rows;
    // The place that Category returns carries the present day, which is how today is found here.
    const DayOfWeek today = InstancePages::Category(0).Day;
    // The row's index is the value of the day, and ShowList casts it straight back, so no day may
    // be left out or moved.
    for (int i = 0; i < 7; ++i) {
        const bool isCleared = InstancePages::IsCleared(DayOfWeek{i});
        rows.push_back({.name = Util::GetDayOfWeekFullString(DayOfWeek{i}),
                        .levels = {},
                        .isCurrent = DayOfWeek{i} == current,
                        .isCleared = isCleared,
                        .isBright = DayOfWeek{i} == today && !isCleared});
    }
    return rows;
}
// A page's row shows the middle of the page's ground.
static void TakePicture(const engine::TextureView* ground, InstanceList::Row& row) {
    // Without a ground the row simply keeps no picture.
    if (!ground) return;
    constexpr engine::Vec2 seen{520, 304};
    const engine::Vec2 whole = ground->size(), middle = ground->object().localPosition().xy();
    row.picture = ground->texture();
    // The part is given in fractions of the texture: its lower corner, then its size. The window
    // is centred on the origin, while the ground may be shifted against it. A ground of 1040 x 608
    // at the origin gives 0.5 - 260/1040 = 0.25 and 0.5 - 152/608 = 0.25 with a size of 0.5 x 0.5;
    // shifted right by 104, x becomes 0.5 - 364/1040 = 0.15.
    row.part = {0.5f - (middle.x + seen.x / 2) / whole.x, 0.5f - (middle.y + seen.y / 2) / whole.y,
                seen.x / whole.x, seen.y / whole.y};
}
void PanelInstanceLobby::ShowList() {
    if (m_place.Mode == EventType::Normal) {
        std::vector<InstanceList::Row> rows = StateRows(m_place.StateId);
        const auto all = PermanentDataUtil::GetSortedStateList();
        for (std::size_t i = 0; i < rows.size(); ++i)
            TakePicture(Util::GetSpecificComponent<engine::TextureView>(Part("Map/Pictures"),
                                                                        std::to_string(all[i]->id)),
                        rows[i]);
        InstanceList::Show("주 목록", rows, {this, [this](int index) {
                                                 // The sorted list is fetched again at the tap
                                                 // instead of being captured; the index fits because
                                                 // the rows were built in the same order.
                                                 const auto states = PermanentDataUtil::GetSortedStateList();
                                                 Go({.Mode = EventType::Normal,
                                                     .StateId = states[static_cast<std::size_t>(index)]->id});
                                             }});
    } else {
        InstanceList::Show("사건 목록", DayRows(m_place.Day), {this, [this](int index) {
                                                                   // The copy keeps the category and changes the day.
                                                                   // The chosen instance belongs to the old day and is
                                                                   // dropped.
                                                                   LastInstanceInfo place = m_place;
                                                                   place.Day = DayOfWeek{index};
                                                                   place.InstanceId = -1;
                                                                   Go(place);
                                                               }});
    }
}

// ---- Display

template <class Use>
static void ForChildren(const engine::Object* parent, Use use) {
    // Children are visited by index and the count is read anew at each step, so the function
    // passed in must not add or remove any.
    for (int i = 0; i < parent->childCount(); ++i) use(*parent->Child(i));
}

// Redraws the whole hall from m_place; safe to repeat, since rows and slots are reused by name.
void PanelInstanceLobby::UpdateUI() {
    // The last limited instance may end while its page is open. The hall then changes to the
    // normal tab instead of drawing an empty page.
    if (m_place.Mode == EventType::Limited && !HasLimited()) return ChangeTab(EventType::Normal);
    UpdateTabs();
    const bool isList = m_place.Mode == EventType::Special && m_place.CategoryId < 1;
    Util::SetObjectVisible(Part("Categories"), isList);
    Util::SetObjectVisible(Part("Map"), !isList);
    Util::SetObjectVisible(Part("BottomButtons/Btn_Sequence"), m_place.Mode == EventType::Normal);
    for (CountdownIcon* const pedlar : object().GetAllInChildren<CountdownIcon>(true)) pedlar->ShowIcon();
    isList ? ShowCategories() : ShowPage();
    // Comes last, because it asks whether the categories are visible and writes into rows that
    // ShowCategories may just have made.
    ShowTimes();
}

void PanelInstanceLobby::UpdateTabs() const {
    const UserInstances& instances = *Mine().instances;
    Util::SetObjectVisible(Part("Tabbuttons/tab_02/newtag"), !instances.GetSpecialUserInstances().empty());
    // This list may hold instances that aren't active. One that is active brings the tag, while an
    // empty list turns the tab grey; the tab stays visible, and CanOpen explains why it doesn't
    // open.
    const auto limited = instances.GetLimitedUserInstances(false);
    Util::SetObjectVisible(Part("Tabbuttons/tab_03/newtag"),
                           std::ranges::any_of(limited, &UserInstance::active));
    constexpr engine::Color white, grey{0.5f, 0.5f, 0.5f};
    Util::SetUISpriteColor(Part("Tabbuttons/tab_03"), limited.empty() ? grey : white);
}

static void ShowTimeOfExpedition(engine::Object* button) {
    using EnumData::ExpeditionStateType;
    const UserInstanceExpedition& expedition = *Mine().instanceExpedition;
    const ExpeditionStateType state = expedition.GetExpeditionStateType();
    // The clock drops fractions, so a second is added to keep it from showing zeros while time is
    // left: 0.4 seconds become 1.4 and appear as 00:00:01.
    const TimeSpan left = expedition.GetExpeditionRemainTime() + TimeSpan::FromSeconds(1);
    Util::SetObjectVisible(button->Find("newtag"), state == ExpeditionStateType::CompleteNotReward);
    Util::SetUILabel(button->Find("Label"),
                     state == ExpeditionStateType::CompleteNotReward ? LocalizedText("원정 완료")
                     : state == ExpeditionStateType::Expedition
                         ? LocalizedText("{0:00}:{1:00}:{2:00}", static_cast<int>(left.totalHours()),
                                         left.minutes(), left.seconds())
                         : LocalizedText("사건 원정"));
}

// Called each second.
void PanelInstanceLobby::Tick() {
    // The clocks run on whichever page is open. The rest concerns a chosen limited instance whose
    // time has run out: the player is told, and the page is drawn anew with another choice.
    ShowTimes();
    if (m_place.Mode != EventType::Limited || m_place.InstanceId < 1 || InstancePages::IsThere(m_place))
        return;
    // The row may be missing; the general message is used then.
    const Instance* const gone = Rows<Instance>()[m_place.InstanceId];
    const bool isPedlar = gone && gone->type == PedlarStateManager::PEDLAR_INSTANCE_TYPE;
    PanelPopupCenterText::Show(isPedlar ? "보부상 출현 시간이 종료되었습니다." : "입장 할 수 없습니다.", 1);
    UpdateUI();
}
// Two clocks: the subscription's bonus, and the time until the next day.
void PanelInstanceLobby::ShowTimes() const {
    const UserSubScriptions& subscriptions = *Mine().subScriptions;
    // The bonus is a factor, so 1 means that there is none and the notice is hidden.
    const bool hasBonus = subscriptions.GetInstanceBonus(m_place.Mode) > 1;
    Util::SetObjectVisible(Part("Notice"), hasBonus);
    if (hasBonus)
        Util::SetUILabel(
            Part("Notice/RemainTime"),
            {"남은 시간 : {0}",
             Util::GetRemainingTime(subscriptions.RemainTime(EnumData::SubScriptionType::Instance_31), 2)});
    // Rows are made by ShowCategories, so those that don't exist yet are passed over.
    if (Part("Categories")->IsActive())
        for (const SpecialInstance& category : Rows<SpecialInstance>())
            if (const engine::Object* const row = Part("Categories/Grid")->Find(std::to_string(category.id)))
                Util::SetUILabel(row->Find("Time"), InstancePages::TimeText(category));
    engine::Object* const expedition = Part("BottomButtons/Btn_EventAllAutoClear");
    // The button belongs to the normal pages and also needs the option to be enabled. Its label is
    // written below even while it is hidden.
    Util::SetObjectVisible(
        expedition, m_place.Mode == EventType::Normal && UserOptions::instance().instanceExpeditionEnabled);
    ShowTimeOfExpedition(expedition);
}

void PanelInstanceLobby::ShowCategories() {
    engine::Object* const grid = Part("Categories/Grid");
    const auto& categories = Rows<SpecialInstance>();
    // A category that isn't in the table, as may be the case at first, is replaced by the table's
    // first one. The table must therefore have at least one row.
    if (!categories[m_category]) m_category = categories.begin()->id;
    for (const SpecialInstance& category : categories) {
        const std::string name = std::to_string(category.id);
        engine::Object* row = grid->Find(name);
        // A row is made once, named after its category, and found by that name at later calls. The
        // click handler is attached here for that reason: outside this block each redraw would add
        // to it or set it again.
        if (!row) {
            row = Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/Instances/Category"), grid,
                                      {.targetName = name});
            if (!row) return;
            // The id is captured by value, because the handler runs long after the loop.
            Util::SetButtonClick(row, {this, [this, id = category.id] {
                                           m_category = id;
                                           UpdateUI();
                                       }});
        }
        const LocalizedText entrance = InstancePages::EntranceText(category);
        Util::SetUILabel(row->Find("Title"), category.name);
        Util::SetUILabel(row->Find("Try"), entrance);
        // The picture comes from the grounds of the map, where the category's own is named by its
        // id.
        const auto* const ground =
            Util::GetSpecificComponent<engine::TextureView>(Part("Map/Pictures"), name);
        Util::SetUITexture(row->Find("Picture"), ground ? ground->texture() : nullptr);
        Util::SetObjectVisible(row->Find("Selected"), category.id == m_category);
        // What follows fills the panel on the right, which belongs to the marked category alone.
        if (category.id != m_category) continue;
        Information()->Show(category, entrance);
        Util::SetUITexture(Part("Right/InfoListEvent/Picture"), ground ? ground->texture() : nullptr);
    }
    // Arranges the grid after the loop, when new rows are in it.
    if (auto* const layout = grid->Get<engine::Grid>()) layout->Reposition();
}

// Draws the page that InstancePages makes of m_place: title, ground, arrows and slots. It ends
// with Select, so the information panel always fits the page.
void PanelInstanceLobby::ShowPage() {
    const InstancePage page = InstancePages::Get(m_place);
    Util::SetUILabel(Part("Map/Title/Name"), page.title);
    Util::SetUILabel(Part("Map/Title/LV_Value"), page.levels);
    ForChildren(Part("Map/Pictures"),
                [&](engine::Object& picture) { picture.SetActive(picture.name() == page.picture); });
    // An empty name means that there is no neighbour on that side, and its arrow is hidden.
    for (const auto& [button, name] : {std::pair("LButton", page.previous), {"RButton", page.next}}) {
        Util::SetObjectVisible(Part("Map/StateMoveButton")->Find(button), !name.empty());
        Util::SetUILabel(Part("Map/StateMoveButton")->Find(Format("{0}/Name", button)), name);
    }
    // A page without a next one has no others to list, so the list's button goes as well.
    Util::SetObjectVisible(Part("Map/Btn_List"), !page.next.empty());

    // Instances whose place lies outside the picture aren't shown.
    std::vector<const Instance*> seen;
    std::ranges::copy_if(page.instances, std::back_inserter(seen), [](const Instance* row) {
        return row->x >= 0 && row->x <= 850 && row->y >= 0 && row->y <= 500;
    });
    // Slots stay for the life of the hall, named by instance id. They are all switched off first,
    // then those of this page are switched on again or made, so slots of earlier pages remain
    // hidden but ready.
    engine::Object* const slots = Part("Map/Slots");
    ForChildren(slots, [](engine::Object& slot) { slot.SetActive(false); });
    for (const Instance* const row : seen) {
        const std::string name = std::to_string(row->id);
        engine::Object* slot = slots->Find(name);
        if (!slot) {
            slot = Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/Instances/Slot"), slots,
                                       {.targetName = name});
            if (!slot) return;
            // The handler keeps the pointer to the table's row. It stays right when the slot is
            // reused, because the slot's name binds it to that one instance.
            Util::SetButtonClick(slot, {this, [this, row] { Select(row); }});
        }
        slot->SetActive(true);
        // The table counts from the upper left corner with y downwards, the hall from a centre
        // with y upwards. So 0, 0 becomes -640, 230, and 850, 500 becomes 210, -270.
        slot->SetLocalPosition({static_cast<float>(row->x - 640), static_cast<float>(230 - row->y)});
        ShowSlot(*slot, *row);
    }
    // Done after the slots exist, since Select marks one of them. The choice is made among the
    // visible instances, so one without a slot isn't offered.
    Select(InstancePages::Choose(m_place, seen));
}

void PanelInstanceLobby::ShowSlot(engine::Object& slot, const Instance& row) const {
    // Null when the player has no record of the instance; the tests below allow for it.
    const UserInstance* const record = (*Mine().instances)[row.id].get();
    const bool isNormal = EventType{row.eventType} == EventType::Normal;
    const bool isOpen = InstanceInformation::WhyClosed(row).IsEmpty();
    // Instances that were cleared before the province was lost count as open again.
    const auto& state = (*Mine().states)[row.state];
    // Also true for a province that was never conquered or has no record. Other kinds of instances
    // don't depend on a province.
    const bool isLost = isNormal && (!state || !state->isConquered);
    // In a province that isn't held, a clear counts just for the day on which it was played, by
    // GMT date: one from yesterday shows as open again, one from today still as cleared.
    const bool isCleared =
        record && record->IsCleared() &&
        (!isLost || Util::GetGMTTime(record->lastPlay).date() == Util::GetGMTTime(ServerTime::Now()).date());
    constexpr engine::Color white, grey{0.6f, 0.6f, 0.6f};
    Util::SetUILabel(slot.Find("Name"), isOpen ? white : grey, row.name);
    // A closed instance is dimmed, except when it is cleared in a province that is held or isn't
    // normal and is cleared: there the clear mark says enough.
    Util::SetObjectVisible(slot.Find("Dim"), !isOpen && (isLost || !isCleared));
    Util::SetObjectVisible(slot.Find("Clear"), isCleared);

    // majorReward below 10 is a kind of reward, otherwise an Items id.
    const bool hasMark = row.majorReward > 0 && row.majorReward < 10;
    // A reward of 3 shows EventIcon3; 0 and item ids show the attack icon.
    Util::SetUISprite(slot.Find("EventType"), hasMark ? Format("EventIcon{0}", row.majorReward) : "attack");
    const Item* const reward = Rows<Item>()[row.majorReward];
    Util::SetObjectVisible(slot.Find("RewardType"), reward != nullptr);
    if (reward) Util::SetUITexture(slot.Find("RewardType"), SpritesLib::GetItemTexture(reward));
    // Normal instances show the stamps earned so far, none without a record; the others show their
    // difficulty as stars.
    const int marks = isNormal ? record ? record->stamp : 0 : row.difficulty;
    Util::SetObjectVisible(slot.Find("Stamp"), isNormal);
    Util::SetObjectVisible(slot.Find("Star"), !isNormal);
    // Both rows of marks are set and the one that doesn't apply is hidden as a whole above. With 2
    // marks, the first two are lit and the rest are not.
    for (int i = 0; i < ClientConst::MAX_DIFFICULTY; ++i) {
        Util::SetObjectVisible(slot.Find(Format("Stamp/{0}/Get", i + 1)), i < marks);
        Util::SetObjectVisible(slot.Find(Format("Star/{0}", i + 1)), i < marks);
    }
}

// The one place where a choice is drawn, be it by a tap or after a page was built. It keeps
// m_place, the mark on the slots and the information panel in step; null clears the choice in all
// three.
void PanelInstanceLobby::Select(const Instance* instance) {
    m_place.InstanceId = instance ? instance->id : -1;
    const std::string name = instance ? std::to_string(instance->id) : "";
    ForChildren(Part("Map/Slots"), [&](const engine::Object& slot) {
        Util::SetObjectVisible(slot.Find("Select"), slot.name() == name);
    });
    Information()->Show(instance);
}
