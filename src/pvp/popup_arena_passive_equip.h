// Chooses the passive for one of the places of a unit in the arena.
#pragma once

#include "engine/log.h"

struct UserArenaUnit;

namespace PopupArenaPassiveEquip {

inline void Show(const UserArenaUnit&, int /*place*/) { NOT_BUILT("choosing passives in the arena"); }

}  // namespace PopupArenaPassiveEquip
