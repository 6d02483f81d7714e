// What the rest of the game asks of the event scripts that are running. The scene's script engine keeps it.
#pragma once

#include <string>

#include "core/enums/sides.h"
#include "engine/objects/callback.h"

class UnitData;

struct RunningScript {
    // The one that leads the battle or the story: while it runs, the battle waits.
    bool isRunningMain = false;
    bool isTutorialRunning = false;  // one that teaches, while the player plays
    bool isHelpRunning = false;      // one that explains a screen: the others wait
    bool isRunning = false;          // any of them

    // The weather of the next turn, if a script wants one.
    Zorvik::Weather nextWeather = Zorvik::Weather::random;
    bool isTutorial = false;  // it teaches the battle itself, which waits for what the player is told to do
    bool isMenuOn = false;    // it shows a menu of its own
    std::string uiCompStatus =
        {};  // which buttons of the battle such a script leaves: a UIComponents::UIStateByCF

    bool isBattleStart = false;  // it has let the battle begin
    // What it asks of the player, in the player's language.
    std::string winCondition = {}, loseCondition = {};

    std::string place = {};  // where the story is, as its title bar says

    bool isAutoProcess = false;         // the player lets it go on without taps …
    bool isFastForwardProcess = false;  // … or hurries through it, or it skips what was played before
    bool isAuto() const { return isAutoProcess || isFastForwardProcess; }
    engine::Event<bool> OnSkip = {};  // told whenever the player begins to hurry, or stops

    // What scripts answer: the unit that the player has selected, and the one that has acted last.
    engine::Ref<UnitData> lastSelectedUnit = {}, lastActUnit = {};
    bool battleReady = false;  // the player sends the chosen heroes into battle
    // Where to go when the script ends, for whoever asks for it while it runs.
    std::string nextSceneName = {};
    bool nextSceneAutoDestroy = false;
};

inline RunningScript runningScript;
