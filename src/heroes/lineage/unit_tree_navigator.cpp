/*
 * Keeps the board's scale, the scroll view's bounds and the visible place in step. Wheel and pinch
 * both end in SetZoom, while MoveTo stores a target that OnUpdate approaches frame by frame.
 * OnUpdate also drives m_input, whose pinch callbacks are bound in OnCreated, and eases an
 * oversized zoom back after a pinch.
 */
#include "heroes/lineage/unit_tree_navigator.h"

#include "engine/application.h"
#include "engine/device/pointers.h"

COMPONENT(UnitTreeNavigator)

using engine::Rect;
using engine::Vec2;

void UnitTreeNavigator::Describe(engine::ComponentClass& type) {
    type.Operation("OnScroll", &UnitTreeNavigator::OnScroll);
}

void UnitTreeNavigator::OnCreated() {
    m_input.OnPinchBegan.Add({this, &UnitTreeNavigator::OnPinchBegan});
    m_input.OnPinchMove.Add({this, &UnitTreeNavigator::OnPinchMove});
    m_input.OnPinchEnded.Add({this, &UnitTreeNavigator::OnPinchEnded});
}
void UnitTreeNavigator::OnEnabled() {
    m_input.Clear();
    m_distance = 0;
    Reset();
}
void UnitTreeNavigator::Reset() {
    m_target.reset();
    SetZoom(1);
    view().ScrollTo({0.5f, 0.5f});
}

// A window of 1200 by 600 on a board of 1500 by 1000 has the ratios 0.8 and 0.6 and gives 0.8. The
// cap at 1 keeps a small board from being forced above its normal size.
float UnitTreeNavigator::minScale() const {
    const Vec2 window = view().panel().viewSize;
    return std::min(1.0f, std::max(window.x / bound().x, window.y / bound().y));
}

// The middle of the visible part stays in place, as far as the board reaches.
void UnitTreeNavigator::SetZoom(float zoom) {
    // Read before the scale changes. From zoom 1 to 1.5 a middle at x = 100 lands at 150, so the
    // correction is 100 * (1 - 1.5) = -50. The new bounds must be set before the view is
    // restricted to them.
    const Vec2 middle = view().panel().View().center();
    const float growth = zoom / std::exchange(m_zoom, zoom);
    object().SetLocalScale({zoom, zoom});
    const Vec2 size = bound() * zoom;
    view().SetBounds(Rect{-size.x / 2, -size.y / 2, size.x, size.y});
    view().MoveBy(middle * (1 - growth));
    view().RestrictWithinBounds(true);
}

void UnitTreeNavigator::OnScroll(float notches) {
    m_target.reset();
    SetZoom(std::clamp(m_zoom * std::pow(1.1f, notches), minScale(), maxScale));
}

void UnitTreeNavigator::MoveTo(Vec2 place) { m_target = place; }

void UnitTreeNavigator::OnUpdate() {
    m_input.Update();
    const float seconds = engine::Application::instance().time().unscaledDelta;
    // From 1.8 a frame of 0.02 seconds goes a fifth of the way to 1.5, to 1.74. The last 0.01 is
    // jumped, so that the easing ends.
    if (m_distance == 0 && m_zoom > maxScale)
        SetZoom(m_zoom - maxScale < 0.01f ? maxScale
                                          : std::lerp(m_zoom, maxScale, std::min(1.0f, seconds * 10)));
    if (!m_target) return;
    if (std::ranges::any_of(engine::Application::instance().input().touches(), &engine::Touch::IsDown))
        return m_target.reset();  // a touch ends the movement
    const Vec2 way = view().panel().View().center() - *m_target * m_zoom;
    const Vec2 before = view().panel().clipOffset;
    view().MoveBy(way * (1 - std::exp(-10 * seconds)));
    view().RestrictWithinBounds(true);
    // This also ends the movement at the board's edge, where the bounds stop the view short of the
    // target.
    if ((view().panel().clipOffset - before).Length() < 0.2f) m_target.reset();
}

void UnitTreeNavigator::OnPinchBegan(float distance) {
    const engine::Object* const under = engine::Pointers::Current().hovered;
    if (!under || !under->IsChildOf(object())) return;
    // At least 1, as 0 stands for no pinch and OnPinchMove divides by this value.
    m_distance = std::max(distance, 1.0f);
    m_wanted = m_zoom;
}
void UnitTreeNavigator::OnPinchMove(float distance) {
    if (m_distance == 0) return;
    const float wanted = m_wanted * std::max(distance, 1.0f) / m_distance;
    m_distance = std::max(distance, 1.0f);
    // at the limit the other direction works at once
    m_wanted = std::clamp(wanted, minScale(), maxScaleCushion);
    SetZoom(m_wanted);
}
void UnitTreeNavigator::OnPinchEnded(float distance) {
    OnPinchMove(distance);
    m_distance = 0;
}
