// The options that open the raids on the four beasts, in the order of the rows in profiles.
#pragma once

#include "player/user_options.h"

inline constexpr bool UserOptions::*raidRows[] = {
    &UserOptions::raidBlueDragonEnable, &UserOptions::raidVermilionBirdEnable,
    &UserOptions::raidWhiteTigerEnable, &UserOptions::raidBlackTortoiseEnable};
inline bool IsOpen(bool UserOptions::*raid) { return UserOptions::instance().*raid; }
