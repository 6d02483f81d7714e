// Tells the player that food or silver is missing, and offers to tax the towns or to buy the goods with gold.
#pragma once

#include "engine/objects/routine.h"

namespace PanelPopupLackGoods {

// Whether the player has these amounts in the end. A player who has them already isn't asked.
engine::RoutineOf<bool> WaitForGoods(int silver, int food);

}  // namespace PanelPopupLackGoods
