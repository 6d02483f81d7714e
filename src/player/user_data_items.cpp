/*
 * Lists the player's items for the inventory, finds the lord and adds heroes that are made on the
 * client. It works on the items, units and info parts together, and hands out serials rather than
 * the items themselves.
 */
#include "data/tables/items.h"
#include "player/units/user_units.h"
#include "player/user_data.h"
#include "player/user_data_util.h"
#include "player/user_info.h"
#include "player/user_options.h"

using EnumData::ItemSlotType;

std::vector<std::uint64_t> UserData::GetInventoryItems(ItemSlotType slotType, const UserUnit* userUnit,
                                                       bool exceptEquipped) const {
    // Without a hero there is nobody to compare with, so the option has no effect then.
    const bool hidesOthers = userUnit && UserOptions::instance().hideOtherHeroTreasure;
    std::vector<std::uint64_t> srls;
    for (const auto& item : *items) {
        const Item& row = *item->itemInfo;
        // An item is skipped as soon as one test fails it. A unitId below 1 ties the item to no
        // hero, so it stays visible even when the option is on.
        if ((slotType != ItemSlotType::ALL && row.slot != ToInt(slotType)) ||
            (exceptEquipped && units->IsEquippedItem(item->srl)) ||
            (hidesOthers && row.unitId >= 1 && row.unitId != userUnit->id))
            continue;
        srls.push_back(item->srl);
    }
    return srls;
}

const std::shared_ptr<UserUnit>& UserData::kingUnit() const {
    return units->GetUserUnitFromID(info->kingUnit);
}
std::uint64_t UserData::AddUnit(int unitID, const std::string& nickName, int unitJobLevel, int unitLevel) {
    // The last 0 is the skinItemId.
    return UserDataUtil::AddNewUserUnit(*units, info->uid, unitID, nickName, unitJobLevel, unitLevel, 0);
}
