// The strict conversions between enumerations and the codes and names that scripts and server replies carry:
// what no member stands for is an error.
#pragma once

#include "core/enum.h"

namespace Wendrake::EnumPool {

// The member with that code, or, in an enumeration of flags, the members that make it up; bits that belong to
// no member are dropped.
int GetEmum(const EnumTable& table, int intValue);
// The member with that name, or else with the code that the text gives.
int GetEmum(const EnumTable& table, std::string_view strValue);
std::string GetName(const EnumTable& table, int enumValue);

template <Enumeration E>
E GetEmum(int intValue) {
    return static_cast<E>(GetEmum(TableOf<E>(), intValue));
}

template <Enumeration E>
E GetEmum(std::string_view strValue) {
    return static_cast<E>(GetEmum(TableOf<E>(), strValue));
}

template <Enumeration E>
std::string GetName(E enumValue) {
    return GetName(TableOf<E>(), ToInt(enumValue));
}

}  // namespace Wendrake::EnumPool
