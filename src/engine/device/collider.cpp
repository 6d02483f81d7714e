/*
 * Works out where objects can be touched. Each collider's rectangle lies in its object's own axes,
 * and the object's placement carries it into the scene or a place back out of it. FindIn searches
 * the list that OnAwake keeps in the current Pointers.
 */
#include "engine/device/collider.h"

#include "engine/device/pointers.h"
#include "engine/drawing/drawable.h"
#include "engine/widgets/panel.h"

namespace engine {

COMPONENT(BoxCollider)

void BoxCollider::Describe(ComponentClass& type) {
    type.Field("size", &BoxCollider::m_size);
    type.Field("center", &BoxCollider::m_center);
}

Rect BoxCollider::Area() const {
    if (m_size == Vec2()) {
        if (const Widget* const widget = object().Get<Widget>()) return widget->Bounds();
        const Panel* const panel = object().Get<Panel>();
        return panel ? panel->View() : Rect();
    }
    // A center of (10, 0) and a size of (40, 20) give the corner (-10, -10).
    const Vec2 corner = m_center - m_size / 2;
    return {corner.x, corner.y, m_size.x, m_size.y};
}

Rect BoxCollider::WorldBounds() const { return object().placement().Around(Area()); }

bool BoxCollider::Contains(Vec2 place) const {
    if (!Area().Contains(object().placement().Undo(place).xy())) return false;
    const Object* at = &object();
    // Every window on the way up has to hold the place; groups without one are passed over. Going
    // on from the parent avoids finding the same group again.
    while (const DrawGroup* const group = at ? at->GetInParents<DrawGroup>() : nullptr) {
        const auto window = group->Clip();
        if (window && !window->Contains(group->object().placement().Undo(place).xy())) return false;
        at = group->object().parent();
    }
    return true;
}

std::vector<BoxCollider*> BoxCollider::FindIn(const Rect& area, Name layer) {
    std::vector<BoxCollider*> found;
    for (BoxCollider* collider : Pointers::Current().m_colliders)
        if (collider->object().layer() == layer && collider->WorldBounds().Overlaps(area))
            found.push_back(collider);
    return found;
}

void BoxCollider::OnAwake(bool awake) {
    auto& all = Pointers::Current().m_colliders;
    // Erasing first keeps a collider from being listed twice.
    std::erase(all, this);
    if (awake) all.push_back(this);
}

}  // namespace engine
