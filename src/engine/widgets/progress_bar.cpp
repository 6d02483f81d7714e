/*
 * Keeps a value from 0 to 1, shows it as a fill and a thumb, and lets it be dragged. Changes from
 * code and from dragging both go through SetValue, which shows the new value and then raises
 * changed. Show and ValueAt are each other's inverse: both measure along Track and leave out
 * ThumbLength, so a change to one needs the same in the other.
 */
#include "engine/widgets/progress_bar.h"

#include "engine/device/collider.h"
#include "engine/device/pointers.h"

namespace engine {

COMPONENT(ProgressBar)
COMPONENT(Slider)
COMPONENT(ScrollBar)

Ref<ProgressBar> ProgressBar::s_current;

void ProgressBar::Describe(ComponentClass& type) {
    type.Field("fill", &ProgressBar::m_fill);
    type.Field("thumb", &ProgressBar::m_thumb);
    type.Field("from", &ProgressBar::m_from);
    type.Field("value", &ProgressBar::m_value);
    type.Field("steps", &ProgressBar::m_steps);
    type.Field("change", &ProgressBar::changed);
}

void ProgressBar::OnAlive(bool alive) {
    if (alive) Show();
}

void ProgressBar::SetValue(float value) {
    value = std::clamp(value, 0.0f, 1.0f);
    // Three steps have two gaps between them: 0.6 * 2 = 1.2 rounds to 1, which gives 0.5.
    if (m_steps > 1)
        value = std::round(value * static_cast<float>(m_steps - 1)) / static_cast<float>(m_steps - 1);
    if (value == m_value) return;
    m_value = value;
    // Comes before the call, so that listeners find the picture up to date.
    Show();
    const Currently current(*this);
    changed.Raise();
}

void ProgressBar::SetSteps(int steps) {
    m_steps = steps;
    // Moves the present value to the nearest step, which may raise changed.
    SetValue(m_value);
}

const Widget* ProgressBar::Track() const {
    const Widget* const own = object().Get<Widget>();
    return own ? own : m_fill.get();
}

void ProgressBar::Show() {
    if (m_fill) {
        m_fill->fillFrom = m_from;
        m_fill->fillAmount = m_value;
    }
    const Widget* const track = Track();
    if (!m_thumb || !track) return;
    const Rect area = track->Bounds();
    const float length = IsUpright() ? area.height : area.width, thumb = ThumbLength(length);
    if (thumb > 0)
        m_thumb->SetSize(IsUpright() ? Vec2{m_thumb->width(), thumb} : Vec2{thumb, m_thumb->height()});
    // Track 200, thumb 40, value 0.25: 20 + 0.25 * 160 = 60; reversed it is 140.
    const float along = thumb / 2 + (IsReversed() ? 1 - m_value : m_value) * (length - thumb);
    const Vec2 place =
        IsUpright() ? Vec2{area.center().x, area.y + along} : Vec2{area.x + along, area.center().y};
    m_thumb->object().SetPosition(track->object().placement().Apply(Vec3(place)));
}

float ProgressBar::ValueAt(Vec2 place) const {
    const Widget* const track = Track();
    if (!track) return m_value;
    const Rect area = track->Bounds();
    const Vec2 inTrack = track->object().placement().Undo(place).xy() - Vec2{area.x, area.y};
    const float length = IsUpright() ? area.height : area.width, thumb = ThumbLength(length);
    // The thumb has no room to move, and with equal lengths the division below would be by zero.
    if (length <= thumb) return m_value;
    const float part = ((IsUpright() ? inTrack.y : inTrack.x) - thumb / 2) / (length - thumb);
    // A place beyond the track gives less than 0 or more than 1; SetValue clamps it.
    return IsReversed() ? 1 - part : part;
}

void Slider::Describe(ComponentClass& type) {
    ProgressBar::Describe(type);
    type.Field("release", &Slider::released);
    type.Operation("OnGrab", &Slider::OnGrab);
    type.Operation("OnDrag", &Slider::OnDrag);
}

void Slider::OnAlive(bool alive) {
    if (alive) object().GetOrAdd<BoxCollider>();
    ProgressBar::OnAlive(alive);
}

void Slider::OnGrab(bool grabbed) {
    if (!IsActive()) return;
    if (!grabbed) return released.Raise();
    if (Pointer* const pointer = Pointers::Current().current()) pointer->isDragging = true;
    // The thumb goes to the pointer at once, without waiting for it to move.
    OnDrag();
}

void Slider::OnDrag() {
    const Pointer* const pointer = Pointers::Current().current();
    if (pointer && IsActive()) SetValue(ValueAt(pointer->place));
}

void ScrollBar::SetShownPart(float part) {
    part = std::clamp(part, 0.0f, 1.0f);
    if (std::exchange(m_shownPart, part) != part) Show();
}

float ScrollBar::ThumbLength(float track) const {
    constexpr float shortest = 24;
    // A track of 200 with a shown part of 0.05 gives 24, not 10; a track of 20 is filled whole.
    return std::min(track, std::max(shortest, track * m_shownPart));
}

}  // namespace engine
