// The short scripts that each mode of the game runs to see whether its tutorial is due.
#pragma once

#include "core/enums/missions.h"
#include "engine/callback.h"

namespace TutorialUtil {

const char* GetTutoCheckScriptName(TutorialType type);
// Does nothing while a tutorial runs. The callback comes when the script has ended, or at once without one.
void RunTutorialCheckingScript(TutorialType type, engine::Callback<void()> callback = nullptr);
bool DidCompleteTutorialBattle();

}  // namespace TutorialUtil

namespace Util {

// Whether the coming battle, or the running one, is one of the tutorial's.
bool IsTutorialMode();

}  // namespace Util
