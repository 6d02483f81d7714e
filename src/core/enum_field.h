// Lets templates name the members of the game's enumerations.
#pragma once

#include "core/enum.h"
#include "engine/objects/component_class.h"

namespace engine {

template <AnyEnum E>
requires Enumeration<E>
bool ReadField(Object&, std::string_view text, E& value) {
    const auto read = ParseEnum<E>(text);
    value = read.value_or(value);
    return read.has_value();
}

}  // namespace engine
