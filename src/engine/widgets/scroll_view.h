// Content that is longer than the window of its panel, moved by dragging whatever lies in it, by the wheel
// and by bars. Scrolling moves the object one way and the panel's clip offset the other; code may do the
// same.
#pragma once

#include "engine/widgets/action_list.h"
#include "engine/widgets/panel.h"

namespace engine {

class ScrollBar;

class ScrollView : public Component {
public:
    static void Describe(ComponentClass& type);

    enum class Movement { horizontal, vertical, unrestricted } movement = Movement::vertical;
    // The movement of the content when it is let go: it stays, glides on, or glides on and comes back from
    // beyond the end.
    enum class DragEffect { none, momentum, momentumAndSpring } dragEffect = DragEffect::momentumAndSpring;
    enum class ShowBars { always, onlyIfNeeded, whenDragging } showBars = ShowBars::onlyIfNeeded;
    // Where the content begins when the position is reset: 0,0 left and top, 1,1 right and bottom.
    Vec2 positionOnReset;

    Panel& panel() const { return *object().Get<Panel>(); }
    // The area of the content, in its own axes: all widgets in it, unless code has told.
    Rect bounds() const;
    void SetBounds(std::optional<Rect> bounds) { m_bounds = bounds; }
    bool ShouldMove() const;  // there is more than the window shows

    void MoveBy(Vec2 move);
    // Shows that part of the content, 0 to 1 from the left and from the top.
    void ScrollTo(Vec2 part);
    void ResetPosition();
    // Moves the content back from beyond its ends, at once or gently. Answers whether it had to move.
    bool RestrictWithinBounds(bool atOnce);
    void Stop();
    void UpdateBars();

    ActionList dragFinished;

    void OnCreated() final;
    void OnUpdate() final;

private:
    friend class DragScrollView;
    void OnGrab(bool grabbed);
    void OnDrag();
    void OnScroll(float notches);
    void FollowBars();
    Vec2 Allowed(Vec2 move) const;
    Vec2 WayBack() const;  // from beyond the ends

    std::optional<Rect> m_bounds;
    Ref<ScrollBar> m_horizontalBar, m_verticalBar;
    Vec2 m_speed;  // in units a second
    bool m_isGrabbed = false, m_isReturning = false, m_isUpdatingBars = false, m_hasShownBars = false;
    float m_barsShownFor = 0;  // seconds left
};

// Lets an object outside of the scroll view drag it too. Disabled, it keeps an object inside from doing so.
class DragScrollView : public Component {
public:
    static void Describe(ComponentClass& type);
    Ref<ScrollView> scrollView;  // none: the scroll view around this object

private:
    ScrollView* Target() const;
    void OnGrab(bool grabbed);
    void OnDrag();
    void OnScroll(float notches);
};

}  // namespace engine
