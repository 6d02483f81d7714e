// The camera over the battle map: the player moves it with one finger and zooms with two, within the map and
// its border of clouds. Scripts, skills and moves lead it to where something happens.
#pragma once

#include "core/game_input.h"
#include "engine/drawing/camera.h"
#include "engine/objects/ease.h"

class UnitData;

class BattleCameraController : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    static BattleCameraController* Main();  // the controller of the main camera, if that has one

    void SetBattleMapSize(float width, float height);
    // The nearest place for the camera from which nothing beyond the clouds is seen.
    engine::Vec2 ClampPosition(engine::Vec2 place) const { return ClampPosition(place, m_camera->size()); }
    engine::Vec2 ClampPosition(engine::Vec2 place, float size) const;

    // Puts the camera over the place. A battle that hurries leaves it where it is, unless told otherwise.
    void MoveCamera(engine::Vec2 place, bool usingInFastforward = false);
    // the point counts y downwards from the map's corner
    void MoveEventCamera(engine::Vec2 fromMapCorner, float time, engine::EaseType easeType);
    // Moves the camera just so far that the place is clear of the buttons at the edges. The tile at `seen`
    // stays in view.
    void KeepClear(engine::Vec2 place, float seconds = 0, std::optional<engine::Vec2> seen = {});
    // Moves the camera to a destination that lies near the edge of the view, or beyond. Answers whether it
    // moves.
    bool FollowMove(engine::Vec2 destination, float time);
    enum class FlowUnitTarget { Attacker, Target };
    // Moves the camera between attacker and target, or nearer to the one that is preferred when they don't
    // both fit.
    void FocusFlowUnits(FlowUnitTarget rather, engine::Vec2 attacker, engine::Vec2 target);
    void ZoomAndMoveCamera(engine::Vec2 place, float size, float time);
    bool isZoomAndMove = false;

    static constexpr int ZOOM_MIN_STEP = 1, ZOOM_MAX_STEP = 4;
    int zoomStep() const;
    void SetZoomStep(int step);
    float GetOrhographicSize(int step) const;
    engine::Event<int> zoomStepChanged;
    void SetZoomSize() const;  // stores the zoom, with which the next battle begins

    bool isPinching = false;
    bool isPanning = false;            // the finger has left the place of a tap
    bool isEditorMode = false;         // an editor moves the camera
    bool ignoreThresholdZoom = false;  // scripts and skills may zoom closer and further than the player can
    bool ignoreFocusFlowUnits = false;
    engine::Event<> OnTouchEventOccured, OnTouchUp;

    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate() override;
    void OnLateUpdate() override;

private:
    bool IsInputBlocked() const;
    bool FollowsUnit() const;
    void KeepUnitInView();
    void LetGo();
    void SetSize(float size);
    void Place(engine::Vec2 place);
    void OnBegan(engine::Vec2 pixel);
    void OnMove(engine::Vec2 pixel);
    void OnEnded(engine::Vec2 pixel);
    void TurnWheel(float notches);
    void OnPinchBegan(float distance);
    void OnPinchMove(float distance);
    void OnPinchEnded(float distance);

    engine::Ref<engine::Camera> m_camera;
    Wendrake::GameInput m_input;
    engine::Vec2 m_halfMap;
    engine::Vec2 m_startPos, m_startTouch;
    float m_startSize = 0, m_startDistance = 0;
    bool m_isFollowing = false;  // a finger that came down on the map
};
