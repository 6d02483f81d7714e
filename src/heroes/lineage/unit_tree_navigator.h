// The board of a lineage in its scroll view: two fingers make it larger and smaller, and so does the wheel.
#pragma once

#include "core/game_input.h"
#include "engine/widgets/scroll_view.h"

class UnitTreeNavigator : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    float zoom() const { return m_zoom; }
    void Reset();
    // Brings a place of the board into the middle.
    void MoveTo(engine::Vec2 place);

    void OnCreated() override;
    void OnEnabled() override;
    void OnUpdate() override;

private:
    static constexpr float maxScale = 1.5f,
                           maxScaleCushion = 1.8f;  // where it rests, and how far fingers pull it

    engine::ScrollView& view() const { return *object().GetInParents<engine::ScrollView>(); }
    engine::Vec2 bound() const { return object().Get<engine::Widget>()->size(); }
    float minScale() const;  // the board covers its window
    void SetZoom(float zoom);
    void OnScroll(float notches);
    void OnPinchBegan(float distance);
    void OnPinchMove(float distance);
    void OnPinchEnded(float distance);

    Wendrake::GameInput m_input;
    float m_zoom = 1;
    float m_distance = 0;  // between the fingers; 0: there are no two
    float m_wanted = 1;    // where they would lead without a limit
    std::optional<engine::Vec2> m_target;
};
