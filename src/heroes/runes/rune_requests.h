// Requests about runes, and the taps on them.
#pragma once

#include "core/enums/items.h"
#include "engine/objects/routine.h"

class Reply;
class UserUnit;
struct RuneItemSlot;

namespace RuneUtil {

// True when the request has failed; the player is told why.
bool ShowResponseError(const Reply& reply);

// A place on one of a hero's rune pages.
struct Place {
    std::shared_ptr<UserUnit> hero;
    int page = 0, number = 1;  // pages are counted from 0, places from 1

    const RuneItemSlot* rune() const;  // null when the place is empty
};

// False on the map of a battle, and while the server has switched runes off.
bool CanChangeRunes();
// Puts a rune of the inventory into the place, or removes the present one for steles, and tells the player
// the result. False when there was no answer, so that the popup stays open for another attempt.
engine::RoutineOf<bool> EquipRune(Place place, std::uint64_t runeItemSrl, EnumData::RuneEquipType type,
                                  int steleId);
// Refreshes the stats of heroes after their runes have changed.
void ApplyRunes();

// Shows the place's rune, and offers to change it. For an empty place it opens the choice of a rune.
void OnPlaceTapped(const Place& place);
// Shows the passive of the place's rune.
void OnPassiveTapped(const Place& place);

}  // namespace RuneUtil
