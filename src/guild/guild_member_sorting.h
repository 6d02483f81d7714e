// The orders for lists of guild members, and the text of each cell.
#pragma once

#include <functional>
#include <string>

#include "core/enums/guild.h"

class GuildMember;

namespace Util {

using EnumData::GuildMemberSortType;

// The name of a column: a key of the texts, empty for some columns.
std::string_view GetGuildMemberSortingColumnName(GuildMemberSortType type);

// Compares two members: below 0 when the first stands before the second. All go from the least to the
// greatest, except offices. Types without an order find all members equal.
using GuildMemberComparison = std::function<int(const GuildMember&, const GuildMember&)>;
const GuildMemberComparison& GetGuildMemberSortingFunc(GuildMemberSortType type);

// The text of a member's cell. Throws for types whose screens show texts of their own.
struct GuildMemberCell {
    std::string text;
    bool isTranslated = true;  // false for names
};
GuildMemberCell GetGuildMemberSortingValue(const GuildMember& member, GuildMemberSortType type);

}  // namespace Util
