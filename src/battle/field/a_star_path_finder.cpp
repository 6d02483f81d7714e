/*
 * Keeps a grid of tiles and looks for a way from one to another. SetMap has to come first, as
 * without it no tile is passable. FindPath swaps a blocked goal for a passable one by
 * GetAroundPassablePosition, then opens tiles outward from the start, the most promising first,
 * and follows parent links back to build the answer. A search keeps its state in local variables
 * and leaves the map alone.
 */
#include "battle/field/a_star_path_finder.h"

#include <algorithm>
#include <climits>
#include <stdexcept>

using Position = AStarPathFinder::ArrayPosition;

static int Distance(Position a, Position b) { return std::abs(a.row - b.row) + std::abs(a.col - b.col); }

void AStarPathFinder::SetMap(std::vector<AStarNode> map, int rows, int columns) {
    // The product is taken in ptrdiff_t, so that large sides don't overflow an int. A refused map
    // leaves the old one in place.
    if (rows < 0 || columns < 0 || std::ssize(map) != std::ptrdiff_t{rows} * columns)
        throw std::invalid_argument("a map needs a node on each of its places");
    m_map = std::move(map);
    m_rows = rows;
    m_columns = columns;
}

bool AStarPathFinder::IsPassable(int row, int col) const {
    return row >= 0 && row < m_rows && col >= 0 && col < m_columns &&
           !m_map[static_cast<std::size_t>(row * m_columns + col)].impassable;
}

std::vector<Position> AStarPathFinder::FindPath(Position start, Position goal, int loopLimit) const {
    if (!IsPassable(goal.row, goal.col)) goal = GetAroundPassablePosition(goal, start);
    if (Distance(start, goal) == 0) return {goal};
    // visit uses the start as an index without a test of its own.
    if (start.row < 0 || start.row >= m_rows || start.col < 0 || start.col >= m_columns) return {};

    struct Visit {
        Position at;
        int estimate;
        std::size_t parent;
        bool isOpen = true;
    };
    std::vector<Visit> visits;  // in the order in which they were found; the first is the start
    std::vector<bool> isKnown(m_map.size());
    const auto visit = [&](int row, int col, std::size_t parent) {
        const auto index = static_cast<std::size_t>(row * m_columns + col);
        if (isKnown[index]) return;
        isKnown[index] = true;
        const Position at{row, col, m_map[index].cost};
        // Steps already taken don't count. A tile 3 from the goal with cost 1 gets 5 and goes
        // before one 2 away with cost 2, which gets 6.
        visits.push_back({at, Distance(at, goal) + 2 * at.cost, parent});
    };
    const auto wayTo = [&](std::size_t index) {
        std::vector<Position> way;
        for (; index != 0; index = visits[index].parent) way.push_back(visits[index].at);
        std::ranges::reverse(way);
        return way;
    };

    visit(start.row, start.col, 0);
    for (int steps = 1;; ++steps) {
        const auto nearest = std::ranges::min_element(
            visits, {}, [](const Visit& each) { return each.isOpen ? each.estimate : INT_MAX; });
        // Closed tiles count as INT_MAX, so a closed one comes out on top only when none is open.
        if (!nearest->isOpen) return {};
        const auto index = static_cast<std::size_t>(nearest - visits.begin());
        // With a limit of 1, the first step opens the start's neighbours and the second returns
        // the way to the best of them.
        if (loopLimit > 0 && steps > loopLimit) return wayTo(index);
        nearest->isOpen = false;
        // Copied, because visit grows the vector and leaves nearest dangling.
        const Position at = nearest->at;
        for (const auto [row, col] : {std::pair(-1, 0), {0, -1}, {0, 1}, {1, 0}}) {
            if (!IsPassable(at.row + row, at.col + col)) continue;
            visit(at.row + row, at.col + col, index);
            // If the neighbour was known already, the last entry is an older tile. That can't be
            // the goal, or the search would have ended there.
            if (Distance(visits.back().at, goal) == 0) return wayTo(visits.size() - 1);
        }
    }
}

Position AStarPathFinder::GetAroundPassablePosition(Position blocked, Position start) const {
    // After so many steps the spiral has seen the whole map.
    const int farthest = std::max({std::abs(blocked.row), std::abs(blocked.col),
                                   std::abs(m_rows - blocked.row), std::abs(m_columns - blocked.col)}) *
                             2 +
                         2;
    constexpr std::pair<int, int> directions[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
    Position at = blocked, best = blocked;
    int bestScore = INT_MAX, lastLeg = INT_MAX;
    // Legs are 1, 1, 2, 2, 3, 3 tiles long and so on. From (5, 5) they visit (5, 6), then (6, 6),
    // then (6, 5) and (6, 4).
    for (int leg = 0; leg / 2 < farthest && leg <= lastLeg; ++leg)
        for (int step = 0; step <= leg / 2; ++step) {
            at.row += directions[leg % 4].first;
            at.col += directions[leg % 4].second;
            if (!IsPassable(at.row, at.col)) continue;
            // After the first hit the spiral finishes this leg and one more, to have a few tiles
            // to compare.
            if (lastLeg == INT_MAX) lastLeg = leg + 1;
            if (const int score = blocked.cost * Distance(at, start); score < bestScore) {
                bestScore = score;
                best = {at.row, at.col, 0};
            }
        }
    return best;
}
