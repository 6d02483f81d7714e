// Spells of players that change in which order units take their turns. Each works once.
#pragma once

#include <optional>

#include "engine/log.h"

class UnitData;

namespace OrderSpells {

inline bool TakePauseOrder(UnitData&) { return NOT_BUILT("spells of players"); }  // it lets this turn pass
inline std::optional<std::size_t> TakeSwapOrder(UnitData&) {                      // its place from now on
    NOT_BUILT("spells of players");
    return std::nullopt;
}

}  // namespace OrderSpells
