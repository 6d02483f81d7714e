#include "world/map/world_map_camera_controller.h"

#include "core/coordinate_system.h"
#include "core/running_script.h"
#include "core/scene_util.h"
#include "engine/application.h"
#include "engine/tween.h"
#include "ui/input_state.h"
#include "world/map/world_map_controller.h"

COMPONENT(WorldMapCameraController)

using engine::Vec2;

namespace {

constexpr Vec2 halfMap = halfWorldMap;
constexpr float closestSize = 3.6f, logicalAspect = 9.0f / 16;
// How far a pinch pulls it beyond the sizes at which it rests.
constexpr float nearCushion = 0.9f, farCushion = 1.05f;
constexpr float notchOfWheel = 0.88f;

}  // namespace

void WorldMapCameraController::OnCreated() {
    ms_instance = this;
    m_camera = object().Get<engine::Camera>();
    m_input.OnBegan.Add({this, &WorldMapCameraController::OnBegan});
    m_input.OnMove.Add({this, &WorldMapCameraController::OnMove});
    m_input.OnEnded.Add({this, &WorldMapCameraController::OnEnded});
    m_input.OnPinchBegan.Add({this, &WorldMapCameraController::OnPinchBegan});
    m_input.OnPinchMove.Add({this, &WorldMapCameraController::OnPinchMove});
    m_input.OnPinchEnded.Add({this, &WorldMapCameraController::OnPinchEnded});
}

void WorldMapCameraController::OnStarted() {
    const float aspect = Util::GetAspectMagic();
    m_nearest = closestSize / aspect;
    m_furthest = std::min(halfMap.y, halfMap.x * logicalAspect) / aspect;
    m_input.Init();
    m_camera->SetSize(m_nearest);
    Place(object().localPosition().xy());
}

// ---- Where it may be

Vec2 WorldMapCameraController::ClampPosition(Vec2 place, float orthographicSize) const {
    const float size = std::clamp(orthographicSize, m_nearest, m_furthest);
    // On screens wider than 16:9 the whole map doesn't fill the width; then it stands in the middle.
    const float x = std::max(halfMap.x - size * m_camera->aspect(), 0.0f);
    const float y = std::max(halfMap.y - size * Util::GetAspectMagic(), 0.0f);
    return {std::clamp(place.x, -x, x), std::clamp(place.y, -y, y)};
}

void WorldMapCameraController::Place(Vec2 place) {
    object().SetLocalPosition({ClampPosition(place), object().localPosition().z});
}

float WorldMapCameraController::SizeOf(int step) const {
    const float difference = (m_furthest - m_nearest) / 4;
    return m_nearest + difference * static_cast<float>(std::clamp(step, ZOOM_MIN_STEP, ZOOM_MAX_STEP) - 1);
}
int WorldMapCameraController::zoomStep() const {
    int step = ZOOM_MAX_STEP;
    while (step > ZOOM_MIN_STEP && m_camera->size() < SizeOf(step)) --step;
    return step;
}
void WorldMapCameraController::SetSize(float size) {
    const int stepBefore = zoomStep();
    m_camera->SetSize(size);
    Place(object().localPosition().xy());
    if (zoomStep() != stepBefore) zoomStepChanged.Raise(zoomStep());
}
void WorldMapCameraController::SetZoomStep(int step) { SetSize(SizeOf(step)); }

// ---- Led by others

void WorldMapCameraController::MoveCamera(Vec2 place, float time) {
    engine::Tween::MoveTo(object(), ClampPosition(place),
                          {.time = time, .easeType = engine::EaseType::easeInOutQuad});
}

void WorldMapCameraController::ZoomAndMoveCamera(Vec2 place, int targetZoomStep, float time) {
    m_isZoomAndMove = true;
    const int stepBefore = zoomStep();
    const float size = SizeOf(targetZoomStep);
    engine::Tween::MoveTo(object(), ClampPosition(place, size),
                          {.time = time, .easeType = engine::EaseType::easeInOutQuad});
    const auto zoom = [this](float now) {
        m_camera->SetSize(std::clamp(now, m_nearest, m_furthest));
        Place(object().localPosition().xy());
    };
    const auto finish = [this, stepBefore] {
        m_isZoomAndMove = false;
        if (zoomStep() != stepBefore) zoomStepChanged.Raise(zoomStep());
    };
    constexpr const char* name = "ZoomAndMove";  // the latest one counts
    engine::Tween::StopByName(object(), name);
    engine::Tween::ValueTo(object(), m_camera->size(), size,
                           {.name = name,
                            .time = time,
                            .easeType = engine::EaseType::easeInOutQuad,
                            .onUpdate = {this, zoom},
                            .onComplete = {this, finish}});
}

