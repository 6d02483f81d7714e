/*
 * Chooses the item that a hero should put on in one slot and returns its serial, or 0 if nothing
 * is better than what is worn. GetItem filters the player's items by slot, level and availability,
 * and passes them to the rule for weapons, armour or kits. These rules compare rows of the item
 * table, measured as gains over the worn item. Training is looked at only at the end, among copies
 * of the chosen item.
 */
#include "player/units/auto_equip_best_item.h"

#include "core/client_const.h"
#include "core/pool.h"
#include "data/tables/items.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"

namespace {

using Items = Wendrake::PooledList<const UserItem*>;

// An empty slot gets a row with id 0, by which IsWornBetter knows that there is nothing to keep.
const Item& RowOf(int itemId) {
    static const Item none{};
    const Item* const row = Rows<Item>()[itemId];
    return row ? *row : none;
}

// The overall gain of an item over the worn one, in which intelligence doesn't count.
int TEIP(const UserItem& item, const Item& worn) {
    const auto sum = [](const Item& row) { return row.atk + row.def + row.agi + row.mor; };
    return sum(*item.itemInfo) - sum(worn);
}
// A tie goes to the worn item, which avoids pointless changes.
bool IsWornBetter(const Item& worn, const UserItem& item) { return worn.id != 0 && TEIP(item, worn) <= 0; }
const UserItem* MaxTEIP(const Items& items, const Item& worn, bool isOverZero) {
    // The list must not be empty. The first item can remain the result even with a negative gain,
    // so callers compare it with the worn one again.
    const UserItem* best = items.front();
    for (const UserItem* const item : items)
        if (TEIP(*item, worn) > TEIP(*best, worn) && (!isOverZero || TEIP(*item, worn) >= 0)) best = item;
    return best;
}

struct Gain {
    const UserItem* item = nullptr;
    int value = 0;
};
Gain MaxStatOver(const Items& items, int Item::*stat, const Item& worn) {
    // Starting from 0 means that only a real gain counts; otherwise the item stays null.
    Gain best;
    for (const UserItem* const item : items) {
        const int gain = item->itemInfo->*stat - worn.*stat;
        if (gain > best.value) best = {item, gain};
    }
    return best;
}

const UserItem* Choose(const Gain& special, const UserItem* general, const Item& worn) {
    // With no gain in the special stat, the overall best is taken if it beats the worn item.
    // Otherwise the gains are compared: 12 against 4 leaves 8, and the special item wins only if
    // the constant is below 8.
    if (!special.item) return general && IsWornBetter(worn, *general) ? nullptr : general;
    // The special stat's gain must exceed the overall gain of the better item by more than a little.
    const bool isLittle = general && special.value - TEIP(*general, worn) <= ClientConst::AUTOEQUIPTEIPCONST;
    return isLittle ? general : special.item;
}

const UserItem* GetWeapon(const Items& items, EnumData::unitType jobStyle, const Item& worn) {
    const Gain attack = MaxStatOver(items, &Item::atk, worn), art = MaxStatOver(items, &Item::inte, worn);
    const UserItem* const general = MaxTEIP(items, worn, true);
    switch (jobStyle) {
        case EnumData::unitType::militaryOfficial:
            return Choose(attack, general, worn);
        case EnumData::unitType::civilOfficial:
            return Choose(art, general, worn);
        case EnumData::unitType::Almighty:
            // Attack decides the item if any raises it, but the value is the mean of both gains:
            // 10 and 6 count as 8.
            return Choose({attack.item ? attack.item : art.item, (attack.value + art.value) / 2}, general,
                          worn);
        default:
            return nullptr;
    }
}
const UserItem* GetArmor(const Items& items, const Item& worn) {
    const Gain defense = MaxStatOver(items, &Item::def, worn);
    // Armour that doesn't raise defence is never put on, however much else it gives.
    if (!defense.item) return nullptr;
    const UserItem* const general = MaxTEIP(items, worn, true);
    return Choose(defense, general->id == worn.id ? nullptr : general, worn);
}
// A kit with a passive is better than one without, the worn one included.
const UserItem* GetKit(const Items& items, const Item& worn) {
    const auto hasPassive = [](const Item& kit) {
        return std::ranges::any_of(kit.passive, [](int passive) { return passive > 0; });
    };
    Items withPassive;
    std::ranges::copy_if(items, std::back_inserter(withPassive),
                         [&](const UserItem* item) { return hasPassive(*item->itemInfo); });
    const UserItem* const best = MaxTEIP(withPassive.empty() ? items : withPassive, worn, false);
    // If only one side has a passive, that side wins, even when its overall gain is lower.
    if (hasPassive(worn) != hasPassive(*best->itemInfo)) return hasPassive(worn) ? nullptr : best;
    return IsWornBetter(worn, *best) ? nullptr : best;
}

}  // namespace

std::uint64_t AutoEquipBestItem::GetItem(const UserUnit& unit, EnumData::ItemSlotType slotType) {
    Items items;
    for (const auto& item : *Mine().items)
        if (item->itemInfo->slot == ToInt(slotType) && item->itemInfo->unitLv <= unit.realLevel() &&
            Util::IsAvailableItemWithItemId(unit, item->id))
            items.push_back(item.get());
    // The rules below read the first item, so they need at least one.
    if (items.empty()) return 0;
    const UserItem* best = nullptr;
    if (slotType == EnumData::ItemSlotType::WEAPON) {
        best = GetWeapon(items, unit.jobStyle(), RowOf(unit.weapon()));
        if (best && best->id == unit.weapon()) best = nullptr;
    } else if (slotType == EnumData::ItemSlotType::ARMOR) {
        best = GetArmor(items, RowOf(unit.armor()));
    } else if (slotType == EnumData::ItemSlotType::KIT) {
        best = GetKit(items, RowOf(unit.kit()));
    }
    if (!best) return 0;
    // Copies share a row and so were equal until now.
    for (const UserItem* const item : items)  // of equal pieces the most trained
        if (item->id == best->id && item->exp() > best->exp()) best = item;
    return best->srl;
}
