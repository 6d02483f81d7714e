/*
 * Gathers the touches of successive frames in a list and turns them into drag and pinch events.
 * Update merges the engine's touches by id and passes one finger to FollowOne or the first two to
 * FollowTwo, which raise the events and take lifted fingers off the list. Inputs register
 * themselves in a shared list, through which SetEnabled empties them.
 */
#include "core/game_input.h"

#include "core/client_const.h"
#include "engine/application.h"
#include "engine/drawing/graphics.h"

namespace Wendrake {

using engine::Touch;
using engine::TouchPhase;
using engine::Vec2;

GameInput::GameInput() { ms_gameInputs.push_back(this); }
GameInput::~GameInput() { std::erase(ms_gameInputs, this); }

void GameInput::SetEnabled(bool enabled) {
    ms_enabled = enabled;
    if (enabled) return;
    for (GameInput* input : ms_gameInputs) input->Clear();
}

void GameInput::ClearAll() {
    // Inputs that still exist may be destroyed later; their destructor then finds nothing to
    // erase.
    ms_gameInputs.clear();
    ms_enabled = true;
}

void GameInput::Init() {
    // A screen 2560 pixels wide gives 1280 / 2560 = 0.5.
    m_widthRatio = ClientConst::SCREEN_WIDTH / static_cast<float>(engine::Graphics::Current().width());
}

void GameInput::Update() {
    if (!ms_enabled) return;
    for (const Touch& touch : engine::Application::instance().input().touches()) {
        // A known finger is overwritten in place, which keeps the order of the list and so the
        // first two fingers.
        const auto known = std::ranges::find(m_touches, touch.id, &Touch::id);
        if (known == m_touches.end()) {
            m_touches.push_back(touch);
        } else {
            *known = touch;
        }
    }
    if (m_touches.size() == 1) {
        FollowOne(m_touches[0]);
    } else if (m_touches.size() > 1) {
        FollowTwo(m_touches[0], m_touches[1]);
    }
}

void GameInput::FollowOne(Touch finger) {
    if (finger.phase == TouchPhase::began) OnBegan.Raise(finger.position);
    if (finger.phase == TouchPhase::moved) OnMove.Raise(finger.position);
    if (finger.IsDown()) return;
    OnEnded.Raise(finger.position);
    Clear();
}

void GameInput::FollowTwo(Touch first, Touch second) {
    const Vec2 middle = (first.position + second.position) / 2;
    const float distance = (first.position - second.position).Length();
    const bool oneIsNew = first.phase == TouchPhase::began || second.phase == TouchPhase::began;
    if (first.IsDown() && second.IsDown()) {
        // A new finger shifts the midpoint, so the drag begins anew there instead of jumping.
        if (oneIsNew) {
            OnBegan.Raise(middle);
            OnPinchBegan.Raise(distance);
        } else if (first.phase == TouchPhase::moved || second.phase == TouchPhase::moved) {
            OnMove.Raise(middle);
            OnPinchMove.Raise(distance);
        }
        return;
    }
    OnPinchEnded.Raise(distance);
    // When both fingers are up, other is up too, and the whole gesture ends.
    const auto [lifted, other] = first.IsDown() ? std::pair(second, first) : std::pair(first, second);
    if (other.IsDown() && !oneIsNew) {  // the remaining finger goes on as a drag of its own
        OnBegan.Raise(other.position);
        std::erase_if(m_touches, [id = lifted.id](const Touch& touch) { return touch.id == id; });
    } else {
        OnEnded.Raise(middle);
        Clear();
    }
}

}  // namespace Wendrake
