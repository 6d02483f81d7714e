// Gifts of gold and silver to the guild, as far as a day allows. The server goes by the same limits.
#pragma once

#include "core/enums/items.h"
#include "engine/objects/routine.h"

namespace GuildDonating {

// How much more somebody can give, who has so much and has given so much today: whole units only.
int MostOf(EnumData::GoodsType goods, int held, int donated);
// Asks what, and how much.
void Show();

}  // namespace GuildDonating
