// What the modes of battles are called, and what they ask of the player.
#pragma once

#include <string_view>

#include "core/enums/battle.h"

namespace Util {

std::string_view GetBattleModeName(EnumData::BattleMode battleMode);  // a key; empty for some

// Of the coming battle: whether heroes go into it without spending energy, and the price in gold of one more
// quick deck for it; 0 where there are none.
bool DoNotUseEnergy();
int GetCurrentQuickBattleDeckAddSlotCost();

}  // namespace Util
