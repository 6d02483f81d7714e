// Gifts for coming during an event: one a day, as long as it lasts.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

struct DailyGift;
struct EventDailyGift;

// PanelEventAttendance's object is called "EventGift".
class PanelEventAttendance : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }

    static const EventDailyGift* GetAvailableEventInfo();  // the event that goes on now, or none
    static const DailyGift* GetAvailableDailyGift(int eventId, int day);
    static bool IsGiftDue();
    static engine::Routine CheckEventAttendance();  // takes today's gift if it is due
    static PanelEventAttendance* ShowEventAttendGiftPanel(const EventDailyGift& event);

private:
    void UpdateUi(const EventDailyGift& event);
    void ClosePanelImpl() override;
};

// PopupEventDailygift's object is called "PopupEventDailyGift".
class PopupEventDailygift : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void ShowPopup();
};

// The icon is only shown while an event goes on that has more gifts for the player.
class EventDailyGiftIcon : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void ShowIcon();
    void ShowEventAttendance();
};
