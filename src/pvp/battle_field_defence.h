// The heroes that the player picks for the defence of a battle field.
#pragma once

#include <optional>

#include "engine/log.h"
#include "player/user_quick_battle_decks.h"

namespace BattleFieldDefenceController {

inline bool IsPicked(int) { return NOT_BUILT("who defends a battle field"); }  // a Units id
inline std::optional<int> GetBFIndex(int) { return {}; }                       // the hero's place, from 0
inline int arrangedUnitId = 0;                                                 // who is just being placed

// Those who are picked, to store them; and a stored deck in their place, as far as its heroes are free.
using Units = std::vector<UserQuickBattleDeckUnit>;
inline Units GetPickedUnits() { return NOT_BUILT("who defends a battle field"); }
inline bool PickQuickBattleDeck(const Units&) { return NOT_BUILT("who defends a battle field"); }
inline void OpenUnitList() { NOT_BUILT("who defends a battle field"); }  // of the field that is looked over

}  // namespace BattleFieldDefenceController
