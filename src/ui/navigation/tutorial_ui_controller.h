// Applies the table TutorialUIs to screens: as long as a save flag has a value, a button or a popup is
// hidden, out of reach, dimmed with a reason, marked, or begins a script.
#pragma once

#include "engine/objects/object.h"

struct TutorialUI;

namespace TutorialUIController {

// Puts the tutorial's marks on a new object. Called for every object that screens create.
void CheckUITutorial(engine::Object& screen);
void RefreshUI();  // call it when save flags have changed
// Whether the tutorial hides a popup as soon as it opens.
bool WillHidePopup(const engine::Object& popup);
// Whether a row keeps the player from taking a shortcut.
bool HoldsBack(const TutorialUI& row);

bool DidFinishTutorial();

// The device remembers that the player wants to skip the tutorial; the server, that it was skipped.
bool willSkipTutorial();
bool willSkipTutorialBattle();
void SetWillSkipTutorial(bool skip);
void SetWillSkipTutorialBattle(bool skip);
void SkipTutorial();
void SkipTutorialBattle();

}  // namespace TutorialUIController
