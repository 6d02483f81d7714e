/*
 * Lets a player drag, pinch and wheel a camera over a map, and lets other code move it there over
 * time. OnUpdate either drops the gesture or feeds m_input, whose events come back to the OnBegan,
 * OnMove, OnEnded and OnPinch handlers. These work out position and size from a remembered start,
 * not from the last frame. Positions go through ClampPosition, which depends on the size, so a new
 * size usually calls for placing the camera again. OnAlive has to run before SetSizes, which uses
 * the camera found there.
 */
#include "core/dragged_camera.h"

#include "engine/application.h"
#include "engine/objects/tween.h"

using engine::Vec2;

// How far a pinch pulls the camera beyond the sizes at which it rests.
static constexpr float nearCushion = 0.9f, farCushion = 1.05f;

void DraggedCamera::OnAlive(bool alive) {
    if (!alive) return;
    m_camera = object().Get<engine::Camera>();
    m_input.OnBegan.Add({this, &DraggedCamera::OnBegan});
    m_input.OnMove.Add({this, &DraggedCamera::OnMove});
    m_input.OnEnded.Add({this, &DraggedCamera::OnEnded});
    m_input.OnPinchBegan.Add({this, &DraggedCamera::OnPinchBegan});
    m_input.OnPinchMove.Add({this, &DraggedCamera::OnPinchMove});
    m_input.OnPinchEnded.Add({this, &DraggedCamera::OnPinchEnded});
}

void DraggedCamera::SetSizes(float nearest, float furthest, float first) {
    m_nearest = nearest;
    // std::clamp needs its lower bound to be no greater than the upper one, so a furthest size
    // below the nearest is raised to it.
    m_furthest = std::max(nearest, furthest);
    m_input.Init();
    m_camera->SetSize(first);
    MoveCamera(object().localPosition().xy());
}

// Steps lie a quarter of the range apart: sizes from 4 to 12 put steps 1 to 4 at 4, 6, 8 and 10.
float DraggedCamera::SizeOf(int step) const {
    const float difference = (m_furthest - m_nearest) / 4;
    return m_nearest + difference * static_cast<float>(std::clamp(step, ZOOM_MIN_STEP, ZOOM_MAX_STEP) - 1);
}
// Rounds down to the last step whose size is reached. With steps at 4, 6, 8 and 10, a size of 7 is
// step 2; below 4 it is still step 1.
int DraggedCamera::zoomStep() const {
    int step = ZOOM_MAX_STEP;
    while (step > ZOOM_MIN_STEP && m_camera->size() < SizeOf(step)) --step;
    return step;
}
void DraggedCamera::SetSize(float size) {
    const int stepBefore = zoomStep();
    m_camera->SetSize(size);
    MoveCamera(object().localPosition().xy());
    if (zoomStep() != stepBefore) zoomStepChanged.Raise(zoomStep());
}
void DraggedCamera::SetZoomStep(int step) { SetSize(SizeOf(step)); }

// ---- Led by others

void DraggedCamera::MoveCamera(Vec2 place) {
    object().SetLocalPosition({ClampPosition(place), object().localPosition().z});
}
void DraggedCamera::MoveCamera(Vec2 place, float time) {
    engine::Tween::MoveTo(object(), ClampPosition(place),
                          {.time = time, .easeType = engine::EaseType::easeInOutQuad});
}

void DraggedCamera::ZoomAndMoveCamera(Vec2 place, int targetZoomStep, float time) {
    m_isZoomAndMove = true;
    const int stepBefore = zoomStep();
    const float size = SizeOf(targetZoomStep);
    // Clamped for the size at the end of the zoom, because a closer camera may stand nearer to the
    // map's edge than the present size allows.
    engine::Tween::MoveTo(object(), ClampPosition(place, size),
                          {.time = time, .easeType = engine::EaseType::easeInOutQuad});
    // The other tween's target is clamped only for the final size, so the place is clamped again
    // at each size on the way. Listeners hear of the step once, in finish.
    const auto zoom = [this](float now) {
        m_camera->SetSize(Clamped(now));
        MoveCamera(object().localPosition().xy());
    };
    const auto finish = [this, stepBefore] {
        m_isZoomAndMove = false;
        if (zoomStep() != stepBefore) zoomStepChanged.Raise(zoomStep());
    };
    constexpr const char* name = "ZoomAndMove";  // a new movement replaces the running one
    engine::Tween::StopByName(object(), name);
    engine::Tween::ValueTo(object(), m_camera->size(), size,
                           {.name = name,
                            .time = time,
                            .easeType = engine::EaseType::easeInOutQuad,
                            .onUpdate = {this, zoom},
                            .onComplete = {this, finish}});
}

