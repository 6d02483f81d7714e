#include "commerce/time_boxes/time_box_button.h"

#include "core/central_timer.h"
#include "core/texts/format.h"
#include "engine/widgets/grid.h"
#include "player/goods/user_time_boxes.h"
#include "player/my_user_data.h"
#include "ui/widget_util.h"

COMPONENT(TimeBoxButton)

void TimeBoxButton::Describe(engine::ComponentClass& type) {
    type.Field("tab", &TimeBoxButton::m_tab);
    type.Field("hidesWithoutBox", &TimeBoxButton::m_hidesWithoutBox);
    type.Operation("Open", &TimeBoxButton::Open);
}

void TimeBoxButton::OnStarted() {
    CentralTimer::instance().AddTimer(1, {this, &TimeBoxButton::UpdateAlarmAndLabel});
    UpdateAlarmAndLabel();
}

void TimeBoxButton::UpdateAlarmAndLabel() {
    const std::optional<TimeSpan> left = Mine().userTimeBoxes->GetShortestRemainTime(false);
    if (const bool isShown = left || !m_hidesWithoutBox; isShown != object().IsActiveSelf()) {
        object().SetActive(isShown);
        engine::Object* const parent = object().parent();
        if (auto* const grid = parent ? parent->Get<engine::Grid>() : nullptr) grid->Reposition();
    }
    const bool canOpen = left && *left <= TimeSpan();
    Util::SetObjectVisible(object().Find("newtag"), canOpen);
    if (!left || canOpen) return Util::SetUILabel(object().Find("Name"), canOpen ? "수령가능" : "상자없음");
    const auto seconds = static_cast<int>(left->totalSeconds());
    Util::SetUILabel(object().Find("Name"),
                     Format("{0:D02}:{1:D02}:{2:D02}", seconds / 3600, seconds / 60 % 60, seconds % 60));
}
