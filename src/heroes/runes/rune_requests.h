// What players ask of the server about runes.
#pragma once

#include "core/enums/items.h"
#include "engine/objects/routine.h"

class Reply;
class UserUnit;
struct RuneItemSlot;

namespace RuneUtil {

// Whether nothing came of a request; the player is told why.
bool ShowResponseError(const Reply& reply);

// A place of one of a hero's pages.
struct Place {
    std::shared_ptr<UserUnit> hero;
    int page = 0, number = 1;  // counted from 0, and from 1

    const RuneItemSlot* rune() const;  // none: it is empty
};

// Runes stay as they are on the map of a battle, and while the server has shut them off.
bool CanChangeRunes();
// Puts a rune of the inventory there, or takes the one that is there back for steles. The player hears what
// came of it; false when nobody has decided, so that it can be asked for again.
engine::RoutineOf<bool> EquipRune(Place place, std::uint64_t runeItemSrl, EnumData::RuneEquipType type,
                                  int steleId);
// What a hero is worth follows his runes.
void ApplyRunes();

// A tap on a place tells of its rune, and offers to change it. An empty one asks for a rune.
void OnPlaceTapped(const Place& place);
// … and one on the passive of its rune, of what the hero gets by that.
void OnPassiveTapped(const Place& place);

}  // namespace RuneUtil
