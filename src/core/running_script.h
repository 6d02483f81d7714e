// What the rest of the game asks of the event script that is running. The scene's script engine keeps it.
#pragma once

#include <string>

#include "core/enums/sides.h"
#include "engine/callback.h"

struct RunningScript {
    bool isRunning = false;
    bool isRunningMain = false;  // it has taken over: the battle waits
    // The weather of the next turn, if it wants one.
    Zorvik::Weather nextWeather = Zorvik::Weather::random;
    bool isTutorial = false;  // one that teaches, while the player plays
    bool isMenuOn = false;    // it shows a menu of its own
    std::string uiCompStatus =
        {};  // which buttons of the battle such a script leaves: a UIComponents::UIStateByCF

    bool isAutoProcess = false;         // the player lets it go on without taps …
    bool isFastForwardProcess = false;  // … or hurries through it, or it skips what was played before
    bool isAuto() const { return isAutoProcess || isFastForwardProcess; }
    engine::Event<bool> OnSkip = {};  // the player begins to hurry, or stops
};

inline RunningScript runningScript;
