/*
 * Keeps the values by which groups and drawables are sorted. The setters and wake hooks sort
 * nothing themselves: they tell Graphics that its order is out of date, and it sorts once before
 * the next picture, however many values have changed.
 */
#include "engine/drawing/drawable.h"

#include "engine/drawing/graphics.h"

namespace engine {

void DrawGroup::Describe(ComponentClass& type) {
    type.Field("depth", &DrawGroup::m_depth);
    type.Field("sortingLayer", &DrawGroup::sortingLayer, &DrawGroup::SetSortingLayer);
}

int DrawGroup::depth() const {
    // The search begins at the parent object, so that a group can't find itself. It climbs until a
    // group has a depth of its own, and ends at 0.
    if (m_depth) return *m_depth;
    const Object* const parent = object().parent();
    const DrawGroup* const around = parent ? parent->GetInParents<DrawGroup>() : nullptr;
    return around ? around->depth() : 0;
}

void DrawGroup::SetDepth(int depth) {
    // An unset depth differs from any number, so the first call counts as a change.
    if (std::exchange(m_depth, depth) != depth && IsActive()) Graphics::Current().ChangeOrder();
}

void DrawGroup::SetSortingLayer(Name layer) {
    if (std::exchange(m_sortingLayer, layer) != layer && IsActive()) Graphics::Current().ChangeOrder();
}

void DrawGroup::OnAwake(bool) { Graphics::Current().ChangeOrder(); }

Drawable::Drawable() {
    static std::int64_t last = 0;
    m_age = ++last;
}

void Drawable::Describe(ComponentClass& type) {
    type.Field("order", &Drawable::order, &Drawable::SetOrder);
    type.Field("sortingLayer", &Drawable::sortingLayer, &Drawable::SetSortingLayer);
}

void Drawable::SetOrder(int order) {
    if (std::exchange(m_order, order) != order && IsActive()) Graphics::Current().ChangeOrder();
}

void Drawable::SetSortingLayer(Name layer) {
    if (std::exchange(m_sortingLayer, layer) != layer && IsActive()) Graphics::Current().ChangeOrder();
}

DrawGroup* Drawable::group() const { return object().GetInParents<DrawGroup>(); }

Rect Drawable::WorldBounds() const { return object().placement().Around(Bounds()); }

void Drawable::OnAwake(bool awake) { Graphics::Current().Show(*this, awake); }

}  // namespace engine
