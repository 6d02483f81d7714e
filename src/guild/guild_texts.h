// The names of a guild's jobs, rights and boards, as keys of the texts.
#pragma once

#include <string_view>

#include "core/enums/guild.h"

namespace engine {
class Object;
}

namespace Util {

// Both functions answer an empty text for values that players aren't told.
std::string_view GetGuildJobDesc(EnumData::GuildJopType job);
std::string_view GetGuildPermissionDesc(EnumData::GuildPermission permission);
std::string_view GetGuildBoardTypeLocalString(int boardType);  // 0: all boards; throws for an unknown type

// Shows the mark of a job, which is one of the children of `parent`: commander, adviser, general, admiral.
void SetGuildJobLabelObj(engine::Object* parent, EnumData::GuildJopType job);

}  // namespace Util
