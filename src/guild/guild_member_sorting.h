// What lists of guild members can be sorted by, and what each entry says of it.
#pragma once

#include <functional>
#include <string>

#include "core/enums/guild.h"

class GuildMember;

namespace Util {

using EnumData::GuildMemberSortType;

std::string_view GetGuildMemberSortingColumnName(GuildMemberSortType type);  // a key; empty for some

// Below 0 when the first stands before the second: from the least to the greatest, but for offices. All are
// equal in orders that are none.
using GuildMemberComparison = std::function<int(const GuildMember&, const GuildMember&)>;
const GuildMemberComparison& GetGuildMemberSortingFunc(GuildMemberSortType type);

// Throws for orders whose lists show something of their own.
struct GuildMemberCell {
    std::string text;
    bool isTranslated = true;  // names aren't
};
GuildMemberCell GetGuildMemberSortingValue(const GuildMember& member, GuildMemberSortType type);

}  // namespace Util
