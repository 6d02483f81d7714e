// Values that carry their type at run time: variables of templates, arguments of calls by name, tween
// settings.
#pragma once

#include <string>
#include <variant>

#include "engine/math.h"
#include "engine/objects/ref.h"

namespace engine {

class Object;

// A Vec2 is kept as a Vec3.
using Value = std::variant<std::monostate, bool, int, float, std::string, Vec3, Color, Rect, Ref<Object>>;

// The value as T, numbers turned into one another, or T's neutral value.
template <class T>
T ValueAs(const Value& value) {
    if constexpr (std::is_same_v<T, Value>) {
        return value;
    } else if constexpr (std::is_same_v<T, Vec2>) {
        return ValueAs<Vec3>(value).xy();
    } else if constexpr (std::is_same_v<T, std::string_view>) {
        const auto* const text = std::get_if<std::string>(&value);
        return text ? std::string_view(*text) : std::string_view();
    } else if constexpr (std::is_arithmetic_v<T>) {
        if (const int* number = std::get_if<int>(&value)) return static_cast<T>(*number);
        if (const float* number = std::get_if<float>(&value)) return static_cast<T>(*number);
        if (const bool* flag = std::get_if<bool>(&value)) return static_cast<T>(*flag);
        return T();
    } else {
        const T* const same = std::get_if<T>(&value);
        return same ? *same : T();
    }
}

}  // namespace engine
