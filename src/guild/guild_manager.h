// The player's guild.
#pragma once

#include "engine/log.h"

namespace GuildManager {

// 0 outside of guilds.
inline int guildPoint() { return NOT_BUILT("the player's guild points"); }
inline int guildMoney() { return NOT_BUILT("the guild's money"); }

}  // namespace GuildManager
