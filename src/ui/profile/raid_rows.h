// The beasts in the order in which profiles tell of them.
#pragma once

#include "player/user_options.h"

inline constexpr bool UserOptions::*raidRows[] = {
    &UserOptions::raidBlueDragonEnable, &UserOptions::raidVermilionBirdEnable,
    &UserOptions::raidWhiteTigerEnable, &UserOptions::raidBlackTortoiseEnable};
inline bool IsOpen(bool UserOptions::*raid) { return UserOptions::instance().*raid; }
