// Gifts for days on which the player comes: the calendar, one for those who are new or back, and milestones
// of days in a row. Days that were missed can be made up for with gold.
#pragma once

#include "engine/widgets/button.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

struct DailyGift;
class ZorvikButton;

// PanelAttendance's object is called "DailyGift".
class PanelAttendance : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }

    // CheckToday takes today's gift if it is due, and asks about missed days.
    static engine::Routine CheckToday();
    // ShowByUser takes today's gifts first when they are due, as the client may be open since yesterday.
    static void ShowByUser();

    static bool CheckDaily();  // whether the last gift was taken before today
    // whether the last gift was taken so long ago that the player is welcomed back
    static bool CheckReturnUser();
    static bool CheckAbsenceDays() { return GetMissedDays() > 0; }
    static bool HasMilestone();  // whether the gift of a milestone can be taken
    static int GetMissedDays();  // days without a visit, which break the days in a row

    void OnCreated() override;
    void OnDestroyed() override;
    void OnUpdate() override;

private:
    static PanelAttendance* Open();
    static engine::Routine TakeTodaysGift();
    static engine::Routine ShowWithGifts();
    void SelectTab(const char* name);
    void OnTabChanged(ZorvikButton& button);
    void UpdateUI() { m_isOld = true; }
    void ShowCalendar(int giftType, int attendedDays) const;
    void ShowMilestones() const;
    void ClosePanelImpl() override;

    std::string m_tab = "BtnNormal";
    bool m_isOld = true;
};

// A milestone of days in a row, whose gift is taken by hand.
class ConsecutiveAttendanceListItem : public UIReuseScrollViewCell<const DailyGift*> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const DailyGift* const& gift) override;

    static bool isRecieved(const DailyGift& gift);
    static bool canGiveReward(const DailyGift& gift);
    // Shows the milestone's gold as a picture with the amount; hides the place when there is no gold.
    static bool ShowGold(engine::Object* place, const DailyGift& gift);

private:
    void OnClickGetReward();
    const DailyGift* m_gift = nullptr;
};

// The gifts of seven days in a row, which begin anew after the seventh.
class PanelContinuousAttendance : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void UpdateUI();
};
