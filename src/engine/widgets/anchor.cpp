/*
 * Computes the place, and where asked the size or scale, of an object from the rectangle that its
 * parent offers. Apply first finds that rectangle, then either scales the object to cover it or
 * fits each axis on its own. It runs once on creation and has to be called again when the parent's
 * rectangle or a field changes.
 */
#include "engine/widgets/anchor.h"

#include "engine/widgets/panel.h"
#include "engine/widgets/ui_root.h"

namespace engine {

COMPONENT(Anchor)

static bool ReadField(Object& owner, std::string_view text, Border& value) {
    Rect numbers;
    const bool isGood = ReadField(owner, text, numbers);
    value = {numbers.x, numbers.y, numbers.width, numbers.height};
    return isGood;
}

void Anchor::Describe(ComponentClass& type) {
    type.Field("at", &Anchor::at);
    type.Field("min", &Anchor::min);
    type.Field("max", &Anchor::max);
    type.Field("margin", &Anchor::margin);
    type.Field("offset", &Anchor::offset);
    type.Field("covers", &Anchor::covers);
}

void Anchor::Apply() {
    const Object* const parent = object().parent();
    if (!parent) return;
    Rect whole;
    const Panel* const window = parent->Get<Panel>();
    // The order decides: a widget on the parent wins over a clipping panel there, and the root's
    // view counts only when the parent has neither.
    if (const Widget* const frame = parent->Get<Widget>()) {
        whole = frame->Bounds();
    } else if (window && window->clips) {
        whole = {window->viewCenter.x - window->viewSize.x / 2, window->viewCenter.y - window->viewSize.y / 2,
                 window->viewSize.x, window->viewSize.y};
    } else if (const UIRoot* const root = parent->GetInParents<UIRoot>()) {
        whole = InAxesOf(*parent, root->object(), root->View());
    }

    if (covers) {
        // Never shrinks, and the larger ratio wins so that no edge stays bare: a whole of 2100 by
        // 960 with covers 1680,960 gives 1.25 and 1, so 1.25 for both axes.
        const float scale = std::max({1.0f, whole.width / covers->x, whole.height / covers->y});
        object().SetLocalScale(Vec2{scale, scale});
        object().SetLocalPosition({whole.center().x, whole.center().y, object().localPosition().z});
        return;
    }
    Widget* const widget = object().Get<Widget>();
    Panel* const panel = object().Get<Panel>();
    const Vec2 pivot = widget ? widget->pivot() : Vec2{0.5f, 0.5f};
    Vec2 size = widget ? widget->size() : panel ? panel->viewSize : Vec2(), place;
    const auto fit = [](float start, float length, float from, float to, float before, float after,
                        float pivot, float offset, float& size, float& place) {
        // A whole from 0 to 1000, covered from 0 to 1 with margins of 16 and a pivot of 0.5, gives
        // size 968 and place 500. With equal ends the size stays and the margins don't count.
        if (from != to) {
            size = length * (to - from) - before - after;
            place = start + length * from + before + size * pivot + offset;
        } else {
            place = start + length * from + offset;
        }
    };
    const Vec2 from = at.value_or(min), to = at.value_or(max);
    fit(whole.x, whole.width, from.x, to.x, margin.left, margin.right, pivot.x, offset.x, size.x, place.x);
    fit(whole.y, whole.height, from.y, to.y, margin.bottom, margin.top, pivot.y, offset.y, size.y, place.y);
    object().SetLocalPosition({place.x, place.y, object().localPosition().z});
    if (widget) {
        widget->SetSize(size);
    } else if (panel) {
        panel->viewSize = size;
        panel->clipOffset = {};
    }
}

}  // namespace engine
