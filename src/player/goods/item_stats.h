// The stats that items give to their wearer.
#pragma once

#include "core/battle/troop_stat.h"
#include "core/texts/localized_text.h"
#include "data/item_kinds.h"

namespace Util {

// The stats of an item at an item level, without enhancement.
TroopStat GetItemBaseStat(const Item& item, int level);
TroopStat GetItemBaseStat(int itemId, int level);

// The bonus of a treasure's enhancement level: stats, and a PassiveLists id. Other items get nothing.
TroopStat GetTreasurerEnhanceStat(int itemId, int level);
int GetTreasureGrowPassiveListId(int itemId, int level);
// A treasure's stats when its item level equals its enhancement level.
TroopStat GetTreasureStatWithEnhance(int itemId, int level);

// The notice after an item was put on: the default, unless the battle mode forbids one of the item's
// passives.
LocalizedText GetEquipNotice(std::uint64_t itemSrl, LocalizedText defaultNotice);

}  // namespace Util
