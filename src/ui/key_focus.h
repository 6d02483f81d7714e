// The widgets that a tap can reach now, and the one among them to which the arrow keys have led.
#pragma once

#include "core/int_vector2.h"
#include "engine/objects/object.h"

struct TapTarget {
    engine::Ref<engine::Object> widget;
    engine::Rect area;  // in pixels of the screen
};
std::vector<TapTarget> FindTapTargets();
engine::Rect AreaOnScreen(const engine::Object& widget);
engine::Rect AreaOnRoot(const engine::Object& widget);  // in the axes of the UI root

class KeyFocus : public engine::Component {
public:
    // Goes to the nearest widget in that direction; a list is scrolled when it has more there.
    void Move(IntVector2 direction);
    void Leave() { m_widget = nullptr; }
    const engine::Object* widget() const { return m_widget; }
    std::optional<engine::Vec2> place() const;  // where a tap reaches the widget

    void OnUpdate() override;
    void OnLateUpdate() override;

private:
    bool Scroll(IntVector2 direction) const;

    engine::Ref<engine::Object> m_widget, m_frame;
    std::optional<IntVector2> m_afterScrolling;  // where to go once the list has its new rows
};
