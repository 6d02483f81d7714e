// A box, in the object's own axes, in which the object can be touched.
#pragma once

#include "engine/objects/object.h"

namespace engine {

class BoxCollider : public Component {
public:
    static void Describe(ComponentClass& type);

    // A collider without a size of its own covers the widget beside it, or the panel's window.
    Vec2 size() const { return Area().size(); }
    void SetSize(Vec2 size) { m_size = size; }
    Vec2 center() const { return Area().center(); }
    void SetCenter(Vec2 center) { m_center = center; }

    Rect Area() const;
    Rect WorldBounds() const;  // the upright rectangle around the collider, in the scene
    // Whether the place of the scene lies in the collider, and in the windows of the panels around it.
    bool Contains(Vec2 place) const;

    // The active colliders of a layer that the area of the scene touches.
    static std::vector<BoxCollider*> FindIn(const Rect& area, Name layer);

protected:
    void OnAwake(bool awake) override;

private:
    Vec2 m_size, m_center;
};

}  // namespace engine
