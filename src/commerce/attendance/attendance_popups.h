// What the player gets for coming today, and the question about days that were missed.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

// "PopupDailyGift"
class PopupAttendance : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    // Until the player has closed it, and decided about missed days.
    static engine::Routine ShowTodaysGift();

private:
    void ShowPanelImpl() override;
    void UpdateAddtionalReward() const;
};

// "PopupSpecialDailyGift": for those who are new, or back.
class PopupSpecialAttendance : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static engine::Routine ShowTodaysGift();

private:
    void ShowPanelImpl() override;
};

namespace AttendanceRepair {

// Makes up for the missed days, or lets the count begin anew; goes on once one of them is done.
engine::Routine Ask();

}  // namespace AttendanceRepair
