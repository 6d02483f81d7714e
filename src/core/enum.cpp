/*
 * Builds a table of names and values from the text of an enumeration's member list, and looks
 * members up in both directions. The constructor numbers the members as C++ does and sorts them by
 * unsigned value; the search by value and the splitting of flags in Text both rely on that order.
 */
#include "core/enum.h"

namespace {

// C++ keywords, and no other members, are plain lower-case letters with an underscore behind.
std::string_view WithoutKeywordMark(std::string_view name) {
    // In "auto_" the first other character is the last one, so the mark goes; "unused_GetItem"
    // keeps its underscore.
    const bool marked =
        name.find_first_not_of("abcdefghijklmnopqrstuvwxyz") == name.size() - 1 && name.back() == '_';
    return marked ? name.substr(0, name.size() - 1) : name;
}

}  // namespace

EnumTable::EnumTable(const EnumDeclaration& declaration) : m_isFlags(declaration.isFlags) {
    int next = 0;
    for (const std::string_view part : text::Split(declaration.members, ',')) {
        const auto equals = part.find('=');
        if (equals != part.npos) {
            const auto number = text::Parse<int>(part.substr(equals + 1));
            // An expression such as 1 << 2 compiles as an enumerator but throws here, when the
            // table is made.
            if (!number)
                throw std::logic_error("ENUM " + std::string(declaration.name) + ": plain numbers only");
            next = *number;
        }
        const auto name = WithoutKeywordMark(text::Trim(part.substr(0, equals)));
        m_members.push_back({name, next++, static_cast<int>(m_members.size())});
    }
    // Stable, so that among equal values the first declared stays in front, where lower_bound
    // finds it.
    std::ranges::stable_sort(m_members, {}, [](const EnumMember& member) { return unsigned(member.value); });
}

const EnumMember* EnumTable::Find(int value) const {
    const auto found = std::ranges::lower_bound(
        m_members, unsigned(value), {}, [](const EnumMember& member) { return unsigned(member.value); });
    return found != m_members.end() && found->value == value ? &*found : nullptr;
}

const EnumMember* EnumTable::Find(std::string_view name) const {
    const auto found = std::ranges::find(m_members, name, &EnumMember::name);
    return found != m_members.end() ? &*found : nullptr;
}

std::string EnumTable::Text(int value) const {
    if (const EnumMember* member = Find(value)) return std::string(member->name);
    if (!m_isFlags || value == 0) return std::to_string(value);
    std::string names;
    int rest = value;
    // From the highest value down, so that a member of several bits goes before its single bits.
    // With A = 1, B = 2 and C = 4, 5 takes C, then puts A in front: "A, C". Bits left over turn
    // the whole text into digits.
    for (const EnumMember& member : std::views::reverse(m_members)) {
        if (member.value == 0 || (rest & member.value) != member.value) continue;
        rest &= ~member.value;
        names.insert(0, names.empty() ? "" : ", ").insert(0, member.name);
    }
    return rest == 0 ? names : std::to_string(value);
}

std::optional<int> EnumTable::ParseNames(std::string_view names) const {
    int value = 0;
    for (const std::string_view part : text::Split(names, ',')) {
        const EnumMember* member = Find(text::Trim(part));
        if (!member) return {};
        value |= member->value;
    }
    return value;
}
