/*
 * Finds the event that is going on, takes its gift of the day from the server and shows the
 * event's calendar. Progress is the pair eventAttendId and eventAttendSeq in Mine().info, and the
 * next gift is the one for the day after that count. CheckEventAttendance sends the request and
 * then opens the calendar followed by the popup with the gift, both of which read the updated
 * progress. The icon looks at the same data on a timer and leads to the calendar when it is
 * pressed.
 */
#include "commerce/attendance/event_attendance.h"

#include "core/build.h"
#include "core/central_timer.h"
#include "core/game_time.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/time_texts.h"
#include "data/tables/rewards.h"
#include "engine/widgets/grid.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "ui/celebrations/pending_effect_manager.h"
#include "ui/construction.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/daily_gift_list_item.h"

COMPONENT(PanelEventAttendance)
COMPONENT(PopupEventDailygift)
COMPONENT(EventDailyGiftIcon)

static int DaysAttended(const EventDailyGift& event) {
    // The saved count belongs to one event. A player with 5 days in event 4 has 0 days in event 5
    // and so begins with the gift of day 1.
    return Mine().info->eventAttendId == event.id ? Mine().info->eventAttendSeq : 0;
}

// ---- The gift that is due

const EventDailyGift* PanelEventAttendance::GetAvailableEventInfo() {
    const DateTime now = ServerTime::Now().ToUniversalTime();
    // If events overlap, the first matching row of the table wins. The result is null when no
    // event is open for the player's country.
    return Rows<EventDailyGift>().First([&](const EventDailyGift& event) {
        return Util::OpenedContentByCountryCode(event.country) && now > Util::GetDateTime(event.startdate) &&
               now < Util::GetDateTime(event.enddate);
    });
}
const DailyGift* PanelEventAttendance::GetAvailableDailyGift(int eventId, int day) {
    // There is no row after the last day of an event, and callers take the null as the sign that
    // all its gifts have been received.
    return Rows<DailyGift>().First(
        [=](const DailyGift& gift) { return gift.eventdailygift == eventId && gift.day == day; });
}

bool PanelEventAttendance::IsGiftDue() {
    const EventDailyGift* const event = GetAvailableEventInfo();
    // Three things must hold: an event is going on, a day has passed since the last gift, and
    // there is a gift left. After 7 days of an event with 7 gifts, day 8 has no row and nothing is
    // due, even if the event lasts longer.
    return event && ServerTime::Now().ToUniversalTime() >= Mine().info->eventAttendDateAdd1Day() &&
           GetAvailableDailyGift(event->id, DaysAttended(*event) + 1);
}

engine::Routine PanelEventAttendance::CheckEventAttendance() {
    const EventDailyGift* const event = GetAvailableEventInfo();
    // IsGiftDue is false without an event, so the pointer needs no check of its own further down.
    // It is taken before the request, so the calendar shows the event that the gift was due for.
    if (!IsGiftDue()) co_return;
    const Reply reply = co_await HttpRequest::SendAndWait("/user/getEventAttendReward", {});
    if (!reply.success()) co_return;
    ShowEventAttendGiftPanel(*event);
    PopupEventDailygift::ShowPopup();
}

// ---- The calendar of the event

PanelEventAttendance* PanelEventAttendance::ShowEventAttendGiftPanel(const EventDailyGift& event) {
    auto* const panel = Util::InstantiateOnUIRoot<PanelEventAttendance>(PrefabsLib::eventAttendPanel(),
                                                                        {.targetName = "EventGift"});
    if (!panel) return nullptr;
    // The cells are made before the panel is shown, so it opens with its contents in place.
    panel->UpdateUi(event);
    panel->ShowPanel();
    return panel;
}
void PanelEventAttendance::ClosePanelImpl() { PendingEffectManager::instance().CallEffect(); }

