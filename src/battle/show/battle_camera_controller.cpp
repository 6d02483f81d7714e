/*
 * Moves and zooms the battle camera, led by the battle's events on one side and by the player's
 * touches, pinches and wheel on the other. Places reach the camera through ClampPosition, which
 * keeps the view over the map and its clouds, either in one jump by Place or over time by a tween.
 * The limits depend on the zoom, so code that changes the size places the camera again afterwards.
 * OnUpdate drops the player's input while the battle or a script has control, and OnLateUpdate
 * then keeps a moving unit in view. SetBattleMapSize has to come before places are clamped, as the
 * limits use the half size it stores.
 */
#include "battle/show/battle_camera_controller.h"

#include "battle/flow/control_flow.h"
#include "battle/show/map_border.h"
#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "core/battle/battle_zoom.h"
#include "core/battle/coordinate_system.h"
#include "core/battle/running_script.h"
#include "core/client_const.h"
#include "engine/application.h"
#include "engine/objects/tween.h"

COMPONENT(BattleCameraController)

BattleCameraController* BattleCameraController::Main() {
    const engine::Camera* const camera = engine::Camera::Main();
    return camera ? camera->object().Get<BattleCameraController>() : nullptr;
}

void BattleCameraController::OnCreated() {
    // Nearly everything below uses this camera, so it is fetched before the input handlers are
    // attached.
    m_camera = object().Get<engine::Camera>();
    m_input.OnBegan.Add({this, &BattleCameraController::OnBegan});
    m_input.OnMove.Add({this, &BattleCameraController::OnMove});
    m_input.OnEnded.Add({this, &BattleCameraController::OnEnded});
    m_input.OnPinchBegan.Add({this, &BattleCameraController::OnPinchBegan});
    m_input.OnPinchMove.Add({this, &BattleCameraController::OnPinchMove});
    m_input.OnPinchEnded.Add({this, &BattleCameraController::OnPinchEnded});
}

void BattleCameraController::OnStarted() {
    m_input.Init();
    SetSize(Util::GetZoomInit());
}

void BattleCameraController::SetBattleMapSize(float width, float height) {
    // Halves are kept because the map is centred on the origin: its edges lie at plus and minus
    // these values.
    m_halfMap = {width / 2, height / 2};
}

// ---- The camera's limits

engine::Vec2 BattleCameraController::ClampPosition(engine::Vec2 place, float size) const {
    // A pinch can force the size past the usual range. The limits are then those of the nearest
    // usual size, unless the thresholds are ignored.
    if (!ignoreThresholdZoom) size = std::clamp(size, Util::GetZoomInMax(), Util::GetZoomOutMax());
    const float clouds = MapBorder::cloudOccupiedSize * tileSize / 2;
    // Screens wider than the usual ratio get a little more room sideways; others get none.
    const float aspect = m_camera->aspect(), usual = ClientConst::BASE_SCREEN_RATIO,
                further = aspect > usual ? aspect / usual : 0;
    // The larger the view, the less room is left. With clouds of 2, half a map of 20, half a tile
    // of 1 and half a view of 16, x is 7 and the camera may go from -7 to 7. When the view is
    // larger than the map the limit becomes 0: the camera stays in the middle, and the bounds of
    // the clamp below stay in order.
    const float x = std::max(clouds + m_halfMap.x - size * aspect + further + tileSize / 2, 0.0f);
    const float y = std::max(clouds + m_halfMap.y - size * Util::GetAspectMagic() + tileSize / 2, 0.0f);
    return {std::clamp(place.x, -x, x), std::clamp(place.y, -y, y)};
}

void BattleCameraController::Place(engine::Vec2 place) {
    const engine::Vec2 clamped = ClampPosition(place);
    // The depth is kept, since places have only two coordinates.
    object().SetLocalPosition({clamped, object().localPosition().z});
}
void BattleCameraController::SetSize(float size) {
    // A size that isn't a number is dropped and the camera keeps its present one. Clamping
    // wouldn't catch it, as comparisons with NaN are false.
    if (!std::isnan(size)) m_camera->SetSize(size);
}

// ---- Led by the battle

void BattleCameraController::MoveCamera(engine::Vec2 place, bool usingInFastforward) {
    // During fast-forward the camera rests unless the caller insists.
    if (usingInFastforward || !runningBattle.fastforward()) Place(place);
}

void BattleCameraController::MoveEventCamera(engine::Vec2 fromMapCorner, float time,
                                             engine::EaseType easeType) {
    engine::Tween::MoveTo(object(),
                          ClampPosition({fromMapCorner.x - m_halfMap.x, m_halfMap.y - fromMapCorner.y}),
                          {.time = time, .easeType = easeType});
}

