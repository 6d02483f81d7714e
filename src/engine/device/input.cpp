/*
 * Turns a queue of pushed events into the state of one frame. The Push methods only append;
 * NextFrame ages the touches, clears what belonged to the last frame, then hands the events to
 * Apply in order until one has to wait. Apply updates buttons, keys, wheel and typing itself and
 * leaves fingers, with the mouse among them, to MoveFinger. Readers therefore see nothing of an
 * event before the next call of NextFrame.
 */
#include "engine/device/input.h"

namespace engine {
namespace {

// The mouse shares m_fingers with real fingers, so no finger may be pushed with this number.
constexpr std::int64_t mouseFinger = -1;

}  // namespace

void Input::PushTouch(std::int64_t finger, TouchPhase phase, Vec2 position) {
    m_events.push_back({.kind = Event::Kind::touch, .number = finger, .phase = phase, .position = position});
}
void Input::PushMouseMove(Vec2 position) {
    m_events.push_back({.kind = Event::Kind::move, .position = position});
}
void Input::PushMouseButton(int button, bool down, Vec2 position) {
    m_events.push_back({.kind = Event::Kind::button, .number = button, .down = down, .position = position});
}
void Input::PushWheel(float notches) {
    m_events.push_back({.kind = Event::Kind::wheel, .position = {0, notches}});
}
void Input::PushKey(Key key, bool down) {
    m_events.push_back({.kind = Event::Kind::key, .number = static_cast<std::int64_t>(key), .down = down});
}
void Input::PushText(std::string_view text) {
    m_events.push_back(
        {.kind = Event::Kind::text, .typing = {.kind = Typing::Kind::text, .text = std::string(text)}});
}
void Input::PushComposition(std::string_view text, int cursor) {
    m_events.push_back(
        {.kind = Event::Kind::text,
         .typing = {.kind = Typing::Kind::composition, .text = std::string(text), .cursor = cursor}});
}

void Input::NextFrame() {
    // Goes backwards so that erasing doesn't shift entries still to be visited. Both lists lose
    // the same index, since MoveFinger pairs them by position.
    for (std::size_t i = m_touches.size(); i-- > 0;) {
        if (m_touches[i].IsDown()) {
            m_touches[i].phase = TouchPhase::stationary;
        } else {
            m_touches.erase(m_touches.begin() + static_cast<std::ptrdiff_t>(i));
            m_fingers.erase(m_fingers.begin() + static_cast<std::ptrdiff_t>(i));
        }
    }
    m_wheel = 0;
    // Only the changes are cleared; what is held stays so until its release is taken up.
    m_buttons.down.reset();
    m_buttons.up.reset();
    m_keys.down.reset();
    m_keys.up.reset();
    m_typing.clear();

    // The first event that must wait holds back all behind it, which keeps their order. If a tap's
    // began and ended are pushed together, one frame shows began, the next ended, and the one
    // after drops the touch.
    std::size_t taken = 0;
    while (taken < m_events.size() && Apply(m_events[taken])) ++taken;
    m_events.erase(m_events.begin(), m_events.begin() + static_cast<std::ptrdiff_t>(taken));
}

bool Input::MoveFinger(std::int64_t finger, TouchPhase phase, Vec2 position) {
    const auto place = std::ranges::find(m_fingers, finger);
    if (place == m_fingers.end()) {
        if (phase != TouchPhase::began) return true;  // this finger was never told to have come down
        // A lifted finger still listed keeps its id. With 0 and 2 in the list, the next finger
        // gets 1.
        int id = 0;
        while (std::ranges::find(m_touches, id, &Touch::id) != m_touches.end()) ++id;
        m_touches.push_back({id, phase, position});
        m_fingers.push_back(finger);
        return true;
    }
    Touch& touch = m_touches[static_cast<std::size_t>(place - m_fingers.begin())];
    // Refused before anything changes, so the event can be tried again whole. After a frame's
    // start a began touch is stationary and an ended one gone, so the wait is over. Several moves
    // in one frame merge into the last position.
    if (touch.phase == TouchPhase::began || !touch.IsDown()) return false;
    touch.phase = phase;
    touch.position = position;
    return true;
}

bool Input::Apply(Event& event) {
    switch (event.kind) {
        case Event::Kind::touch:
            if (!MoveFinger(event.number, event.phase, event.position)) return false;
            m_pointer = event.position;
            m_hasMouse = false;
            return true;
        case Event::Kind::move:
            // With the left button up there is no such finger; the move is then accepted and only
            // the pointer follows.
            if (!MoveFinger(mouseFinger, TouchPhase::moved, event.position)) return false;
            m_pointer = event.position;
            m_hasMouse = true;
            return true;
        case Event::Kind::button:
            // Only the left button acts as a finger. This comes before the switch is set, so a
            // waiting press or release leaves the button's state untouched too.
            if (event.number == 0 &&
                !MoveFinger(mouseFinger, event.down ? TouchPhase::began : TouchPhase::ended, event.position))
                return false;
            m_buttons.Set(static_cast<std::size_t>(event.number), event.down);
            m_pointer = event.position;
            m_hasMouse = true;
            return true;
        case Event::Kind::wheel:
            m_wheel += event.position.y;
            return true;
        case Event::Kind::key:
            // Each push adds a step of typing, repeats included, whereas Set below ignores a key
            // that is already down. Shift and control are read as they stand at this point in the
            // queue, so a shift pushed just before a letter counts for it.
            if (event.down) {
                const auto held = [this](Key left, Key right) { return IsHeld(left) || IsHeld(right); };
                m_typing.push_back({.kind = Typing::Kind::key,
                                    .key = static_cast<Key>(event.number),
                                    .withShift = held(Key::LeftShift, Key::RightShift),
                                    .withControl = held(Key::LeftControl, Key::RightControl)});
            }
            // A key pressed and released within one frame reports both WentDown and WentUp, though
            // IsHeld is already false.
            m_keys.Set(static_cast<std::size_t>(event.number), event.down);
            return true;
        case Event::Kind::text:
            // The text can be moved out because this event is always accepted and then erased.
            m_typing.push_back(std::move(event.typing));
            return true;
    }
    return true;
}

}  // namespace engine
