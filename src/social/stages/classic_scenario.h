// The classic mode of a storybook can be played anew, for tokens.
#pragma once

#include "engine/routine.h"

namespace ClassicScenario {

engine::Routine AskToReset(int storybookId);

}  // namespace ClassicScenario
