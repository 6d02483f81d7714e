/*
 * Drives a panel that shows one instance or a whole category, and its buttons. Both Show() methods
 * switch the parts with ShowGroups() and fill them; m_instance is set for an instance and null for
 * a category or a hidden panel, which leaves the buttons for fighting and clearing without effect.
 * WhyClosed() decides whether an instance can be played: an empty text means yes. Show() uses it
 * to dim buttons, and IsOpen() asks it again at the tap, so a change since the panel was filled is
 * noticed.
 */
#include "modes/instances/instance_information.h"

#include "core/game_time.h"
#include "core/texts/time_texts.h"
#include "data/tables/battle_maps.h"
#include "data/tables/instances.h"
#include "engine/widgets/grid.h"
#include "modes/instances/instance_details.h"
#include "modes/instances/instance_pages.h"
#include "modes/instances/instance_run_popups.h"
#include "modes/pedlar_state_manager.h"
#include "net/server_time.h"
#include "player/land/user_states.h"
#include "player/missions/user_instance_expedition.h"
#include "player/missions/user_instances.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"
#include "world/map/world_map_instance.h"

COMPONENT(InstanceInformation)

using EnumData::EventType;

void InstanceInformation::Describe(engine::ComponentClass& type) {
    type.Operation("Fight", &InstanceInformation::Fight);
    type.Operation("Clear", &InstanceInformation::Clear);
    type.Operation("ClearAll", &InstanceInformation::ClearAll);
    type.Operation("Enter", &InstanceInformation::Enter);
    type.Operation("Repeat", &InstanceInformation::Repeat);
}

// While an expedition is out, instances of the Normal event type are left to it; other types
// aren't affected.
static bool IsLeftToExpedition(const Instance& row) {
    return EventType{row.eventType} == EventType::Normal && InstanceInformation::IsExpeditionOut();
}
// The pointer is empty when the player has no record of the instance; callers test it or rely on
// WhyClosed().
static const std::shared_ptr<UserInstance>& RecordOf(const Instance& row) {
    return (*Mine().instances)[row.id];
}

// ---- The description

void InstanceInformation::ShowGroups(bool isCategory) const {
    for (const char* const part :
         {"AutoClear", "AutoClearState", "InfoListEvent/LV_Value", "InfoListEvent/Scroll View/Table/Timebg",
          "InfoListEvent/Scroll View/Table/Day", "InfoListEvent/Scroll View/Table/Rankbg",
          "BottomBtn/BtnGoBattle", "BottomBtn/BtnAutoClear", "BottomBtn/BtnAutoClearState"})
        Util::SetObjectVisible(object().Find(part), !isCategory);
    // Hidden in both cases; Show() turns it on again for an instance that can be repeated, so it
    // has to run ShowGroups() first.
    Util::SetObjectVisible(object().Find("BottomBtn/BtnGoBattleRepeat"), false);
    if (isCategory) Util::SetObjectVisible(object().Find("Closed"), false);
    for (const char* const part : {"InfoListEvent/Try", "InfoListEvent/Picture", "BottomBtn/BtnEnter"})
        Util::SetObjectVisible(object().Find(part), isCategory);
}

void InstanceInformation::Show(const Instance* instance) {
    m_instance = instance;
    object().SetActive(instance != nullptr);
    if (!instance) return;
    ShowGroups(false);
    const UserInstance* const record = RecordOf(*instance).get();
    const engine::Object* const list = object().Find("InfoListEvent");
    const auto& state = (*Mine().states)[instance->state];
    // An instance with state 0 belongs to no state and needs no conquest.
    const bool isUnited = instance->state == 0 || (state && state->isConquered);
    InstanceDetails::Show(*list, *instance, record, isUnited ? LocalizedText() : "주 통일");
    InstanceDetails::ShowStamps(object(), *instance, record);
    const LocalizedText whyClosed = WhyClosed(*instance);
    // A cleared instance isn't barred although WhyClosed() gives a reason: ShowStamps() has
    // already marked it as done.
    const bool isBarred = !whyClosed.IsEmpty() && !(record && record->IsCleared());
    Util::SetObjectVisible(object().Find("AutoClearState"), !isBarred);
    Util::SetObjectVisible(object().Find("Closed"), isBarred);
    Util::SetUILabel(object().Find("Closed"), whyClosed);
    const BattleMap* const map = Rows<BattleMap>()[instance->battlemap];
    Util::SetUILabel(list->Find("LV_Value"),
                     map ? LocalizedText("LV.{0}~{1}", map->minLv, map->maxLv) : LocalizedText());

    const bool canRepeat = instance->canRepeat == 1;
    Util::SetObjectVisible(object().Find("BottomBtn/BtnGoBattleRepeat"), canRepeat);
    Util::SetObjectVisible(object().Find("BottomBtn/BtnAutoClear"), !canRepeat);
    Util::SetObjectVisible(object().Find("BottomBtn/BtnAutoClearState"), !canRepeat);

    // The dimmed buttons say why when they are tapped.
    constexpr engine::Color white, grey{0.5f, 0.5f, 0.5f};
    const bool isOpen = whyClosed.IsEmpty();
    // isOpen implies a record, since WhyClosed() is empty only for an active one; that is why the
    // clear button can use it untested. The button for the whole group doesn't depend on isOpen:
    // others may be left when this one is done.
    for (const auto& [button, canDo] :
         {std::pair("BtnGoBattle", isOpen),
          {"BtnGoBattleRepeat", isOpen},
          {"BtnAutoClear", isOpen && record->IsAbleAutoClear()},
          {"BtnAutoClearState", !IsLeftToExpedition(*instance) && AutoClear::CanClearAllLike(*instance)}}) {
        engine::Object* const shown = object().Find(Format("BottomBtn/{0}", button));
        Util::SetUISpriteColor(shown, canDo ? white : grey);
        if (shown) Util::SetLabelColor(shown->Find("Label"), canDo ? white : grey);
    }
}

