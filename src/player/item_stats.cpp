/*
 * Looks up rows of the permanent data by item id and level, and turns them into the stats, passive
 * list ids and icon names that an item is worth. A treasure's total comes from two separate
 * lookups, the base stat by item level and the enhancement stat by enhancement level, and the
 * caller adds them. Unknown ids give zero stats or id 0 instead of an error. Nothing here keeps
 * state, so the functions can be called in any order.
 */
#include "player/item_stats.h"

#include "core/enums/skills.h"
#include "data/permanent_data.h"
#include "data/tables/items.h"
#include "data/tables/passives.h"
#include "data/tables/treasures.h"
#include "engine/log.h"
#include "player/user_unit.h"

namespace {

// Null for an unknown item, for one that isn't a treasure, or where the lookup finds no row; both
// callers turn that null into zero.
const TreasureEnhance* EnhanceOf(int itemId, int level) {
    const Item* const item = PermanentData::instance().items[itemId];
    return item && Util::IsTreasure(static_cast<EnumData::ItemSlotType>(item->slot))
               ? PermanentDataUtil::GetTreasureEnhanceData(item->tier, item->enhanceType, level)
               : nullptr;
}

}  // namespace

std::string_view Util::GetDefaultItemIcon(EnumData::ItemType itemType) {
    constexpr std::string_view icons[] = {
        "itembox_noitem",        "item_icon_bg_sword", "item_icon_bg_spear", "item_icon_bg_bow",
        "item_icon_bg_crossbow", "item_icon_bg_stick", "item_icon_bg_capta", "item_icon_bg_fan",
        "item_icon_bg_formal",   "item_icon_bg_heavy", "item_icon_bg_dress", "item_icon_bg_dress"};
    // A negative type becomes a huge unsigned number here, so the one comparison below sends both
    // ends of the range to the extra icon.
    const auto type = static_cast<std::size_t>(ToInt(itemType));
    return type < std::size(icons) ? icons[type] : "item_icon_bg_extra";
}

TroopStat Util::GetItemBaseStat(const Item& item, int level) {
    const TroopStat atFirst(item.atk, item.def, item.inte, item.agi, item.mor, 0);
    // Growth starts after level 1: with atk 10 and atkUp 3, level 1 gives 10 and level 5 gives 10
    // + 3 * 4 = 22.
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

float Util::GetRunePassiveFixValue(const UserUnit& unit, const Passive& passive, int passiveValue) {
    constexpr int enough = 200;
    const auto value = static_cast<float>(passiveValue);
    const auto withStat = [&](int stat) {
        // The value grows in proportion to the stat up to 200: a value of 30 gives 22.5 at stat
        // 150, and 30 at 200 or above.
        return value / enough * static_cast<float>(std::min(stat, enough));
    };
    switch (static_cast<EnumData::PassiveBaseStat>(passive.mainBaseStat)) {
        case EnumData::PassiveBaseStat::STR:
            return withStat(unit.str());
        case EnumData::PassiveBaseStat::CHA:
            return withStat(unit.cha());
        case EnumData::PassiveBaseStat::WIS:
            return withStat(unit.wis());
        case EnumData::PassiveBaseStat::DEX:
            return withStat(unit.dex());
        case EnumData::PassiveBaseStat::LUCK:
            return withStat(unit.luck());
        default:
            // A passive that names none of the five stats keeps its full value for every hero.
            return value;
    }
}

std::string Util::GetEquipNotice(std::uint64_t, const char* defaultNotice) {
    NOT_BUILT("passives that a battle mode forbids");
    return defaultNotice;
}
