// A quick way through a grid, not always the shortest: the search follows whatever lies nearest to the goal.
// Units on the battle map move by QuickPathFinderContext.
#pragma once

#include <vector>

class AStarPathFinder {
public:
    struct AStarNode {
        bool impassable = false;
        int cost = 1;
    };
    struct ArrayPosition {
        int row = 0, col = 0, cost = 0;
    };

    void SetMap(std::vector<AStarNode> map, int rows, int columns);  // row after row
    bool IsPassable(int row, int col) const;

    // The way from the tile after the start to the goal, or to the best tile near a goal that is blocked.
    // Empty when there is no way. With a limit above 0 the search ends after so many steps, and gives the way
    // that far.
    std::vector<ArrayPosition> FindPath(ArrayPosition start, ArrayPosition goal, int loopLimit = 0) const;
    // A passable tile near a blocked one: among the first that a spiral meets, the one nearest to the start.
    // When the blocked tile costs nothing, the very first.
    ArrayPosition GetAroundPassablePosition(ArrayPosition blocked, ArrayPosition start) const;

private:
    std::vector<AStarNode> m_map;
    int m_rows = 0, m_columns = 0;
};
