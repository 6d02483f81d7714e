// Leads the player to where something is to be done: to a screen, to a place on the world map, also through a
// change of scene.
#pragma once

#include "core/enums/missions.h"
#include "engine/objects/callback.h"

struct CommonMission;
struct Shortcut;

namespace CommonMissionShortCut {

using EnumData::ShortCutType;

struct Options {
    int tutorialId = 0;               // a row of TutorialUIs that can hold the player back, and tells why
    bool closeAllPanelPopup = false;  // whatever is open makes way
    engine::Callback<void()> onSuccess = {};  // the player is on the way
    engine::Callback<void()> onFailure = {};  // the part of the store isn't open
};
// The detail says which town, shop, hero …; see the targets in short_cut_run.cpp. False when the tutorial
// holds the player back.
bool ShortCut(ShortCutType type, int detail = 0, const Options& options = {});
// All moves of a row. Success means that each of them has begun, and closes what is open.
void ShortCut(const Shortcut& shortCut, engine::Callback<void()> onSuccess = {},
              engine::Callback<void()> onFailure = {});

// Whether a mission has a way that is open to the player.
bool IsMoveButtonEnable(const CommonMission& mission);
void ShowLimitMessge();  // the player's level is too low for a mission

}  // namespace CommonMissionShortCut
