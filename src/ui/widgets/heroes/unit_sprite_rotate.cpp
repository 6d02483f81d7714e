/*
 * Keeps one figure and turns it in quarter steps. The first Show creates it and later ones change
 * its look, while dragging and the buttons both end in ChangeUnitAnimation. OnGrab has to run
 * before OnDrag, because it sets the point from which the drag is measured.
 */
#include "ui/widgets/heroes/unit_sprite_rotate.h"

#include "engine/device/pointers.h"
#include "engine/widgets/widget.h"
#include "ui/widgets/heroes/hero_figure.h"

COMPONENT(UnitSpriteRotate)

void UnitSpriteRotate::Describe(engine::ComponentClass& type) {
    type.Field("tileSize", &UnitSpriteRotate::m_tileSize);
    type.Operation("OnGrab", &UnitSpriteRotate::OnGrab);
    type.Operation("OnDrag", &UnitSpriteRotate::OnDrag);
    type.Operation("RotateLeft", &UnitSpriteRotate::RotateLeft);
    type.Operation("RotateRight", &UnitSpriteRotate::RotateRight);
}

void UnitSpriteRotate::Show(UnitLook look) {
    if (m_figure) {
        // The direction is carried over before the comparison, so a look that differs in nothing
        // else does not count as new.
        look.faceDirection = m_figure->look().faceDirection;
        if (look != m_figure->look()) m_figure->Show(look);
        return;
    }
    m_figure = HeroFigure::Create(look, &object(), m_tileSize);
    const auto* const widget = object().Get<engine::Widget>();
    // The figure lies two steps above the widget beside it, or at depth 2 without one. If none was
    // created, the next Show tries again.
    if (m_figure) m_figure->SetDepth((widget ? widget->depth() : 0) + 2);
}

void UnitSpriteRotate::ChangeUnitAnimation(float diff) {
    if (!m_figure) return;
    using enum Zorvik::UnitDirection;
    constexpr std::array directions = {front, right, back, left};
    const auto place = std::ranges::find(directions, m_figure->look().faceDirection) - directions.begin();
    // A step back adds 3 instead of taking 1 away, since the unsigned place must not fall below 0.
    // From front, place 0, it leads to 3, left; a step on from left gives 4, which wraps to front.
    const std::size_t next = static_cast<std::size_t>(place) + (diff > 0 ? 1 : directions.size() - 1);
    m_figure->Face(directions[next % directions.size()]);
}

void UnitSpriteRotate::OnGrab(bool grabbed) {
    const engine::Pointer* const pointer = engine::Pointers::Current().current();
    if (grabbed && pointer) m_dragStart = pointer->position.x;
}
void UnitSpriteRotate::OnDrag() {
    constexpr float needed = 20;
    const engine::Pointer* const pointer = engine::Pointers::Current().current();
    if (!pointer || std::abs(pointer->position.x - m_dragStart) <= needed) return;
    ChangeUnitAnimation(pointer->position.x - m_dragStart);
    // Measuring starts anew after each turn, so the next one needs more than 20 further pixels. A
    // jump of 50 pixels within one call still turns only once.
    m_dragStart = pointer->position.x;
}
