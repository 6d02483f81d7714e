// Keeps a widget or a panel's window in its place when what it hangs in changes its size: the widget or the
// window of its parent, or the screen.
//     <Anchor margin="16,8,16,8"/>             covers it but for these margins (left, bottom, right, top)
//     <Anchor at="1,1" offset="-20,-20"/>      its pivot stays at the upper right corner
//     <Anchor min="0,1" max="1,1"/>            as wide as the whole, at the upper edge
//     <Anchor covers="1680,960"/>              in its middle; grows, with all that hangs in it, until a
//                                              picture of this size covers the whole
#pragma once

#include "engine/drawing/texture.h"
#include "engine/widgets/widget.h"

namespace engine {

class Anchor : public Component {
public:
    static void Describe(ComponentClass& type);

    std::optional<Vec2> at;     // the point of the whole to stay at, from its lower left corner
    Vec2 min{0, 0}, max{1, 1};  // without `at`, the part to cover; where both are equal, the size stays
    Border margin;
    Vec2 offset;
    std::optional<Vec2> covers;

    void Apply();
    void OnCreated() final { Apply(); }
};

}  // namespace engine
