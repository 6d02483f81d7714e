// Moves and zooms the board of a lineage in its scroll view, with two fingers or the mouse wheel.
#pragma once

#include "core/game_input.h"
#include "engine/widgets/scroll_view.h"

class UnitTreeNavigator : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    float zoom() const { return m_zoom; }
    void Reset();
    // Moves this place of the board to the middle of the view.
    void MoveTo(engine::Vec2 place);

    void OnCreated() override;
    void OnEnabled() override;
    void OnUpdate() override;

private:
    static constexpr float maxScale = 1.5f,
                           maxScaleCushion = 1.8f;  // the largest zoom at rest, and during a pinch

    engine::ScrollView& view() const { return *object().GetInParents<engine::ScrollView>(); }
    engine::Vec2 bound() const { return object().Get<engine::Widget>()->size(); }
    float minScale() const;  // at this zoom the board just fills its window
    void SetZoom(float zoom);
    void OnScroll(float notches);
    void OnPinchBegan(float distance);
    void OnPinchMove(float distance);
    void OnPinchEnded(float distance);

    Wendrake::GameInput m_input;
    float m_zoom = 1;
    float m_distance = 0;  // the distance between two fingers; 0: no pinch
    float m_wanted = 1;    // the zoom that the pinch asks for
    std::optional<engine::Vec2> m_target;
};
