// Drawable is the base of everything that can be seen: widgets, sprites, meshes, particles and texts share
// one order.
//
// Within a camera, later drawables cover earlier ones. Their order is told by, first to last:
//     the panel's sorting layer and depth      (for whatever hangs in a panel; panels don't mix)
//     the drawable's sorting layer and order   (a widget's depth is its order)
//     age
// Sorting layers follow each other as "SortingLayers.txt" of the content lists them, one a line. Drawables
// without a layer stand at "Default". Objects without a layer of their own have their parent's; cameras
// choose by layer what they show.
#pragma once

#include <optional>

#include "engine/drawing/canvas.h"
#include "engine/objects/object.h"

namespace engine {

// The drawables of a group, with those of its children, are drawn together and may be clipped. Panels are
// groups.
class DrawGroup : public Component {
public:
    static void Describe(ComponentClass& type);

    // A group without a depth of its own has its parent group's, and lies in front of it.
    int depth() const;
    void SetDepth(int depth);
    Name sortingLayer() const { return m_sortingLayer; }
    void SetSortingLayer(Name layer);
    // The part of the group that is seen, in the object's own axes; none clips nothing. Groups within are
    // clipped, too.
    virtual std::optional<Rect> Clip() const { return std::nullopt; }

protected:
    void OnAwake(bool awake) override;

private:
    std::optional<int> m_depth;
    Name m_sortingLayer;
};

class Drawable : public Component {
public:
    Drawable();
    static void Describe(ComponentClass& type);

    int order() const { return m_order; }
    void SetOrder(int order);
    Name sortingLayer() const { return m_sortingLayer; }
    void SetSortingLayer(Name layer);
    // The panel in which the object hangs, or none.
    DrawGroup* group() const;

    // Draws in the object's own axes. Called for every picture: keep what is costly, and allocate nothing.
    virtual void Draw(Canvas& canvas) = 0;
    // The area that Draw covers at most, in the object's own axes. An empty rectangle is drawn wherever it
    // is.
    virtual Rect Bounds() const { return {}; }
    // The upright rectangle around the drawable, in the scene.
    Rect WorldBounds() const;

protected:
    void OnAwake(bool awake) override;

private:
    friend class Graphics;

    int m_order = 0;
    Name m_sortingLayer;
    std::int64_t m_age;
    std::size_t m_place = 0;
};

}  // namespace engine
