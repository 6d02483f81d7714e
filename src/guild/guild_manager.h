// The player's guild.
#pragma once

#include "core/date_time.h"
#include "engine/callback.h"
#include "engine/routine.h"

struct GuildWeeklyMission;

namespace GuildManager {

// 0 outside of guilds.
inline int guildPoint() { return NOT_BUILT("the player's guild points"); }
inline int guildMoney() { return NOT_BUILT("the guild's money"); }
inline DateTime regDate() { return NOT_BUILT("since when the guild is there"); }

// Takes the reward of last week's missions, shows it, and ends in every case.
inline engine::Routine CheckGuildWeeklyMission() {
    NOT_BUILT("rewards of a guild's weekly missions");
    co_return;
}

// Calls back with the mission that gives a scenario a fourth stamp, if the guild has one; its missions are
// asked from the server when they aren't known yet.
inline void Request4thStampMission(engine::Callback<void(const GuildWeeklyMission&)> /*callback*/) {
    NOT_BUILT("missions of the guild");
}

}  // namespace GuildManager
