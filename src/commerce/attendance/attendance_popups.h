// The daily gifts for coming, and the question about missed days.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

// PopupAttendance's object is called "PopupDailyGift".
class PopupAttendance : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    // The routine ends when the player has closed the popup and decided about missed days.
    static engine::Routine ShowTodaysGift();

private:
    void ShowPanelImpl() override;
    void UpdateAddtionalReward() const;
};

// PopupSpecialAttendance tells of the gifts for those who are new or back. Its object is called
// "PopupSpecialDailyGift".
class PopupSpecialAttendance : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static engine::Routine ShowTodaysGift();

private:
    void ShowPanelImpl() override;
};

namespace AttendanceRepair {

// Ask offers to make up for the missed days or to begin the count anew. It ends once one of them is done, or
// refused, or left for later with the back key.
engine::Routine Ask();

}  // namespace AttendanceRepair
