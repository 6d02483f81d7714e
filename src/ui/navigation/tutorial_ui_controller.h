// What the table TutorialUIs says of screens: as long as a save flag has a value, a button or a popup is
// hidden, out of reach, dimmed with a reason, marked, or begins a script.
#pragma once

#include "engine/objects/object.h"

struct TutorialUI;

namespace TutorialUIController {

// Puts the marks on a new object that belong there. Called for everything that screens create.
void CheckUITutorial(engine::Object& screen);
void RefreshUI();  // save flags have changed
// Whether the tutorial hides this popup as soon as it opens.
bool WillHidePopup(const engine::Object& popup);
// Whether a row keeps the player from taking a shortcut.
bool HoldsBack(const TutorialUI& row);

bool DidFinishTutorial();

// The device remembers who doesn't want to be taught; the server, who wasn't.
bool willSkipTutorial();
bool willSkipTutorialBattle();
void SetWillSkipTutorial(bool skip);
void SetWillSkipTutorialBattle(bool skip);
void SkipTutorial();
void SkipTutorialBattle();

}  // namespace TutorialUIController
