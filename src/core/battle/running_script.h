// The running event scripts, for the rest of the game. The scene's script engine keeps these values.
#pragma once

#include <string>

#include "core/enums/sides.h"
#include "engine/objects/callback.h"

class UnitData;

struct RunningScript {
    // The main script leads the battle or the story: the battle waits while it runs.
    bool isRunningMain = false;
    bool isTutorialRunning = false;  // a tutorial script runs beside the battle
    bool isHelpRunning = false;      // a script that explains a screen runs: the others wait
    bool isRunning = false;          // any script runs

    // The weather of the next turn, if a script wants one.
    Zorvik::Weather nextWeather = Zorvik::Weather::random;
    bool isTutorial = false;  // the script teaches the battle, which waits for what the player is told to do
    bool isMenuOn = false;    // the script shows a menu of its own
    std::string uiCompStatus =
        {};  // the battle's buttons that a teaching script leaves on: a UIComponents::UIStateByCF

    bool isBattleStart = false;  // the script has let the battle begin
    // The battle's conditions, in the player's language.
    std::string winCondition = {}, loseCondition = {};

    std::string place = {};  // the story's place, for its title bar

    bool isAutoProcess = false;  // scripts go on without taps
    // scripts are hurried: by the player, or to skip what was played before
    bool isFastForwardProcess = false;
    bool isAuto() const { return isAutoProcess || isFastForwardProcess; }
    engine::Event<bool> OnSkip = {};  // raised when the player begins to hurry, or stops

    // The unit that the player has selected, and the unit that has acted last: scripts ask for them.
    engine::Ref<UnitData> lastSelectedUnit = {}, lastActUnit = {};
    bool battleReady = false;  // the player has sent the chosen heroes into battle
    // The scene that follows when the script ends.
    std::string nextSceneName = {};
    bool nextSceneAutoDestroy = false;
};

inline RunningScript runningScript;
