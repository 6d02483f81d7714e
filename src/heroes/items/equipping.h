// Putting items on heroes and taking them off, for all screens. The player is told when it is done.
#pragma once

#include "core/enums/items.h"
#include "engine/objects/callback.h"

class UserData;
class UserUnit;

namespace Equipping {

// The owner of the items that a screen lists for the hero: the player, or the arena's run for its heroes. For
// no hero it is the arena's run while the player is in the arena.
const UserData& OwnerOf(const UserUnit* userUnit);

// `itemSrl` 0 takes off what the hero wears in that slot. The callback runs when the server has done it.
void Equip(const std::shared_ptr<UserUnit>& userUnit, EnumData::ItemSlotType slot, std::uint64_t itemSrl,
           engine::Callback<void()> onDone);
// Puts the item into the treasure set `deckId` of the hero's class instead of on the hero.
void EquipToQuickSlot(const UserUnit& userUnit, int deckId, EnumData::ItemSlotType slot,
                      std::uint64_t itemSrl, engine::Callback<void()> onDone);

}  // namespace Equipping
