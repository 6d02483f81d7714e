// Shortcuts lead the player to a task: to a screen or a place on the world map, also through a change of
// scene.
#pragma once

#include "core/enums/missions.h"
#include "engine/objects/callback.h"

struct CommonMission;
struct Shortcut;

namespace CommonMissionShortCut {

using EnumData::ShortCutType;

struct Options {
    int tutorialId = 0;               // the row of TutorialUIs that can hold the player back, with its reason
    bool closeAllPanelPopup = false;  // closes everything that is open
    // called when the player is on the way, or when the hero chosen for a ticket has been raised
    engine::Callback<void()> onSuccess = {};
    engine::Callback<void()> onFailure = {};  // called when that part of the store isn't open
};
// Takes a shortcut; false when the tutorial holds the player back. The detail names a town, shop or hero,
// depending on the type: see the targets in short_cut_run.cpp.
bool ShortCut(ShortCutType type, int detail = 0, const Options& options = {});
// Takes all moves of a row. When each of them has succeeded, onSuccess is called and everything open is
// closed.
void ShortCut(const Shortcut& shortCut, engine::Callback<void()> onSuccess = {},
              engine::Callback<void()> onFailure = {});

// Whether a mission has a way that is open to the player.
bool IsMoveButtonEnable(const CommonMission& mission);
void ShowLimitMessge();  // tells that the player's level is too low for a mission

}  // namespace CommonMissionShortCut
