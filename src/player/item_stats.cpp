#include "player/item_stats.h"

#include "data/permanent_data.h"
#include "data/tables/items.h"
#include "data/tables/treasures.h"

namespace {

const TreasureEnhance* EnhanceOf(int itemId, int level) {
    const Item* const item = PermanentData::instance().items[itemId];
    return item && Util::IsTreasure(static_cast<EnumData::ItemSlotType>(item->slot))
               ? PermanentDataUtil::GetTreasureEnhanceData(item->tier, item->enhanceType, level)
               : nullptr;
}

}  // namespace

TroopStat Util::GetItemBaseStat(const Item& item, int level) {
    const TroopStat atFirst(item.atk, item.def, item.inte, item.agi, item.mor, 0);
    return atFirst + TroopStat(item.atkUp, item.defUp, item.inteUp, item.agiUp, item.morUp, 0) * (level - 1);
}
TroopStat Util::GetItemBaseStat(int itemId, int level) {
    const Item* const item = PermanentData::instance().items[itemId];
    return item ? GetItemBaseStat(*item, level) : TroopStat();
}

TroopStat Util::GetTreasurerEnhanceStat(int itemId, int level) {
    const TreasureEnhance* const row = EnhanceOf(itemId, level);
    return row ? TroopStat(row->atkSum, row->defSum, row->intSum, row->agiSum, row->morSum, row->movSum)
               : TroopStat();
}
int Util::GetTreasureGrowPassiveListId(int itemId, int level) {
    const TreasureEnhance* const row = EnhanceOf(itemId, level);
    return row ? row->growPassiveListId : 0;
}
