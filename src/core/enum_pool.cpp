#include "core/enum_pool.h"

namespace Wendrake::EnumPool {

namespace {

[[noreturn]] void Fail() { throw std::runtime_error("Could not parse Enum from int"); }

// Whether every member that shares a bit with the value lies wholly inside it.
bool IsMadeOfMembers(const EnumTable& table, int value) {
    return std::ranges::all_of(table.members(), [value](const EnumMember& member) {
        const int shared = member.value & value;
        return shared == 0 || shared == member.value;
    });
}

}  // namespace

int GetEmum(const EnumTable& table, int intValue) {
    if (!table.isFlags()) return table.Find(intValue) ? intValue : (Fail(), 0);
    int allFlags = 0;
    for (const EnumMember& member : table.members()) allFlags |= member.value;
    intValue &= allFlags;
    return IsMadeOfMembers(table, intValue) ? intValue : (Fail(), 0);
}

int GetEmum(const EnumTable& table, std::string_view strValue) {
    if (const EnumMember* member = table.Find(strValue)) return member->value;
    if (table.isFlags()) {
        if (const auto names = table.ParseNames(strValue)) return *names;
    }
    const auto code = text::Parse<int>(strValue);
    return code ? GetEmum(table, *code) : (Fail(), 0);
}

std::string GetName(const EnumTable& table, int enumValue) {
    const bool known = table.isFlags() ? IsMadeOfMembers(table, enumValue) : table.Find(enumValue) != nullptr;
    return known ? table.Text(enumValue) : (Fail(), "");
}

}  // namespace Wendrake::EnumPool
