// What items are worth to whoever wears them.
#pragma once

#include "core/battle/troop_stat.h"
#include "core/texts/localized_text.h"
#include "data/item_kinds.h"

namespace Util {

// At an item level, without what enhancing adds.
TroopStat GetItemBaseStat(const Item& item, int level);
TroopStat GetItemBaseStat(int itemId, int level);

// What a level of enhancement adds to a treasure: stats, and a PassiveLists id. Nothing to other items.
TroopStat GetTreasurerEnhanceStat(int itemId, int level);
int GetTreasureGrowPassiveListId(int itemId, int level);
// All stats of a treasure whose item level is the same.
TroopStat GetTreasureStatWithEnhance(int itemId, int level);

// What to say when an item was put on: the default, unless the battle mode forbids one of its passives.
LocalizedText GetEquipNotice(std::uint64_t itemSrl, LocalizedText defaultNotice);

}  // namespace Util
