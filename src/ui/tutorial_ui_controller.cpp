/*
 * Tells from the player's save flags whether the tutorial is over: the flag has to be above 1, so
 * a value of 1 still counts as unfinished.
 */
#include "ui/tutorial_ui_controller.h"

#include "core/client_const.h"
#include "engine/log.h"
#include "player/my_user_data.h"
#include "player/user_save_flags.h"

namespace TutorialUIController {

void CheckUITutorial(engine::Object&) { NOT_BUILT("the tutorial's marks on screens"); }
bool WillHidePopup(const engine::Object&) { return NOT_BUILT("popups that the tutorial hides"); }
bool DidFinishTutorial() {
    return MyUserData::instance().saveflags->GetSaveFlagValue(ClientConst::AllTutorialDoneFlag) > 1;
}

}  // namespace TutorialUIController
