// Small helpers for numbers, lists, enumerations, colours and texts.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "core/enum.h"
#include "engine/texture.h"

namespace Util {

// 1234567 is "1,234,567".
std::string Commify(std::int64_t number);
std::string Commify(std::uint64_t number);
inline std::string Commify(int number) { return Commify(std::int64_t{number}); }

// So many percent of a number, rounded down. The first counts in single precision, which shows in large
// numbers.
int Percent(int number, int pct);
int GetValueAsPercent(int max, int percent);

constexpr bool IsInRange(int number, int minIncluded, int maxExcluded) {
    return minIncluded <= number && number < maxExcluded;
}

// Between two whole numbers, halves away from zero; t may lie outside of 0 to 1.
int Lerp(int start, int end, float t);
std::int64_t Lerp(std::int64_t start, std::int64_t end, float t);

namespace detail {
// The element that many steps after the first `current`, around the end; none when it is not in the list.
template <class List, class T>
T Step(const List& list, const T& current, std::size_t steps) {
    const auto at = std::ranges::find(list, current);
    if (at == std::end(list)) return T();
    const auto size = static_cast<std::size_t>(std::size(list));
    return *(std::begin(list) +
             static_cast<std::ptrdiff_t>((static_cast<std::size_t>(at - std::begin(list)) + steps) % size));
}
}  // namespace detail

// The neighbour of an element, around the end; a neutral value for one that is not in the list.
template <class List, class T>
T Next(const List& list, const T& current) {
    return detail::Step(list, current, 1);
}
template <class List, class T>
T Prev(const List& list, const T& current) {
    return detail::Step(list, current, static_cast<std::size_t>(std::size(list)) - 1);
}

// The neighbour of a value among all of its enumeration, around the end.
int NextEnum(const EnumTable& table, int value);
int PrevEnum(const EnumTable& table, int value);
template <Enumeration E>
E NextEnum(E value) {
    return static_cast<E>(NextEnum(TableOf<E>(), ToInt(value)));
}
template <Enumeration E>
E PrevEnum(E value) {
    return static_cast<E>(PrevEnum(TableOf<E>(), ToInt(value)));
}

using EnumData::GetEnumDescription;
template <Enumeration E>
std::vector<std::string> EnumToStringList() {
    std::vector<std::string> texts;
    for (const EnumMember& member : TableOf<E>().members()) {
        texts.push_back(GetEnumDescription(static_cast<E>(member.value)));
    }
    return texts;
}

// The first key whose value is that one, none without.
template <class Map, class Value>
auto GetKey(const Map& map, const Value& value) -> const decltype(map.begin()->first)* {
    for (const auto& entry : map) {
        if (entry.second == value) return &entry.first;
    }
    return nullptr;
}

inline constexpr engine::Rgba white(255, 255, 255), gray(128, 128, 128),
    fairRuledColor(0, 255, 32),                     // a level that a fair rule changed
    yellowNameColor(255, 196, 0);                   // the player's own name among others
std::string ColorToHex(engine::Rgba color);         // "RRGGBB"
constexpr int ConvertColor32(engine::Rgba color) {  // 0xRRGGBBAA
    return color.r << 24 | color.g << 16 | color.b << 8 | color.a;
}

// Lines of a text; an empty one has none.
int GetLineCountInString(std::string_view text);
// How many places a text takes in a field with a limit. Letters beyond Latin take two, except in a global
// build.
int CountAsNarrow(std::string_view text);
// The beginning that fits into so many places, with two for such letters everywhere.
std::string TruncateWithByteCount(std::string_view text, int width);
// Whether a regular expression matches somewhere in a text that is not empty, ignoring case.
bool IsMatch(std::string_view source, std::string_view pattern, bool ignorePatternSpace = false);

}  // namespace Util
