// What a guild's jobs, rights and boards are called. Texts are keys.
#pragma once

#include <string_view>

#include "core/enums/guild.h"

namespace engine {
class Object;
}

namespace Util {

// Empty for those that players aren't told of.
std::string_view GetGuildJobDesc(EnumData::GuildJopType job);
std::string_view GetGuildPermissionDesc(EnumData::GuildPermission permission);
std::string_view GetGuildBoardTypeLocalString(int boardType);  // 0: all; throws for what is no board

// Shows the mark of a job, one of those below an object: commander, adviser, general, admiral.
void SetGuildJobLabelObj(engine::Object* parent, EnumData::GuildJopType job);

}  // namespace Util
