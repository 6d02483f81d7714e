// Gifts for coming during an event: one a day, as long as it lasts.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

struct DailyGift;
struct EventDailyGift;

// "EventGift"
class PanelEventAttendance : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }

    static const EventDailyGift* GetAvailableEventInfo();  // that goes on now; none when there is none
    static const DailyGift* GetAvailableDailyGift(int eventId, int day);
    static engine::Routine CheckEventAttendance();  // takes what is due today
    static PanelEventAttendance* ShowEventAttendGiftPanel(const EventDailyGift& event);

private:
    void UpdateUi(const EventDailyGift& event);
    void ClosePanelImpl() override;
};

// "PopupEventDailyGift"
class PopupEventDailygift : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void ShowPopup();
};

// A button that is there while an event is.
class EventDailyGiftIcon : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void ShowIcon();
    void ShowEventAttendance();
};
