#include "ui/tutorial_ui_controller.h"

#include "engine/log.h"

namespace TutorialUIController {

void CheckUITutorial(engine::Object&) { NOT_BUILT("the tutorial's marks on screens"); }
bool WillHidePopup(const engine::Object&) { return NOT_BUILT("popups that the tutorial hides"); }
bool DidFinishTutorial() { return NOT_BUILT("the player's save flags"); }

}  // namespace TutorialUIController
