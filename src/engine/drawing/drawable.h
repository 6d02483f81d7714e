// What everything that can be seen stands on: widgets, sprites, meshes, particles and texts share one order.
//
// Within a camera, what is drawn later covers what came before. The order is told by, first to last:
//     the panel's sorting layer and depth      (for whatever hangs in a panel; panels don't mix)
//     the drawable's sorting layer and order   (a widget's depth is its order)
//     age
// Sorting layers follow each other as "SortingLayers.txt" of the content lists them, one a line. "Default"
// among them is the place of whatever names none. An object without a layer of its own has its parent's;
// cameras choose by it what they show.
#pragma once

#include <optional>

#include "engine/drawing/canvas.h"
#include "engine/objects/object.h"

namespace engine {

// An object whose drawables, with those of its children, are drawn together and may be clipped. Panels are.
class DrawGroup : public Component {
public:
    static void Describe(ComponentClass& type);

    // Without one of its own it has that of the group in which it hangs, and lies in front of that.
    int depth() const;
    void SetDepth(int depth);
    Name sortingLayer() const { return m_sortingLayer; }
    void SetSortingLayer(Name layer);
    // What can be seen, in the object's own axes; nothing is clipped without. Groups within are clipped too.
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
    // The panel in which it hangs, or none.
    DrawGroup* group() const;

    // Draws in the object's own axes. Called for every picture: keep what is costly, and allocate nothing.
    virtual void Draw(Canvas& canvas) = 0;
    // What Draw covers at most, in the object's own axes. An empty rectangle is drawn wherever it is.
    virtual Rect Bounds() const { return {}; }
    // The upright rectangle around it in the scene.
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
