// The short scripts that each mode of the game runs to see whether its tutorial is due.
#pragma once

#include "core/enum.h"
#include "engine/objects/callback.h"

namespace TutorialUtil {

ENUM(TutorialType, None, WorldMap, BattleEnd, Chronicle, Town, Recon, AnnihilationWar, ThousandBattle,
     Instance, GuildSiegeWar, Competition, Arena, GuildWar1, GuildWar2)

const char* GetTutoCheckScriptName(TutorialType type);
// Does nothing while a tutorial runs. The callback comes when the script has ended, or at once without one.
void RunTutorialCheckingScript(TutorialType type, engine::Callback<void()> callback = nullptr);
bool DidCompleteTutorialBattle();

}  // namespace TutorialUtil

namespace Util {

// Whether the coming battle, or the running one, is one of the tutorial's.
bool IsTutorialMode();

}  // namespace Util