// ---- Led by the player

void DraggedCamera::OnUpdate() {
    // A drag goes on over widgets, but doesn't begin there.
    const bool isOverUI = engine::Pointers::Current().IsOverUI() && !m_isFollowing;
    if (m_isZoomAndMove || IsInputBlocked() || isOverUI) return LetGo();
    // During a pinch this would pull against the cushion that OnPinchMove allows.
    if (!m_isPinching) SpringBack();
    m_input.Update();
    if (const float notches = engine::Application::instance().input().wheel(); notches != 0)
        TurnWheel(notches);
}

// A finger that is lifted while the camera is off would count as dragging for ever.
void DraggedCamera::LetGo() {
    m_input.Clear();
    m_isFollowing = m_isPinching = m_isPanning = false;
}

void DraggedCamera::SpringBack() {
    const float size = m_camera->size(), wanted = Clamped(size);
    if (size == wanted) return;
    // At 60 frames a second a sixth of the gap closes per frame; frames longer than 0.1 s close it
    // whole.
    const float share = std::min(engine::Application::instance().time().unscaledDelta * 10, 1.0f);
    // Going a share of the gap only comes nearer to the end, so the last bit is a jump.
    m_camera->SetSize(std::abs(size - wanted) < 0.01f ? wanted : engine::Lerp(size, wanted, share));
}

// Zooms around the mouse: the place below it stays where it is.
void DraggedCamera::TurnWheel(float notches) {
    constexpr float notchOfWheel = 0.88f;
    const Vec2 pointer = engine::Application::instance().input().pointer();
    const Vec2 before = m_camera->ScreenToWorld(pointer);
    // A power makes notches multiply: from size 10, one notch gives 8.8, and one back gives 10
    // again unless a limit cut in.
    SetSize(Clamped(m_camera->size() * std::pow(notchOfWheel, notches)));
    MoveCamera(object().localPosition().xy() + before - m_camera->ScreenToWorld(pointer));
}

void DraggedCamera::OnBegan(Vec2 pixel) {
    m_startPos = object().localPosition().xy();
    m_startTouch = pixel;
    m_isFollowing = true;
}

void DraggedCamera::OnMove(Vec2 pixel) {
    if (!m_isFollowing) return;
    constexpr float threshold = 10;  // pixels, on a screen that is 1280 wide
    const Vec2 way = m_startTouch - pixel;
    // Only this flag waits for the threshold; the camera follows from the first pixel. Once set,
    // it stays until the finger lifts or LetGo runs.
    if (way.Length() * m_input.widthRatio() > threshold) m_isPanning = true;
    // The height of one pixel in the world at the present size, so that the map keeps up with the
    // finger at any zoom.
    const float unitsPerPixel = (m_camera->ScreenToWorld({0, 1}) - m_camera->ScreenToWorld({0, 0})).y;
    const Vec2 wanted = m_startPos + way * unitsPerPixel, clamped = ClampPosition(wanted);
    // Otherwise a finger 300 pixels past the limit would have to return all 300 before the camera
    // moved.
    if (clamped != wanted) {  // the camera has reached its limit: the way back begins here
        m_startPos = clamped;
        m_startTouch = pixel;
    }
    MoveCamera(clamped);
}

void DraggedCamera::OnEnded(Vec2 pixel) {
    OnMove(pixel);
    m_isPanning = m_isFollowing = false;
}

void DraggedCamera::OnPinchBegan(float distance) {
    m_isPinching = true;
    m_startSize = m_camera->size();
    m_startDistance = distance;
}

void DraggedCamera::OnPinchMove(float distance) {
    if (!m_isPinching || distance <= 0) return;
    if (m_startDistance <= 0) return OnPinchBegan(distance);  // both fingers came down on one pixel
    const float wanted = m_startSize * m_startDistance / distance;
    const float size = std::clamp(wanted, m_nearest * nearCushion, m_furthest * farCushion);
    // Past the cushion the pinch starts anew too. From size 10 at distance 200, distance 100 wants
    // 20; with a furthest size of 16 it gets 16.8, and opening to 120 then gives 14 at once.
    if (size != wanted) {
        m_startSize = size;
        m_startDistance = distance;
    }
    SetSize(size);
}

void DraggedCamera::OnPinchEnded(float distance) {
    // Must come before the flag is cleared, since OnPinchMove ignores calls without it.
    OnPinchMove(distance);
    m_isPinching = false;
}
