// Places the star signs on a bingo board. Every client shows an event's board alike.
#pragma once

#include <cstdint>
#include <vector>

namespace BingoLayout {

// The pictures of the 25 cells, followed by those of the three special ones.
std::vector<int> PicturesOf(std::uint64_t eventId);

}  // namespace BingoLayout
