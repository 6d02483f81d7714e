// Puts items on heroes and takes them off, for all screens that offer it. The player is told what has
// happened.
#pragma once

#include "core/enums/items.h"
#include "engine/objects/callback.h"

class UserData;
class UserUnit;

namespace Equipping {

// The player arranges who fights in the arena: heroes and their things are those of its run.
bool IsArenaDeckOpen();
// Whose items a screen lists for the hero: the player's, or those of the arena while its deck is arranged.
const UserData& OwnerOf(const UserUnit* userUnit);

// Serial 0 takes off what the hero wears there. The callback runs when the server has done it.
void Equip(const std::shared_ptr<UserUnit>& userUnit, EnumData::ItemSlotType slot, std::uint64_t itemSrl,
           engine::Callback<void()> onDone);
// The same for one of the player's treasure sets, of those for the hero's class.
void EquipToQuickSlot(const UserUnit& userUnit, int deckId, EnumData::ItemSlotType slot,
                      std::uint64_t itemSrl, engine::Callback<void()> onDone);

}  // namespace Equipping
