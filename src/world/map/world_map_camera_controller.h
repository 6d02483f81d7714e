// The camera over the world map: the player moves it with one finger and zooms with two, or with the wheel.
// It stays within the map. Whoever shows something there leads it to the place.
#pragma once

#include "core/game_input.h"
#include "engine/camera.h"

class WorldMapCameraController : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    static WorldMapCameraController* instance() { return ms_instance; }  // none outside of that scene

    // The nearest place from which nothing beyond the map is seen.
    engine::Vec2 ClampPosition(engine::Vec2 place, float orthographicSize) const;
    engine::Vec2 ClampPosition(engine::Vec2 place) const { return ClampPosition(place, m_camera->size()); }
    void MoveCamera(engine::Vec2 place, float time);
    void ZoomAndMoveCamera(engine::Vec2 place, int targetZoomStep, float time);

    // From 1, the nearest, to 4. The map shows less the further it is away.
    static constexpr int ZOOM_MIN_STEP = 1, ZOOM_MAX_STEP = 4;
    int zoomStep() const;
    void SetZoomStep(int step);
    engine::Event<int> zoomStepChanged;

    bool isPinching() const { return m_isPinching; }
    bool isPanning() const { return m_isPanning; }  // the finger has left the place of a tap
    bool isZoomAndMove() const { return m_isZoomAndMove; }

    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate() override;

private:
    float SizeOf(int step) const;
    bool IsInputBlocked() const;
    void LetGo();
    void SpringBack();
    void TurnWheel(float notches);
    void SetSize(float size);  // the listeners hear of another step
    void Place(engine::Vec2 place);
    void OnBegan(engine::Vec2 pixel);
    void OnMove(engine::Vec2 pixel);
    void OnEnded(engine::Vec2 pixel);
    void OnPinchBegan(float distance);
    void OnPinchMove(float distance);
    void OnPinchEnded(float distance);

    static inline engine::Ref<WorldMapCameraController> ms_instance;
    engine::Ref<engine::Camera> m_camera;
    Wendrake::GameInput m_input;
    float m_nearest = 0, m_furthest = 0;  // sizes at which it rests
    engine::Vec2 m_startPos, m_startTouch;
    float m_startSize = 0, m_startDistance = 0;
    bool m_isFollowing = false;  // a finger that came down on the map
    bool m_isPinching = false, m_isPanning = false, m_isZoomAndMove = false;
};
