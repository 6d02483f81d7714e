// A hero's place in the deck that is being put together, in any mode.
#pragma once

#include <cstdint>
#include <optional>

class UserUnit;

struct DeckPlace {
    std::optional<int> squad;    // counts from 1; Util::GetSquadFrameColor has its colour
    std::optional<int> bfIndex;  // the place in the deck, from 0
    bool picked = false;
    bool isSelected = false;  // the hero is picked, or just being placed
};

namespace Util {

DeckPlace GetUnitPickInfos(const UserUnit& unit);
// The serial by which picks name a hero. In the arena it belongs to the run's unit that the hero stands for.
std::uint64_t GetPickSrl(const UserUnit& unit);

}  // namespace Util
