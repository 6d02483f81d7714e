/*
 * Gives a group of widgets the window through which it is seen.
 */
#include "engine/widgets/panel.h"

namespace engine {

COMPONENT(Panel)

void Panel::Describe(ComponentClass& type) {
    DrawGroup::Describe(type);
    type.Field("alpha", &Panel::alpha);
    type.Field("viewCenter", &Panel::viewCenter);
    type.Field("viewSize", &Panel::viewSize);
    type.Field("clipOffset", &Panel::clipOffset);
    type.Field("clips", &Panel::clips);
}

Rect Panel::View() const {
    // Centre 0,0, size 1280 by 720 and offset 0,-100 put the lower left corner at -640,-460.
    const Vec2 corner = viewCenter + clipOffset - viewSize / 2;
    return {corner.x, corner.y, viewSize.x, viewSize.y};
}

void Panel::OnAwake(bool awake) {
    ++changes;
    DrawGroup::OnAwake(awake);
}

}  // namespace engine