void PanelEventAttendance::UpdateUi(const EventDailyGift& event) {
    Util::SetUILabel(object().Find("Title/Label"), event.title);
    const auto start = DateTime::Parse(event.startdate), end = DateTime::Parse(event.enddate);
    // The period is shown only if both dates can be read and lie no more than longestCountdown
    // days apart. Otherwise the event's own description takes its place.
    const bool hasEnd = start && end && (*end - *start).days() <= Util::longestCountdown;
    Util::SetUILabel(object().Find("Term"),
                     hasEnd ? LocalizedText("{0}", Util::GetEventPeriod(*start, *end)) : event.desc);
    engine::Object* const grid = object().Find("Grid");
    if (!grid) return;
    // Cells are only added here, in the order of the table, so the grid has to be empty at the
    // start.
    for (const DailyGift& gift : Rows<DailyGift>()) {
        if (gift.giftType != ToInt(EnumData::AttendType::EventAttend) || gift.eventdailygift != event.id)
            continue;
        engine::Object* const cell = Util::InstantiateOn(PrefabsLib::eventAttendListItem(), grid);
        if (!cell) break;
        cell->Get<DailyGiftListItem>()->SetDailyGift(gift.id);
        Util::SetObjectVisible(cell->Find("BgSpecial"), gift.eventgiftgrade == 1);
        // Ticks each day up to the count: after 3 days the cells of days 1, 2 and 3 are ticked.
        Util::SetObjectVisible(cell->Find("DailyCheck"), DaysAttended(event) >= gift.day);
    }
    grid->Get<engine::Grid>()->Reposition();
    // A short event leaves room for its picture.
    const bool isShort = grid->childCount() <= 7;
    Util::SetObjectVisible(object().Find("Banner"), isShort);
    if (!isShort) return;
    // Fewer cells are drawn larger: 7 keep their size, 6 grow to about 1.17, and 5 would reach 1.4
    // but stop at 1.3. An empty grid counts as one cell, which avoids a division by zero.
    const float size = std::min(1.3f, 7.0f / static_cast<float>(std::max(grid->childCount(), 1)));
    grid->SetLocalPosition({0, -146, 0});
    grid->SetLocalScale({size, size});
}

// ---- PopupEventDailygift

void PopupEventDailygift::ShowPopup() {
    const EventDailyGift* const event = Rows<EventDailyGift>()[Mine().info->eventAttendId];
    // The count is used without adding 1, unlike in IsGiftDue, because the reply has already
    // counted today. The popup must therefore not be shown before the request has succeeded.
    const DailyGift* const gift =
        PanelEventAttendance::GetAvailableDailyGift(Mine().info->eventAttendId, Mine().info->eventAttendSeq);
    auto* const popup = event && gift
                            ? Util::InstantiateOnUIRoot<PopupEventDailygift>(PrefabsLib::eventAttendPopup())
                            : nullptr;
    if (!popup) return;
    Util::SetUILabel(popup->object().Find("Talk"), event->desc);
    Util::SetUILabel(popup->object().Find("Label"), {"{0}일차 출석 보상을 획득하셨습니다.", gift->day});
    if (const engine::Object* const place = popup->object().Find("Gift"))
        place->Get<DailyGiftListItem>()->SetDailyGift(gift->id);
    popup->ShowPanel();
}

// ---- The button

void EventDailyGiftIcon::Describe(engine::ComponentClass& type) {
    type.Operation("ShowEventAttendance", &EventDailyGiftIcon::ShowEventAttendance);
}
void EventDailyGiftIcon::OnCreated() {
    ShowIcon();
    // ShowIcon can switch off the icon's own object, so the repeated check comes from the central
    // timer, which can switch it on again when an event begins.
    CentralTimer::instance().AddTimer(30, {this, &EventDailyGiftIcon::ShowIcon});
}
void EventDailyGiftIcon::OnDestroyed() {
    // Must name the same object and method as AddTimer, or the timer would go on calling an icon
    // that is gone.
    CentralTimer::instance().RemoveTimer({this, &EventDailyGiftIcon::ShowIcon});
}
void EventDailyGiftIcon::ShowIcon() {
    const EventDailyGift* const event = PanelEventAttendance::GetAvailableEventInfo();
    // This does not ask whether the gift is due now. After today's gift the icon stays as long as
    // there is one for a later day.
    object().SetActive(event &&
                       PanelEventAttendance::GetAvailableDailyGift(event->id, DaysAttended(*event) + 1));
}
// The button takes today's gift when it is due, as the client may be open since yesterday.
static engine::Routine ShowCalendar() {
    // Remembered because CheckEventAttendance opens the calendar itself when it succeeds. If the
    // gift was due and no longer is, the calendar is already there. If it is still due, the
    // request failed and the calendar is opened here.
    const bool wasDue = PanelEventAttendance::IsGiftDue();
    if (wasDue) co_await PanelEventAttendance::CheckEventAttendance();
    // Looked up again, as the event may have ended during the request.
    const EventDailyGift* const event = PanelEventAttendance::GetAvailableEventInfo();
    if (event && (!wasDue || PanelEventAttendance::IsGiftDue()))
        PanelEventAttendance::ShowEventAttendGiftPanel(*event);
}
// UIComponents runs the routine, so that it does not depend on the icon, which may be hidden while
// the request is under way.
void EventDailyGiftIcon::ShowEventAttendance() { UIComponents::instance().StartRoutine(ShowCalendar()); }
