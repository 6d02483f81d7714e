// The player's guild.
#pragma once

#include "engine/log.h"

namespace GuildManager {

inline int guildPoint() { return NOT_BUILT("the player's guild points"); }  // 0 outside of guilds

}  // namespace GuildManager
