// Neighbours in lists and enumerations, and keys by their values.
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "core/enum.h"

namespace Util {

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

// The names that players read for the members.
template <Enumeration E>
std::vector<std::string> EnumToStringList() {
    std::vector<std::string> texts;
    for (const EnumMember& member : TableOf<E>().members())
        texts.push_back(EnumData::GetEnumDescription(static_cast<E>(member.value)));
    return texts;
}

// The first key with that value, or none.
template <class Map, class Value>
auto GetKey(const Map& map, const Value& value) -> const decltype(map.begin()->first)* {
    for (const auto& entry : map) {
        if (entry.second == value) return &entry.first;
    }
    return nullptr;
}

}  // namespace Util
