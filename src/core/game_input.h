// Drags and pinches for the views that are moved and zoomed by hand: maps, battles, the lineage tree. The
// view owns one, subscribes, and calls Update once a frame.
//
// One finger tells its own position. Two tell their midpoint and, beside it, their distance, all in screen
// pixels; further ones wait until the first two are lifted.
#pragma once

#include "engine/device/input.h"
#include "engine/objects/callback.h"

namespace Wendrake {

class GameInput {
public:
    GameInput();
    ~GameInput();
    GameInput(const GameInput&) = delete;

    // One switch for all inputs. Turned off, each forgets its fingers, and fingers that are still down begin
    // nothing later.
    static bool enabled() { return ms_enabled; }
    static void SetEnabled(bool enabled);
    // A new scene begins: the old one's views are forgotten, and the switch is on.
    static void ClearAll();

    engine::Event<engine::Vec2> OnBegan, OnMove, OnEnded;
    engine::Event<float> OnPinchBegan, OnPinchMove, OnPinchEnded;

    // Takes the measure of the screen, which is 1280 logical units wide.
    void Init();
    float widthRatio() const { return m_widthRatio; }
    engine::Vec2 GetLogicalCoord(engine::Vec2 pixels) const { return pixels * m_widthRatio; }

    int touchCount() const { return static_cast<int>(m_touches.size()); }
    void Clear() { m_touches.clear(); }
    void Update();

private:
    void FollowOne(engine::Touch finger);
    void FollowTwo(engine::Touch first, engine::Touch second);

    static inline bool ms_enabled = false;
    static inline std::vector<GameInput*> ms_gameInputs;

    std::vector<engine::Touch> m_touches;  // in the order in which the fingers came down
    float m_widthRatio = 1;
};

}  // namespace Wendrake
