// The rights of a guild's offices. The server decides by the same table.
#pragma once

#include <optional>

#include "core/date_time.h"
#include "core/enums/guild.h"

namespace GuildPermission {

using Job = EnumData::GuildJopType;
using Right = EnumData::GuildPermission;
using enum EnumData::GuildPermission;  // such as GuildPermission::Ban

bool GetPermission(Job job, Right permission);
std::optional<int> GetMaxJobMemberNum(Job job);  // how many members can hold the office; none for no limit

// Whether a member may take the place of a commander who hasn't played for long; advisers and generals come
// before the others.
bool MaySucceed(Job job, DateTime commanderPlayed, DateTime now, bool hasAdviser, bool hasGeneral);

// HasPermission also asks whether the feature is on; without an office it is about the player.
bool HasPermission(Job job, Right permission);
bool HasPermission(Right permission);

}  // namespace GuildPermission
