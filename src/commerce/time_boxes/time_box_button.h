// Leads to the player's time boxes, and counts down to the next one that opens.
#pragma once

#include "commerce/time_boxes/popup_time_box.h"

class TimeBoxButton : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void OnCreated() override;

private:
    void UpdateAlarmAndLabel();
    void Open() { PopupTimeBox::ShowUI(PopupTimeBox::TabMode::Common); }
};
