// How a hero stands in the deck that is being put together, in whatever mode.
#pragma once

#include <cstdint>
#include <optional>

class UserUnit;

struct DeckPlace {
    std::optional<int> squad;    // from 1; Util::GetSquadFrameColor has its colour
    std::optional<int> bfIndex;  // the place, from 0
    bool picked = false;
    bool isSelected = false;  // picked, or just being placed
};

namespace Util {

DeckPlace GetUnitPickInfos(const UserUnit& unit);
// Picks name heroes by this. In the arena that is what its run has handed out, for which the hero stands.
std::uint64_t GetPickSrl(const UserUnit& unit);

}  // namespace Util
