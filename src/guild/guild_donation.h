// Gifts of gold and silver to the guild, within the limits of a day. The server goes by the same limits.
#pragma once

#include "core/enums/items.h"

namespace GuildDonating {

// The most that a player can still give, who holds so much and has given so much today: whole units only.
int MostOf(EnumData::GoodsType goods, int held, int donated);
// Asks the player what to give, and how much.
void Show();

}  // namespace GuildDonating
