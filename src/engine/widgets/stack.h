// A frame around widgets that stand below one another. Hidden ones take no room, and the frame is as high as
// the others need; children with an Anchor keep their own places.
//     <Sprite sprite="frame" size="760,0"/><Stack gap="12" top="90" bottom="120"/>
#pragma once

#include "engine/widgets/widget.h"

namespace engine {

class Stack : public Component {
public:
    static void Describe(ComponentClass& type);

    float gap = 0;              // the space between two widgets
    float top = 0, bottom = 0;  // the space that the frame keeps free
    float minHeight = 0;

    void Reposition();
    void OnLateUpdate() final { Reposition(); }
};

}  // namespace engine
