/*
 * Labels the button with the time to the next box, and marks it when a box can be opened, on a
 * repeating timer.
 */
#include "commerce/time_boxes/time_box_button.h"

#include "core/central_timer.h"
#include "core/texts/format.h"
#include "player/goods/user_time_boxes.h"
#include "player/my_user_data.h"
#include "ui/widget_util.h"

COMPONENT(TimeBoxButton)

void TimeBoxButton::Describe(engine::ComponentClass& type) { type.Operation("Open", &TimeBoxButton::Open); }

void TimeBoxButton::OnCreated() {
    CentralTimer::instance().AddTimer(1, {this, &TimeBoxButton::UpdateAlarmAndLabel});
    // Fills the label now, without waiting for the timer.
    UpdateAlarmAndLabel();
}

void TimeBoxButton::UpdateAlarmAndLabel() {
    const std::optional<TimeSpan> left = Mine().userTimeBoxes->GetShortestRemainTime(true);
    const bool canOpen = left && *left <= TimeSpan();
    Util::SetObjectVisible(object().Find("newtag"), canOpen);
    if (!left || canOpen) return Util::SetUILabel(object().Find("Name"), canOpen ? "수령가능" : "상자없음");
    // Hours don't wrap into days: 3725 seconds give 01:02:05, and 90000 give 25:00:00.
    const auto seconds = static_cast<int>(left->totalSeconds());
    Util::SetUILabel(object().Find("Name"),
                     Format("{0:D02}:{1:D02}:{2:D02}", seconds / 3600, seconds / 60 % 60, seconds % 60));
}
