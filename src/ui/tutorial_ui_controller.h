// Marks and hints that the tutorial puts on screens.
#pragma once

#include "engine/object.h"

namespace TutorialUIController {

// Puts the marks on a new screen that belong there.
void CheckUITutorial(engine::Object& screen);
// Whether the tutorial hides this popup as soon as it opens.
bool WillHidePopup(const engine::Object& popup);
bool DidFinishTutorial();

}  // namespace TutorialUIController
