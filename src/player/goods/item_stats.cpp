/*
 * Works out the stats that an item gives at a level, and the notice for worn items whose passive
 * is blacklisted. A treasure's stats are its base, which grows evenly with the level, plus the
 * enhancement row that EnhanceOf finds by tier, enhance type and level. Unknown items give empty
 * stats instead of an error.
 */
#include "player/goods/item_stats.h"

#include "battle/deck/battle_modes.h"
#include "core/battle/scene_data_pipe.h"
#include "data/passive_util.h"
#include "data/tables/battle_maps.h"
#include "data/tables/items.h"
#include "data/tables/passives.h"
#include "data/tables/treasures.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"

namespace {

// Null for unknown items and for items whose slot isn't a treasure's; the callers turn that into
// zero stats or a list id of 0.
const TreasureEnhance* EnhanceOf(int itemId, int level) {
    const Item* const item = Rows<Item>()[itemId];
    return item && Util::IsTreasure(static_cast<EnumData::ItemSlotType>(item->slot))
               ? PermanentDataUtil::GetTreasureEnhanceData(item->tier, item->enhanceType, level)
               : nullptr;
}

}  // namespace

TroopStat Util::GetItemBaseStat(const Item& item, int level) {
    const TroopStat atFirst(item.atk, item.def, item.inte, item.agi, item.mor, 0);
    // Level 1 is the plain item: with atk 50 and atkUp 3, level 10 gives 50 + 3 * 9 = 77. The
    // sixth stat stays 0 here; only enhancement fills it.
    return atFirst + TroopStat(item.atkUp, item.defUp, item.inteUp, item.agiUp, item.morUp, 0) * (level - 1);
}
TroopStat Util::GetItemBaseStat(int itemId, int level) {
    const Item* const item = Rows<Item>()[itemId];
    return item ? GetItemBaseStat(*item, level) : TroopStat();
}

TroopStat Util::GetTreasurerEnhanceStat(int itemId, int level) {
    // The one row of this level is the whole bonus; rows of lower levels aren't added.
    const TreasureEnhance* const row = EnhanceOf(itemId, level);
    return row ? TroopStat(row->atkSum, row->defSum, row->intSum, row->agiSum, row->morSum, row->movSum)
               : TroopStat();
}
int Util::GetTreasureGrowPassiveListId(int itemId, int level) {
    const TreasureEnhance* const row = EnhanceOf(itemId, level);
    return row ? row->growPassiveListId : 0;
}

TroopStat Util::GetTreasureStatWithEnhance(int itemId, int level) {
    const Item* const item = Rows<Item>()[itemId];
    // Other items give zero stats here, although GetItemBaseStat would have some for them.
    return item && IsTreasure(ItemSlotType{item->slot})
               ? GetItemBaseStat(*item, level) + GetTreasurerEnhanceStat(itemId, level)
               : TroopStat();
}

LocalizedText Util::GetEquipNotice(std::uint64_t itemSrl, LocalizedText defaultNotice) {
    const auto& item = (*Mine().items)[itemSrl];
    if (!item || !item->IsEquipped()) return defaultNotice;
    // Parallel lists: values[i] belongs to passives[i] and goes into its name.
    const Ints &passives = item->itemInfo->passive, &values = item->itemInfo->passiveVal;
    for (std::size_t i = 0; i < static_cast<std::size_t>(passives.size()); ++i) {
        // Slots without a passive are skipped, and the first blacklisted one decides the notice.
        if (passives[i] <= 0 || !PermanentDataUtil::IsBlacklistPassive(passives[i])) continue;
        const Passive* const passive = Rows<Passive>()[passives[i]];
        // A blacklisted id without a table row ends the search with the default notice.
        if (!passive) break;
        return {"{0}는 {1}에서 사용할 수 없습니다.", GetPassiveName(passive, values[i]),
                GetBattleModeName(TheBattle().battleMode())};
    }
    return defaultNotice;
}
