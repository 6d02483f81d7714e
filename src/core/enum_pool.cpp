/*
 * Converts codes and names to enumeration values and back by way of an EnumTable, and throws where
 * no member fits. Both directions share IsMadeOfMembers as their test; text that is no name ends
 * up in the conversion from a number.
 */
#include "core/enum_pool.h"

namespace Wendrake::EnumPool {

namespace {

std::runtime_error NoMember() { return std::runtime_error("Could not parse Enum from int"); }

// Whether a member stands for the value; with flags, whether every one that shares a bit with it lies wholly
// inside.
bool IsMadeOfMembers(const EnumTable& table, int value) {
    if (!table.isFlags()) return table.Find(value) != nullptr;
    return std::ranges::all_of(table.members(), [value](const EnumMember& member) {
        // With members 1 and 6, the value 3 fails: it holds only bit 2 of the 6.
        const int shared = member.value & value;
        return shared == 0 || shared == member.value;
    });
}

}  // namespace

int GetEmum(const EnumTable& table, int intValue) {
    if (table.isFlags()) {
        int allFlags = 0;
        for (const EnumMember& member : table.members()) allFlags |= member.value;
        // With members 1, 2 and 4, the code 13 becomes 5, as 8 belongs to none.
        intValue &= allFlags;
    }
    if (IsMadeOfMembers(table, intValue)) return intValue;
    throw NoMember();
}

int GetEmum(const EnumTable& table, std::string_view strValue) {
    if (const EnumMember* member = table.Find(strValue)) return member->value;
    // Joined names count only for flags; elsewhere such text falls through to the number and then
    // the error.
    if (const auto names = table.isFlags() ? table.ParseNames(strValue) : std::nullopt) return *names;
    if (const auto code = text::Parse<int>(strValue)) return GetEmum(table, *code);
    throw NoMember();
}

std::string GetName(const EnumTable& table, int enumValue) {
    if (IsMadeOfMembers(table, enumValue)) return table.Text(enumValue);
    throw NoMember();
}

}  // namespace Wendrake::EnumPool