void BattleCameraController::KeepClear(engine::Vec2 place, float seconds, std::optional<engine::Vec2> seen) {
    // Leads the camera no further than it takes to have the target within reach of the view's middle.
    const auto lead = [](engine::Vec2 camera, engine::Vec2 target, engine::Vec2 reach) {
        // With the camera at 0, a target at 10 and a reach of 6, the result is 4, which puts the
        // target right at the limit. A target already within reach leaves the camera where it is.
        const engine::Vec2 way = target - camera;
        return target -
               engine::Vec2{std::clamp(way.x, -reach.x, reach.x), std::clamp(way.y, -reach.y, reach.y)};
    };
    const engine::Rect view = m_camera->View();
    const engine::Vec2 half = view.size() / 2;
    // The margin is 0.3 of the view's height on both axes. A view of 16 by 10 has halves of 8 and
    // 5, so the reach is 5 sideways and 2 up and down.
    engine::Vec2 wanted = lead(view.center(), place, half - engine::Vec2{view.height, view.height} * 0.3f);
    // Applied last, so this second place has priority when both don't fit. It needs just half a
    // tile of margin.
    if (seen) wanted = lead(wanted, *seen, half - engine::Vec2{tileSize, tileSize} / 2);
    engine::Tween::Stop({object(), "moveTo"});  // it leads to a former place
    if (seconds > 0)
        engine::Tween::MoveTo(object(), ClampPosition(wanted), {.time = seconds});
    else
        Place(wanted);
}

bool BattleCameraController::FollowMove(engine::Vec2 destination, float time) {
    constexpr float margin = 2.16f;
    const engine::Rect view = m_camera->View();
    const engine::Rect inner{view.x + margin, view.y + margin, view.width - 2 * margin,
                             view.height - 2 * margin};
    // Nothing to do when the destination is well inside the view. While FollowsUnit holds,
    // OnLateUpdate already moves the camera, and a tween would compete with it. The result tells
    // the caller whether the camera was moved.
    if (inner.Contains(destination) || FollowsUnit()) return false;
    if (time > 0)
        engine::Tween::MoveTo(object(), ClampPosition(destination), {.time = time});
    else
        Place(destination);
    return true;
}

// How near to the edge of the view units can come before the camera moves.
static float RimAt(float size) { return size / ClientConst::ORTHOGRAPHICSIZE_DEFAULT * 2.4f; }

void BattleCameraController::FocusFlowUnits(FlowUnitTarget rather, engine::Vec2 attacker,
                                            engine::Vec2 target) {
    if (ignoreFocusFlowUnits) return;
    // The camera's size is used as half the height of the view, so width is half its width.
    const float height = m_camera->size(), width = height * m_camera->aspect(), rim = RimAt(height);
    const engine::Vec2 nearer = rather == FlowUnitTarget::Attacker ? attacker : target;
    engine::Vec2 center = (attacker + target) * 0.5f;
    const auto isSeen = [&](engine::Vec2 place) {
        return std::abs(place.x - center.x) <= width - rim && std::abs(place.y - center.y) <= height - rim;
    };
    // Starts halfway between the two, and while neither is seen goes half of the remaining way to
    // the preferred one. With the attacker at 0, the target at 40 and a reach of 8, the centre
    // goes from 20 to 10 to 5, where the attacker is seen. The limit on tries ends the loop even
    // if the reach is too small to be met.
    for (int tries = 0; tries < 11 && !isSeen(attacker) && !isSeen(target); ++tries)
        center = (center + nearer) * 0.5f;
    Place(center);
}

void BattleCameraController::ZoomAndMoveCamera(engine::Vec2 place, float size, float time) {
    isZoomAndMove = true;
    // Taken before the zoom begins, so that finish can tell whether the step changed. Listeners
    // hear of it once at the end and not for steps passed on the way.
    const int stepBefore = zoomStep();
    // Clamped for the size at the end of the zoom, since the present size would give other limits.
    engine::Tween::MoveTo(object(), ClampPosition(place, size),
                          {.time = time, .easeType = engine::EaseType::easeInOutQuad});
    const auto zoom = [this](float now) {
        SetSize(ignoreThresholdZoom ? now : std::clamp(now, Util::GetZoomInMax(), Util::GetZoomOutMax()));
        // The size has just changed the limits, so the position is brought within them on each
        // update of the tween.
        Place(object().localPosition().xy());
    };
    const auto finish = [this, stepBefore] {
        isZoomAndMove = false;
        if (zoomStep() != stepBefore) zoomStepChanged.Raise(zoomStep());
    };
    engine::Tween::ValueTo(object(), m_camera->size(), size,
                           {.time = time,
                            .easeType = engine::EaseType::easeInOutQuad,
                            .onUpdate = {this, zoom},
                            .onComplete = {this, finish}});
}

