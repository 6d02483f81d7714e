// The classic mode of a storybook: it can be played anew, for tokens, and its stamps open boxes.
#pragma once

#include "engine/objects/routine.h"

namespace PanelPopupResetClassicScenario {

engine::Routine Show(int storybookId);

}  // namespace PanelPopupResetClassicScenario

namespace PanelPopupClassicStampBox {

engine::Routine Show();

}  // namespace PanelPopupClassicStampBox
