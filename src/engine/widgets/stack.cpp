/*
 * Sizes a frame to its shown child widgets and sets them below one another.
 */
#include "engine/widgets/stack.h"

#include "engine/widgets/anchor.h"

namespace engine {

COMPONENT(Stack)

void Stack::Describe(ComponentClass& type) {
    type.Field("gap", &Stack::gap);
    type.Field("top", &Stack::top);
    type.Field("bottom", &Stack::bottom);
    type.Field("minHeight", &Stack::minHeight);
}

void Stack::Reposition() {
    Widget* const frame = object().Get<Widget>();
    if (!frame) return;
    std::vector<Widget*> shown;
    float height = 0;
    for (int i = 0; i < object().childCount(); ++i) {
        const Object& child = *object().Child(i);
        Widget* const widget = child.IsActiveSelf() && !child.Get<Anchor>() ? child.Get<Widget>() : nullptr;
        if (!widget) continue;
        // The inner stack must settle its height before it is added up here.
        if (Stack* const inner = child.Get<Stack>()) inner->Reposition();
        height += widget->height() + (shown.empty() ? 0 : gap);
        shown.push_back(widget);
    }
    frame->SetHeight(std::max(minHeight, height + top + bottom));

    const Rect area = frame->Bounds();
    // The upper end of the children, centred where minHeight leaves room: 110 of children in an
    // inner height of 150 start 20 below its top.
    float y = area.y + bottom + (area.height - top - bottom + height) / 2;
    for (const Widget* const widget : shown) {
        const Vec3 place = widget->object().localPosition();
        y -= widget->height();
        // The pivot is a share of the height from the widget's lower edge, which y now marks.
        widget->object().SetLocalPosition({place.x, y + widget->pivot().y * widget->height(), place.z});
        y -= gap;
    }
}

}  // namespace engine
