// Which star sign lies on which cell of a bingo board. Every client shows an event's board alike.
#pragma once

#include <cstdint>
#include <vector>

namespace BingoLayout {

// Of the 25 cells, and of the three special ones after them.
std::vector<int> PicturesOf(std::uint64_t eventId);

}  // namespace BingoLayout