// ---- Led by the player

bool WorldMapCameraController::IsInputBlocked() const {
    const WorldMapController* const map = WorldMapController::instance();
    return m_isZoomAndMove || !map || map->worldMapStep() != WorldMapController::WorldMapStep::StandBy ||
           map->isLobbyTransiting() || runningScript.isTutorial || !Util::IsUsingMainCameraInput();
}

void WorldMapCameraController::OnUpdate() {
    // What is dragged goes on over widgets, but doesn't begin there.
    const bool isOverUI = engine::Pointers::Current().IsOverUI() && !m_isFollowing;
    if (IsInputBlocked() || isOverUI) return LetGo();
    if (!m_isPinching) SpringBack();
    m_input.Update();
    if (const float notches = engine::Application::instance().input().wheel(); notches != 0)
        TurnWheel(notches);
}

// A finger that is lifted meanwhile would otherwise count as dragging for ever.
void WorldMapCameraController::LetGo() {
    m_input.Clear();
    m_isFollowing = m_isPinching = m_isPanning = false;
}

void WorldMapCameraController::SpringBack() {
    const float size = m_camera->size(), wanted = std::clamp(size, m_nearest, m_furthest);
    if (size == wanted) return;
    const float share = std::min(engine::Application::instance().time().unscaledDelta * 10, 1.0f);
    m_camera->SetSize(std::abs(size - wanted) < 0.01f ? wanted : engine::Lerp(size, wanted, share));
}

// What lies under the mouse stays there.
void WorldMapCameraController::TurnWheel(float notches) {
    const Vec2 pointer = engine::Application::instance().input().pointer();
    const Vec2 before = m_camera->ScreenToWorld(pointer);
    SetSize(std::clamp(m_camera->size() * std::pow(notchOfWheel, notches), m_nearest, m_furthest));
    Place(object().localPosition().xy() + before - m_camera->ScreenToWorld(pointer));
}

void WorldMapCameraController::OnBegan(Vec2 pixel) {
    m_startPos = object().localPosition().xy();
    m_startTouch = pixel;
    m_isFollowing = true;
}

void WorldMapCameraController::OnMove(Vec2 pixel) {
    if (!m_isFollowing) return;
    constexpr float threshold = 10;  // of a screen that is 1280 wide
    const Vec2 way = m_startTouch - pixel;
    if (way.Length() * m_input.widthRatio() > threshold) m_isPanning = true;
    const float unitsPerPixel = (m_camera->ScreenToWorld({0, 1}) - m_camera->ScreenToWorld({0, 0})).y;
    const Vec2 wanted = m_startPos + way * unitsPerPixel, clamped = ClampPosition(wanted);
    if (clamped != wanted) {  // the way back begins here
        m_startPos = clamped;
        m_startTouch = pixel;
    }
    Place(clamped);
}

void WorldMapCameraController::OnEnded(Vec2 pixel) {
    OnMove(pixel);
    m_isPanning = m_isFollowing = false;
}

void WorldMapCameraController::OnPinchBegan(float distance) {
    m_isPinching = true;
    m_startSize = m_camera->size();
    m_startDistance = distance;
}

void WorldMapCameraController::OnPinchMove(float distance) {
    if (!m_isPinching || distance <= 0) return;
    if (m_startDistance <= 0) return OnPinchBegan(distance);  // both fingers came down on one pixel
    const float wanted = m_startSize * m_startDistance / distance;
    const float size = std::clamp(wanted, m_nearest * nearCushion, m_furthest * farCushion);
    if (size != wanted) {
        m_startSize = size;
        m_startDistance = distance;
    }
    SetSize(size);
}

void WorldMapCameraController::OnPinchEnded(float distance) {
    OnPinchMove(distance);
    m_isPinching = false;
}
