// Minutes and seconds that run out: red and flickering in the last minute, with an alarm in the last seconds.
// Stands beside its label, and beside an AudioSource when there is an alarm.
#pragma once

#include "engine/objects/callback.h"
#include "engine/objects/object.h"

class RemainTimerEffect : public engine::Component {
public:
    void UpdateTime(int remainSec);     // whoever counts calls it at each second
    engine::Callback<void()> OnTimeUp;  // once

private:
    void Flicker();

    bool m_flickerStarted = false;
};
