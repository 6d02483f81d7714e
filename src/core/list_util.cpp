/*
 * Finds a value's neighbour by its place in the enumeration's table, not by arithmetic, so gaps
 * between the numbers do not matter.
 */
#include "core/list_util.h"

// A value that no member has gives the first member, just as the last member does.
int Util::NextEnum(const EnumTable& table, int value) {
    const auto& members = table.members();
    const auto at = std::ranges::find(members, value, &EnumMember::value);
    return (at == members.end() || at + 1 == members.end() ? members.front() : at[1]).value;
}
int Util::PrevEnum(const EnumTable& table, int value) {
    const auto& members = table.members();
    const auto at = std::ranges::find(members, value, &EnumMember::value);
    return (at == members.end() || at == members.begin() ? members.back() : at[-1]).value;
}
