// What the offices of a guild allow. The server decides by the same table.
#pragma once

#include <optional>

#include "core/date_time.h"
#include "core/enums/guild.h"

namespace GuildPermission {

using Job = EnumData::GuildJopType;
using Right = EnumData::GuildPermission;
using enum EnumData::GuildPermission;  // GuildPermission::Ban

bool GetPermission(Job job, Right permission);
std::optional<int> GetMaxJobMemberNum(Job job);  // how many can hold the office; none: as many as want

// Who may take the place of a commander who hasn't played for long; advisers and generals before the others.
bool MaySucceed(Job job, DateTime commanderPlayed, DateTime now, bool hasAdviser, bool hasGeneral);

// The same while the features that it is about are there; and for the player.
bool HasPermission(Job job, Right permission);
bool HasPermission(Right permission);

}  // namespace GuildPermission