// ---- Steps of the zoom

static float StepDifference() { return (Util::GetZoomOutMax() - Util::GetZoomInMax()) / 4; }

float BattleCameraController::GetOrhographicSize(int step) const {
    // Step 1 is the closest zoom, and each further step adds a quarter of the range. With limits
    // of 2 and 6, step 3 is size 4.
    return Util::GetZoomInMax() +
           StepDifference() * static_cast<float>(std::clamp(step, ZOOM_MIN_STEP, ZOOM_MAX_STEP) - 1);
}
int BattleCameraController::zoomStep() const {
    // Finds the highest step whose size the camera has reached. With steps at 2, 3, 4 and so on, a
    // size of 3.9 is still step 2, and anything below the first counts as the lowest step.
    int step = ZOOM_MAX_STEP;
    while (step > ZOOM_MIN_STEP && m_camera->size() < GetOrhographicSize(step)) --step;
    return step;
}
void BattleCameraController::SetZoomStep(int step) {
    step = std::clamp(step, ZOOM_MIN_STEP, ZOOM_MAX_STEP);
    // Compared before the size is set, or there would be no difference to see. Listeners get the
    // new step as the argument while the camera still has its old size.
    if (step != zoomStep()) zoomStepChanged.Raise(step);
    SetSize(GetOrhographicSize(step));
}
void BattleCameraController::SetZoomSize() const {
    // Clamped so that a size beyond the usual range, as during a pinch, isn't passed on.
    Util::SetZoomSize(std::clamp(m_camera->size(), Util::GetZoomInMax(), Util::GetZoomOutMax()));
}

// ---- Led by the player

bool BattleCameraController::IsInputBlocked() const {
    // Setting up the arena allows input in any case. Otherwise the player must be in control, with
    // no action under way and no script running.
    return runningBattle.controlStatus != ControlStatus::ARENA_SETTING &&
           (!runningBattle.isUserMode() || runningBattle.controlStatus == ControlStatus::DOSOMETHING ||
            runningScript.isRunning);
}

void BattleCameraController::OnUpdate() {
    if (isEditorMode) return;
    // A drag may go on over widgets, but can't begin there.
    const bool isOverUI = engine::Pointers::Current().IsOverUI() && !m_isFollowing;
    if (isOverUI || IsInputBlocked()) return LetGo();
    const float size = m_camera->size();
    const float wanted = std::clamp(size, Util::GetZoomInMax(), Util::GetZoomOutMax());
    // After a pinch past the usual range the size glides back. A frame of 0.016 seconds covers 16
    // percent of the rest, and the cap of 1 keeps a long frame from overshooting. The last 0.01 is
    // a jump, because such steps would only come ever closer to the goal. Unscaled time keeps the
    // pace independent of the game's speed.
    if (!isPinching && !ignoreThresholdZoom && size != wanted) {
        const float share = std::min(engine::Application::instance().time().unscaledDelta * 10, 1.0f);
        SetSize(std::abs(size - wanted) < 0.01f ? wanted : engine::Lerp(size, wanted, share));
    }
    m_input.Update();
    if (const float notches = engine::Application::instance().input().wheel(); notches != 0)
        TurnWheel(notches);
}

// Ends the drag. A finger that is still down moves nothing until it touches the map anew.
void BattleCameraController::LetGo() {
    m_input.Clear();
    m_isFollowing = isPinching = isPanning = false;
}

// Zooms around the pointer: the place under it stays where it is.
void BattleCameraController::TurnWheel(float notches) {
    constexpr float notchOfWheel = 0.88f;
    const engine::Vec2 pointer = engine::Application::instance().input().pointer();
    // Must be read before the size changes: the shift of this place is what the camera makes up
    // for below.
    const engine::Vec2 before = m_camera->ScreenToWorld(pointer);
    const int stepBefore = zoomStep();
    // One notch forward turns a size of 10 into 8.8, one notch back into about 11.4.
    SetSize(std::clamp(m_camera->size() * std::pow(notchOfWheel, notches), Util::GetZoomInMax(),
                       Util::GetZoomOutMax()));
    // Near the edge of the map the limits win, and the place under the pointer may shift after
    // all.
    Place(object().localPosition().xy() + before - m_camera->ScreenToWorld(pointer));
    if (zoomStep() != stepBefore) zoomStepChanged.Raise(zoomStep());
    OnTouchEventOccured.Raise();
}

void BattleCameraController::OnBegan(engine::Vec2 pixel) {
    // Moves are measured from this pair of camera place and touch, not from the previous move, so
    // rounding doesn't add up.
    m_startPos = object().localPosition().xy();
    m_startTouch = pixel;
    m_isFollowing = true;
    OnTouchEventOccured.Raise();
}

