// A camera over a map that the player moves with one finger and zooms with two, or with the wheel. It stays
// within the map. Code that shows something on the map moves the camera there. Maps tell how large they are,
// and when nobody may touch them:
//
//     class TownCameraController : public DraggedCamera { … SetSizes(nearest, furthest); … };
#pragma once

#include "core/game_input.h"
#include "engine/drawing/camera.h"

class DraggedCamera : public engine::Component {
public:
    // The nearest place from which nothing beyond the map is seen.
    virtual engine::Vec2 ClampPosition(engine::Vec2 place, float orthographicSize) const = 0;
    engine::Vec2 ClampPosition(engine::Vec2 place) const { return ClampPosition(place, m_camera->size()); }
    void MoveCamera(engine::Vec2 place);  // without a movement
    void MoveCamera(engine::Vec2 place, float time);
    void ZoomAndMoveCamera(engine::Vec2 place, int targetZoomStep, float time);

    // From 1, the nearest, to 4. The map shows less the further it is away.
    static constexpr int ZOOM_MIN_STEP = 1, ZOOM_MAX_STEP = 4;
    int zoomStep() const;
    void SetZoomStep(int step);
    engine::Event<int> zoomStepChanged;

    bool isPinching() const { return m_isPinching; }
    bool isPanning() const { return m_isPanning; }  // whether the finger has left the place of a tap
    bool isZoomAndMove() const { return m_isZoomAndMove; }

    void OnAlive(bool alive) override;
    void OnUpdate() final;

protected:
    // The nearest and furthest size at which the camera rests, and the first one. Maps call it once their
    // size is known.
    void SetSizes(float nearest, float furthest, float first);
    float Clamped(float size) const {
        return m_furthest > 0 ? std::clamp(size, m_nearest, m_furthest) : size;
    }
    engine::Camera& camera() const { return *m_camera; }
    virtual bool IsInputBlocked() const = 0;

private:
    float SizeOf(int step) const;
    void LetGo();
    void SpringBack();
    void TurnWheel(float notches);
    void SetSize(float size);  // the listeners hear when the step changes
    void OnBegan(engine::Vec2 pixel);
    void OnMove(engine::Vec2 pixel);
    void OnEnded(engine::Vec2 pixel);
    void OnPinchBegan(float distance);
    void OnPinchMove(float distance);
    void OnPinchEnded(float distance);

    engine::Ref<engine::Camera> m_camera;
    Wendrake::GameInput m_input;
    float m_nearest = 0, m_furthest = 0;
    engine::Vec2 m_startPos, m_startTouch;
    float m_startSize = 0, m_startDistance = 0;
    bool m_isFollowing = false;  // whether a finger that came down on the map is followed
    bool m_isPinching = false, m_isPanning = false, m_isZoomAndMove = false;
};
