// The guild's main screen, over the world map.
#pragma once

#include "engine/log.h"

namespace GuildPanelMain {

inline bool isVisible() { return false; }
inline void Show() { NOT_BUILT("the guild's main screen"); }
inline void Hide() {}

}  // namespace GuildPanelMain
