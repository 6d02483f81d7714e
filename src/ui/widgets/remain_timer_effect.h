// A time in minutes and seconds that runs out: red and flickering in the last minute, with an alarm in the
// last seconds. The component stands beside its label, and beside the AudioSource of the alarm if there is
// one.
#pragma once

#include "engine/objects/callback.h"
#include "engine/objects/object.h"

class RemainTimerEffect : public engine::Component {
public:
    void UpdateTime(int remainSec);     // call it each second
    engine::Callback<void()> OnTimeUp;  // called once

private:
    void Flicker();

    bool m_flickerStarted = false;
};
