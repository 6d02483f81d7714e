// Enumerations that know their names. ENUM declares one and keeps the text of its member list, from which the
// table of names is made when it is first asked for:
//     ENUM(GuildAcceptType, auto_, review, never)
//     EnumName(GuildAcceptType::auto_) == "auto"     ParseEnum<GuildAcceptType>("never")
// Members are plain names with plain numbers. The underscore that keeps a name from being a C++ keyword is no
// part of its text. CLASS_ENUM does the same inside a class; the members of a FLAGS_ENUM are bits.
#pragma once

#include <algorithm>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/drawing/text.h"

struct EnumDeclaration {
    std::string_view name, members;
    bool isFlags = false;  // the members are bits, and a value may hold several

    constexpr std::size_t CountMembers() const {
        return static_cast<std::size_t>(1 + std::ranges::count(members, ','));
    }
};

#define ENUM(Name, ...)                    \
    enum class Name : int { __VA_ARGS__ }; \
    constexpr EnumDeclaration DeclarationOf(Name) { return {#Name, #__VA_ARGS__}; }

#define CLASS_ENUM(Name, ...)              \
    enum class Name : int { __VA_ARGS__ }; \
    friend constexpr EnumDeclaration DeclarationOf(Name) { return {#Name, #__VA_ARGS__}; }

#define FLAGS_ENUM(Name, ...)              \
    enum class Name : int { __VA_ARGS__ }; \
    constexpr EnumDeclaration DeclarationOf(Name) { return {#Name, #__VA_ARGS__, true}; }

// The names that players read for the members of an enumeration, in the order of its declaration.
#define ENUM_DESCRIPTIONS(Name, ...)                                             \
    inline std::span<const std::string_view> DescriptionsOf(Name) {              \
        static constexpr std::string_view texts[] = {__VA_ARGS__};               \
        static_assert(std::size(texts) == DeclarationOf(Name()).CountMembers()); \
        return texts;                                                            \
    }

template <class E>
concept Enumeration = requires(E value) {
    DeclarationOf(value);
};

template <class E>
requires std::is_enum_v<E>
constexpr int ToInt(E value) { return static_cast<int>(value); }

template <class E>
concept FlagsEnumeration = Enumeration<E> && DeclarationOf(E{})
.isFlags;

template <FlagsEnumeration E>
constexpr E operator|(E a, E b) {
    return E(ToInt(a) | ToInt(b));
}
template <FlagsEnumeration E>
constexpr E operator&(E a, E b) {
    return E(ToInt(a) & ToInt(b));
}
template <FlagsEnumeration E>
constexpr E& operator|=(E& a, E b) {
    return a = a | b;
}

struct EnumMember {
    std::string_view name;
    int value;
    int order;  // the member's place in the declaration
};

// The members of one enumeration by value, compared as unsigned numbers, so that negative ones come last.
// Names that share a value are members of their own; the first of them is the value's text.
class EnumTable {
public:
    explicit EnumTable(const EnumDeclaration& declaration);

    const std::vector<EnumMember>& members() const { return m_members; }
    bool isFlags() const { return m_isFlags; }

    const EnumMember* Find(int value) const;
    const EnumMember* Find(std::string_view name) const;
    // The member's name; for flags the names that make up the value, joined by ", "; otherwise its digits.
    std::string Text(int value) const;
    // A name, or several with commas between them; blanks around each are ignored.
    std::optional<int> ParseNames(std::string_view names) const;

private:
    std::vector<EnumMember> m_members;
    bool m_isFlags;
};

template <Enumeration E>
const EnumTable& TableOf() {
    static const EnumTable table(DeclarationOf(E{}));
    return table;
}

template <Enumeration E>
std::string EnumName(E value) {
    return TableOf<E>().Text(ToInt(value));
}

// The value of a name, of names joined by commas, or of a number, which need not be a member's.
template <Enumeration E>
std::optional<E> ParseEnum(std::string_view text) {
    auto value = text::Parse<int>(text);
    if (!value) value = TableOf<E>().ParseNames(text);
    return value ? std::optional(static_cast<E>(*value)) : std::nullopt;
}

namespace EnumData {

// The member's description, or its name when it has none.
template <Enumeration E>
std::string GetEnumDescription(E value) {
    if constexpr (requires { DescriptionsOf(value); }) {
        if (const EnumMember* member = TableOf<E>().Find(ToInt(value))) {
            return std::string(DescriptionsOf(value)[member->order]);
        }
    }
    return EnumName(value);
}

}  // namespace EnumData
