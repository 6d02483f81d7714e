// Leads to the player's time boxes, and counts down to the next one that opens. On the world map it is there
// only when one waits.
#pragma once

#include "commerce/time_boxes/popup_time_box.h"

class TimeBoxButton : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void OnStarted() override;

private:
    void UpdateAlarmAndLabel();
    void Open() { PopupTimeBox::ShowUI(m_tab); }

    PopupTimeBox::TabMode m_tab = PopupTimeBox::TabMode::Common;
    bool m_hidesWithoutBox = false;
};
