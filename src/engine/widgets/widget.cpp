/*
 * Keeps the rectangle and the fading of widgets. A new size or pivot is passed on at once to the
 * anchors of the direct children, while opacity is worked out on demand by walking outwards.
 */
#include "engine/widgets/widget.h"

#include "engine/objects/stage.h"
#include "engine/widgets/anchor.h"
#include "engine/widgets/panel.h"

namespace engine {

COMPONENT(Widget)

float Fading::shownAlpha() const {
    // The sum moves when a Fading comes or goes or the tree's version changes, so the kept m_outer
    // is looked up again before it could point at a destroyed one. Opacities multiply: 0.5 within
    // 0.5 shows as 0.25.
    const unsigned now = changes + Stage::Current().treeVersion();
    if (m_asOf != now) {
        m_asOf = now;
        const Object* const parent = place().parent();
        m_outer = parent ? parent->GetInParents<Fading>() : nullptr;
    }
    return opacity() * (m_outer ? m_outer->shownAlpha() : 1);
}

void Widget::Describe(ComponentClass& type) {
    type.Field("size", &Widget::size, &Widget::SetSize);
    type.Field("pivot", &Widget::pivot, &Widget::SetPivot);
    type.Field("depth", &Widget::depth, &Widget::SetDepth);
    type.Field("color", &Widget::color, &Widget::SetColor);
    type.Field("alpha", &Widget::alpha, &Widget::SetAlpha);
}

Panel* Widget::panel() const { return object().GetInParents<Panel>(); }

void Widget::SetSize(Vec2 size) {
    if (std::exchange(m_size, size) != size) FitChildren();
}
void Widget::SetPivot(Vec2 pivot) {
    if (std::exchange(m_pivot, pivot) != pivot) FitChildren();
}
void Widget::FitChildren() {
    if (!object().IsActive()) return;  // hidden children are fitted when they are created
    for (int i = 0; i < object().childCount(); ++i)
        if (auto* const anchor = object().Child(i)->Get<Anchor>()) anchor->Apply();
}
void Widget::SetColor(Color color) { m_color = color; }

void Widget::OnAwake(bool awake) {
    ++changes;
    Drawable::OnAwake(awake);
}

Rect InAxesOf(const Object& other, const Object& object, const Rect& area) {
    Vec2 low{std::numeric_limits<float>::max(), std::numeric_limits<float>::max()}, high = low * -1;
    // All four corners are needed because the objects may be turned against each other: a 2 by 2
    // square turned by 45 degrees needs about 2.83 each way, which two opposite corners alone
    // would miss.
    for (const Vec2 corner : {Vec2{0, 0}, Vec2{0, 1}, Vec2{1, 0}, Vec2{1, 1}}) {
        const Vec2 inScene = object.placement().Apply(Vec2{area.x, area.y} + corner * area.size());
        const Vec2 place = other.placement().Undo(inScene).xy();
        low = {std::min(low.x, place.x), std::min(low.y, place.y)};
        high = {std::max(high.x, place.x), std::max(high.y, place.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

std::optional<Rect> BoundsOfWidgets(const Object& other, const Object& tree, bool withInactive) {
    // Stays empty until an enabled widget is met, so "no widgets" differs from an empty area at
    // the origin.
    std::optional<Rect> all;
    for (const Widget* const widget : tree.GetAllInChildren<Widget>(withInactive)) {
        if (!widget->IsEnabled()) continue;
        const Rect own = InAxesOf(other, widget->object(), widget->Bounds());
        all = all ? all->With(own) : own;
    }
    return all;
}

}  // namespace engine
