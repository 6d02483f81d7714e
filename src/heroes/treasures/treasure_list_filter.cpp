/*
 * Decides which treasures pass the player's filter, and supplies its categories, options and
 * storage key. ValueOf reduces a treasure to one number per category, and the options carry the
 * same numbers, so the two must be changed together.
 */
#include "heroes/treasures/treasure_list_filter.h"

#include "core/client_const.h"
#include "data/item_kinds.h"
#include "data/tables/items.h"
#include "player/goods/user_item.h"
#include "player/my_user_data.h"
#include "player/user_info.h"

using Category = TreasureListFilter::Category;
using EnumData::ItemSlotType;
using EnumData::ItemType;
using enum EnumData::TreasureFilterType;

static int ValueOf(const UserItem& treasure, Category category) {
    switch (category) {
        case Lock:
            return treasure.locked ? 1 : 0;
        case Enhance:
            return treasure.dbEnhanceLevel();
        case Slot:
            return treasure.itemInfo->slot;
        case Type: {  // all kits count as one type
            const int type = treasure.itemInfo->itemType;
            // Relies on the kit types being consecutive in the enum. The shared 0 is the value of
            // the single kit option in GetOptions.
            return type >= ToInt(ItemType::KIT_COMMON) && type <= ToInt(ItemType::KIT_MOUNTAIN_CAVALRY)
                       ? 0
                       : type;
        }
        default:  // one bit for each open place without an effect
            // With only the second place open the value is 2, with both open 3, and with none 0.
            return (treasure.GetPassiveEnhanceable(0) ? 1 : 0) | (treasure.GetPassiveEnhanceable(1) ? 2 : 0);
    }
}

bool TreasureListFilter::IsCheckedFilter(const UserItem& treasure) const {
    constexpr int bothEmpty = 3;
    // A treasure must pass each category, but within one category any chosen value is enough.
    for (const auto& [category, chosen] : data) {
        if (IsChosen(category, all)) continue;
        const int value = ValueOf(treasure, category);
        // The value 3 has no option of its own, so a treasure with both places open passes if
        // either 1 or 2 is chosen.
        const bool passes = category == PassiveEnhanceable && value == bothEmpty
                                ? IsChosen(category, 1) || IsChosen(category, 2)
                                : IsChosen(category, value);
        if (!passes) return false;
    }
    return true;
}

const char* TreasureListFilter::GetKey(Category category) {
    constexpr const char* keys[] = {"lock", "enhance", "slot", "type", "passiveenhanceable"};
    // Indexed by the enum's value, so the order of the keys must follow the enum, as must the
    // titles below.
    return keys[ToInt(category)];
}
const char* TreasureListFilter::GetTitle(Category category) {
    constexpr const char* titles[] = {"잠금 구분", "강화 구분", "계열 구분", "종류 구분", "효과 구분"};
    return titles[ToInt(category)];
}

std::vector<ListFilterOption> TreasureListFilter::GetOptions(Category category) {
    std::vector<Option> options{{all, "전체"}};
    switch (category) {
        case Lock:
            options.insert(options.end(), {{1, "잠금 보물"}, {0, "비잠금 보물"}});
            break;
        case Enhance:
            // Both ends are included: a maximum of 12 would give 13 options.
            for (int level = 0; level <= ClientConst::maxTreasureEnhanceLevel; ++level)
                options.push_back({level, {"{0}강화", level}});
            break;
        case Slot:
            for (const ItemSlotType slot :
                 {ItemSlotType::WEAPON_TREASURE, ItemSlotType::ARMOR_TREASURE, ItemSlotType::KIT_TREASURE})
                options.push_back({ToInt(slot), Util::GetItemSlotTypeDesc(slot)});
            break;
        case Type:
            // Walks the enum by number, so each value from SWORD to COAT gets an option. Kits are
            // added once, as 0.
            for (int type = ToInt(ItemType::SWORD); type <= ToInt(ItemType::COAT); ++type)
                options.push_back({type, Util::GetItemTypeDesc(ItemType{type})});
            options.push_back({0, "보조구"});
            break;
        default:
            options.insert(options.end(), {{1, "6강 미보유"}, {2, "12강 미보유"}, {0, "효과 보유"}});
    }
    return options;
}

std::vector<Category> TreasureListFilter::GetCategories(Mode mode) {
    if (mode == Mode::PassiveChange) return {Lock, Enhance, Slot, Type, PassiveEnhanceable};
    return {Lock, Enhance, Slot, Type};
}
std::string TreasureListFilter::GetFilterKey(Mode mode) {
    // The user's id keeps the filters of different accounts apart, and the mode those of different
    // lists.
    return Format("TreasureFilter_{0}_{1}", EnumName(mode), Mine().info->uid);
}
bool TreasureListFilter::CanChoose(Mode mode, Category category, int value) {
    // The value for "all" is let through explicitly, as -1 would fail the comparison. If the first
    // unlock level were 6, levels 0 to 5 would be refused.
    return mode != Mode::PassiveChange || category != Enhance || value == all ||
           value >= ClientConst::treasureEnhancePassiveUnlockLevel[0];
}
