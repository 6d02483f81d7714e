// The base of everything that a screen shows: a rectangle in a panel. By itself a widget shows nothing and
// serves as a frame for others.
#pragma once

#include "engine/drawing/drawable.h"

namespace engine {

class Panel;

// The base of widgets and panels, whose children fade with them.
class Fading {
public:
    // The component's own opacity, with that of everything around it.
    float shownAlpha() const;

protected:
    Fading() = default;
    ~Fading() { ++changes; }
    static inline unsigned changes = 0;  // grows when such a component comes or goes

private:
    virtual float opacity() const = 0;
    virtual const Object& place() const = 0;

    mutable const Fading* m_outer = nullptr;
    mutable unsigned m_asOf = ~0u;  // when the one around it was looked up
};

class Widget : public Drawable, public Fading {
public:
    static void Describe(ComponentClass& type);

    // Widgets with a greater depth cover the others of their panel.
    int depth() const { return order(); }
    void SetDepth(int depth) { SetOrder(depth); }
    Panel* panel() const;

    const Vec2& size() const { return m_size; }
    void SetSize(Vec2 size);
    float width() const { return m_size.x; }
    float height() const { return m_size.y; }
    void SetWidth(float width) { SetSize({width, m_size.y}); }
    void SetHeight(float height) { SetSize({m_size.x, height}); }
    // The point of the widget that lies at the object's position: 0,0 the lower left corner, 1,1 the upper
    // right one.
    const Vec2& pivot() const { return m_pivot; }
    void SetPivot(Vec2 pivot);

    const Color& color() const { return m_color; }
    void SetColor(Color color);
    float alpha() const { return m_color.a; }
    void SetAlpha(float alpha) { SetColor(m_color.WithAlpha(alpha)); }

    Rect Bounds() const override {
        return {-m_pivot.x * m_size.x, -m_pivot.y * m_size.y, m_size.x, m_size.y};
    }
    void Draw(Canvas&) override {}

protected:
    void OnAwake(bool awake) override;
    // The widget's colour, with the opacity that is shown.
    Color shownColor() const { return m_color.WithAlpha(shownAlpha()); }

private:
    float opacity() const override { return m_color.a; }
    const Object& place() const override { return object(); }
    void FitChildren();

    Vec2 m_size{100, 100};
    Vec2 m_pivot{0.5f, 0.5f};
    Color m_color;
};

// The upright rectangle around an area of one object, in another's axes.
Rect InAxesOf(const Object& other, const Object& object, const Rect& area);
// The area that the widgets of a tree cover together, in the axes of `other`; none when there are none.
std::optional<Rect> BoundsOfWidgets(const Object& other, const Object& tree, bool withInactive = false);

}  // namespace engine