void BattleCameraController::OnMove(engine::Vec2 pixel) {
    if (!m_isFollowing) return;
    constexpr float threshold = 10;  // of a screen that is 1280 wide
    // Start minus present, because the camera goes against the finger for the map to go with it.
    const engine::Vec2 way = m_startTouch - pixel;
    // Once set, this stays until the drag ends, even if the finger returns. It doesn't hold back
    // the camera, which follows smaller moves too. On a screen 2560 wide it takes more than 20
    // pixels.
    if (way.Length() * m_input.widthRatio() > threshold) isPanning = true;
    // Measured anew on each move, as the height of a pixel in the scene changes with the zoom.
    const float unitsPerPixel = (m_camera->ScreenToWorld({0, 1}) - m_camera->ScreenToWorld({0, 0})).y;
    const engine::Vec2 wanted = m_startPos + way * unitsPerPixel, clamped = ClampPosition(wanted);
    // Without a new start, a finger that went far past the limit would have to come all the way
    // back before the map moved again.
    if (clamped != wanted) {  // the way back begins here
        m_startPos = clamped;
        m_startTouch = pixel;
    }
    Place(clamped);
    OnTouchEventOccured.Raise();
}

void BattleCameraController::OnEnded(engine::Vec2 pixel) {
    // The last move has to come first, as OnMove does nothing once m_isFollowing is off. isPanning
    // is still set while OnTouchUp is raised, which lets listeners tell a drag from a tap.
    OnMove(pixel);
    if (!isPinching) OnTouchUp.Raise();
    isPanning = m_isFollowing = false;
}

void BattleCameraController::OnPinchBegan(float distance) {
    isPinching = true;
    // OnPinchMove scales this size by the ratio of the distances, so the two are stored together.
    m_startSize = m_camera->size();
    m_startDistance = distance;
}

void BattleCameraController::OnPinchMove(float distance) {
    // After LetGo a pinch has no effect until it begins anew. A distance of 0 would divide by
    // zero.
    if (!isPinching || distance <= 0) return;
    const int stepBefore = zoomStep();
    // Fingers that go from 100 to 200 apart halve the size, from 10 to 5.
    const float wanted = m_startSize * m_startDistance / distance;
    // The forced limits apply here in place of the usual ones; OnUpdate leads the size back once
    // the pinch is over.
    const float size = std::clamp(wanted, Util::GetForceZoomInMax(), Util::GetForceZoomOutMax());
    // At a limit the pinch starts over from here, so that turning back has an effect at once.
    // OnPinchBegan stores the camera's size, which isn't updated yet, so the start size has to be
    // replaced after that call.
    if (size != wanted) OnPinchBegan(distance), m_startSize = size;
    SetSize(size);
    Place(object().localPosition().xy());
    if (zoomStep() != stepBefore) zoomStepChanged.Raise(zoomStep());
}

void BattleCameraController::OnPinchEnded(float distance) {
    // Called while isPinching is still set, or the last distance would be ignored.
    OnPinchMove(distance);
    isPinching = false;
}

// ---- A unit that the computer or a script moves stays in view

bool BattleCameraController::FollowsUnit() const {
    // Holds while a unit moves that the player doesn't control, or during a script. Fast-forward
    // turns it off.
    return runningBattle.controllingUnit && !runningBattle.fastforward() &&
           (!runningBattle.isUserMode() || runningScript.isRunning) &&
           runningBattle.controlStatus == ControlStatus::MOVING;
}

void BattleCameraController::OnLateUpdate() {
    if (FollowsUnit()) KeepUnitInView();
}

void BattleCameraController::KeepUnitInView() {
    const UnitData* const unit = Turns().controllingUnit();
    if (!unit || !unit->figure) return;
    const float height = m_camera->size(), width = height * m_camera->aspect(), rim = RimAt(height);
    const engine::Vec2 camera = object().position().xy(),
                       way = unit->figure->object().position().xy() - camera;
    // Gives how far a distance exceeds the reach, with its sign: 9 with a reach of 6 gives 3, -9
    // gives -3, and anything within reach gives 0. A negative reach counts as 0, since the bounds
    // of the clamp must be in order.
    const auto beyond = [](float distance, float reach) {
        return distance - std::clamp(distance, -std::max(reach, 0.0f), std::max(reach, 0.0f));
    };
    // Moves by the excess alone, so the camera rests until the unit comes near the edge and then
    // keeps it there.
    MoveCamera(camera + engine::Vec2{beyond(way.x, width - rim), beyond(way.y, height - rim)});
}
