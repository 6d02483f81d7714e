// Grid and Table put their children in order when they start, and whenever told to. Hidden children take no
// room.
#pragma once

#include "engine/objects/object.h"

namespace engine {

// Cells of one size. Without a limit there is one line.
class Grid : public Component {
public:
    static void Describe(ComponentClass& type);

    Vec2 cellSize{100, 100};
    int perLine = 0;
    bool downwards = false;  // fills columns, not rows
    // The point of the whole grid that lies at the object's place: 0,1 is the first cell's.
    Vec2 pivot{0, 1};

    void Reposition();
    void OnStarted() final { Reposition(); }
};

// Rows as high and columns as wide as what stands in them. The upper left corner lies at the object's place.
class Table : public Component {
public:
    static void Describe(ComponentClass& type);

    int columns = 1;  // 0: all in one row
    Vec2 padding;     // around each cell
    bool upwards = false;

    void Reposition();
    void OnStarted() final { Reposition(); }
};

}  // namespace engine
