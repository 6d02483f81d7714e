// Tells the player that food or silver is missing, and offers to tax the towns or to buy it with gold.
#pragma once

#include "engine/objects/routine.h"

namespace PanelPopupLackGoods {

// Whether the player has that much in the end. Who has it already isn't asked.
engine::RoutineOf<bool> WaitForGoods(int silver, int food);

}  // namespace PanelPopupLackGoods
