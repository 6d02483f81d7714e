// Finds the player's weapons, armours and kits that suit a hero best. The stat that the hero's class fights
// with counts first, unless another item is about as good there and better on the whole.
#pragma once

#include <cstdint>

#include "core/enums/items.h"

class UserUnit;

namespace AutoEquipBestItem {

// The best item's serial; 0 when the hero should keep what it has.
std::uint64_t GetItem(const UserUnit& unit, EnumData::ItemSlotType slotType);

}  // namespace AutoEquipBestItem