void InstanceInformation::Show(const SpecialInstance& category, const LocalizedText& entrance) {
    // Without an instance IsOpen() is false and ClearAll() returns, so nothing starts for the one
    // shown before.
    m_instance = nullptr;
    object().SetActive(true);
    ShowGroups(true);
    const engine::Object* const list = object().Find("InfoListEvent");
    Util::SetUILabel(list->Find("Title"), category.name);
    Util::SetUILabel(list->Find("Try"), entrance);
    Util::SetUILabel(list->Find("Scroll View/Table/Label"), category.typeDesc);
    Util::SetObjectVisible(list->Find("Scroll View/Table/ItemList"), false);
    if (auto* const layout = list->Find("Scroll View/Table")->Get<engine::Table>()) layout->Reposition();
    InstanceDetails::ResetScroll(list->Find("Scroll View"));
}

// ---- Buttons

bool InstanceInformation::IsExpeditionOut() {
    using enum EnumData::ExpeditionStateType;
    // A finished expedition counts as out until its reward is taken.
    const auto state = Mine().instanceExpedition->GetExpeditionStateType();
    return state == Expedition || state == CompleteNotReward;
}

LocalizedText InstanceInformation::WhyClosed(const Instance& instance) {
    const MyUserData& mine = Mine();
    if (IsLeftToExpedition(instance)) return "지금은 수행할 수 없습니다.";
    if (instance.state != 0)
        if (const auto& state = (*mine.states)[instance.state]; !state || !state->isConquered)
            return "통일한 주의 사건만 수행할 수 있습니다.";
    if (mine.info->level() < instance.minRank)
        return {"군주 랭크 {0} 부터 수행 가능합니다.", instance.minRank};

    constexpr const char* doneToday = "오늘은 더 이상 수행할 수 없습니다.";
    // The record speaks first: expired, cleared, then active, which is the one way to an empty
    // text. An inactive record falls through to the weekday tests.
    if (const auto& record = RecordOf(instance)) {
        if (record->isExpired())
            return instance.type == PedlarStateManager::PEDLAR_INSTANCE_TYPE
                       ? "보부상 출현 시간이 종료되었습니다."
                       : "입장 할 수 없습니다.";
        if (record->IsCleared()) return doneToday;
        if (record->active()) return {};
    }
    if (instance.specialType != InstancePages::weekdays) return "입장 할 수 없습니다.";
    const DayOfWeek today = Util::CalcDayOfWeek(ServerTime::Now());
    // Open by the weekday but without an active record: taken as used up for today.
    if (PermanentDataUtil::CheckInstanceWeekday(instance, today)) return doneToday;
    // The last open day of this week; when that has passed, of the next.
    DayOfWeek day = today;
    // Later finds overwrite earlier ones, and the days after today are searched last. On Wed (3),
    // with Mon, Tue and Fri open, day becomes Mon, Tue, then Fri; with only Mon and Tue it stays
    // Tue. If none is found it is still today.
    for (const auto& [from, end] : {std::pair(0, ToInt(today)), {ToInt(today) + 1, 7}})
        for (int i = from; i < end; ++i)
            if (PermanentDataUtil::CheckInstanceWeekday(instance, DayOfWeek{i})) day = DayOfWeek{i};
    if (day == today) return "입장 할 수 없습니다.";
    return {"[{0}]에 수행 가능한 사건입니다.", LocalizedText(Util::GetDayOfWeekFullString(day)).Build()};
}

bool InstanceInformation::IsOpen() const {
    if (!m_instance) return false;
    const LocalizedText why = WhyClosed(*m_instance);
    if (!why.IsEmpty()) PanelPopupCenterText::Show(why, 1);
    return why.IsEmpty();
}

void InstanceInformation::Fight() {
    if (!IsOpen()) return;
    // The copy keeps the record alive and at hand while onPlayed() runs, whatever that does to
    // m_instance.
    const auto instance = RecordOf(*m_instance);
    onPlayed(true);
    WorldMapInstance::EnterRenewalInstance(*instance);
}

void InstanceInformation::Repeat() {
    if (IsOpen()) PopupInstanceRun::Show(EnumData::AutoInstanceType::Consecutive, *m_instance);
}

void InstanceInformation::Clear() {
    // IsOpen() has made sure of a record. onPlayed(false) comes later, after the server cleared
    // the instance, and not at all if the player declines.
    if (IsOpen())
        AutoClear::Clear(RecordOf(*m_instance), {this, [this](const AutoClear::List&) { onPlayed(false); }});
}
void InstanceInformation::ClearAll() {
    if (!m_instance) return;
    // IsOpen() isn't used, because the rest of the group may be playable when this instance is
    // done. ClearAllLike() doesn't look at the expedition, so that is tested here.
    if (IsLeftToExpedition(*m_instance)) return PanelPopupCenterText::Show("지금은 수행할 수 없습니다.", 1);
    AutoClear::ClearAllLike(*m_instance, {this, [this](const AutoClear::List&) { onPlayed(false); }});
}
