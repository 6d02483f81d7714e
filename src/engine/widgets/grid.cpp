/*
 * Lays out the active children of an object in their order whenever Reposition is called; inactive
 * ones take no place. Grid places cells by index alone, at equal steps. Table works in two passes:
 * it measures the widgets of each child to find the width of every column and the height of every
 * row, then places the children. Both leave z as it is.
 */
#include "engine/widgets/grid.h"

#include "engine/widgets/widget.h"

namespace engine {

COMPONENT(Grid)
COMPONENT(Table)

namespace {

std::vector<Object*> ShownChildren(const Object& object) {
    std::vector<Object*> shown;
    for (int i = 0; i < object.childCount(); ++i)
        if (object.Child(i)->IsActiveSelf()) shown.push_back(object.Child(i));
    return shown;
}

}  // namespace

void Grid::Describe(ComponentClass& type) {
    type.Field("cellSize", &Grid::cellSize);
    type.Field("perLine", &Grid::perLine);
    type.Field("downwards", &Grid::downwards);
    type.Field("pivot", &Grid::pivot);
    type.Operation("Reposition", &Grid::Reposition);
}

void Grid::Reposition() {
    const auto cells = ShownChildren(object());
    const int count = static_cast<int>(cells.size());
    if (count == 0) return;
    // Seven cells with perLine 3 give a length of 3 and 6 / 3 + 1 = 3 lines. Without a positive
    // perLine all share one line.
    const int length = perLine > 0 ? std::min(perLine, count) : count, lines = (count - 1) / length + 1;
    // The span from the first cell's position to the last's, not the outer size: 3 by 3 cells of
    // 100 by 50 span 200 by 100.
    const Vec2 whole = cellSize * (downwards ? Vec2(lines - 1, length - 1) : Vec2(length - 1, lines - 1));
    for (int i = 0; i < count; ++i) {
        const auto place = static_cast<float>(i % length), line = static_cast<float>(i / length);
        const Vec2 cell = downwards ? Vec2{line, place} : Vec2{place, line};
        // With a pivot of 0.5,0.5 those cells get x from -100 to 100 and y from 50 down to -50.
        cells[i]->SetLocalPosition({cell.x * cellSize.x - pivot.x * whole.x,
                                    (1 - pivot.y) * whole.y - cell.y * cellSize.y,
                                    cells[i]->localPosition().z});
    }
}

void Table::Describe(ComponentClass& type) {
    type.Field("columns", &Table::columns);
    type.Field("padding", &Table::padding);
    type.Field("upwards", &Table::upwards);
    type.Operation("Reposition", &Table::Reposition);
}

void Table::Reposition() {
    const auto cells = ShownChildren(object());
    if (cells.empty()) return;
    const std::size_t perRow = columns > 0 ? static_cast<std::size_t>(columns) : cells.size();
    std::vector<Rect> areas;
    // The number of rows is rounded up, so the last row may be partly filled.
    std::vector<float> widths(perRow), heights((cells.size() - 1) / perRow + 1);
    for (std::size_t i = 0; i < cells.size(); ++i) {
        // The area is relative to the cell's own place, which is about to change.
        Rect area = BoundsOfWidgets(object(), *cells[i]).value_or(Rect());
        area.x -= cells[i]->localPosition().x;
        area.y -= cells[i]->localPosition().y;
        areas.push_back(area);
        widths[i % perRow] = std::max(widths[i % perRow], area.width + 2 * padding.x);
        heights[i / perRow] = std::max(heights[i / perRow], area.height + 2 * padding.y);
    }
    float y = 0;
    for (std::size_t row = 0; row < heights.size(); ++row) {
        // Here y is the upper edge of the row: upwards the first row stands on 0, otherwise it
        // hangs from 0.
        if (upwards) y += heights[row];
        float x = 0;
        for (std::size_t i = row * perRow; i < std::min(cells.size(), (row + 1) * perRow); ++i) {
            const Rect& area = areas[i];
            // Puts the area's upper left corner, not the child's origin, at the padding: an area
            // from -20 to 20 with x 0 and padding 5 moves the child to 25, so its left edge is at
            // 5.
            cells[i]->SetLocalPosition(
                {x + padding.x - area.x, y - padding.y - area.height - area.y, cells[i]->localPosition().z});
            x += widths[i % perRow];
        }
        if (!upwards) y -= heights[row];
    }
}

}  // namespace engine
