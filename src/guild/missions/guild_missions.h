// The weekly missions of the player's guild: features report here what the player has done.
#pragma once

#include <initializer_list>

#include "core/enums/missions.h"
#include "core/json.h"

namespace GuildMissions {

// When the server hears of it: at once, or with the next Flush.
enum class FlushType { Immediately, Manually };

// The values say what it is about: an item, a class, goods.
inline void OnUpdateMission(EnumData::GuildMissionCheckType, int /*amount*/, FlushType,
                            std::initializer_list<int> /*values*/ = {}) {
    NOT_BUILT("missions of the guild that count what players do");
}
inline void Flush() {}

// Takes over what the packet of a guild's reply tells of them: "guildMissions" and the like.
inline void Read(const JsonObject& /*packet*/) {}
inline void Clear() {}  // the player is in another guild

}  // namespace GuildMissions
