// Input from fingers, mouse and keys. The window's events are collected between frames and taken up at the
// start of one; tests push the same. Positions are screen pixels from the lower left corner.
#pragma once

#include <bitset>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/device/key.h"
#include "engine/math.h"

namespace engine {

enum class TouchPhase { began, moved, stationary, ended, canceled };

struct Touch {
    int id = 0;  // the lowest number that no other finger had when it came down
    TouchPhase phase = TouchPhase::began;
    Vec2 position;

    bool IsDown() const { return phase < TouchPhase::ended; }
};

// One step of typing, for text fields: in the order in which it happened, held keys repeated.
struct Typing {
    enum class Kind { text, composition, key };
    Kind kind;
    std::string text = {};  // a composition replaces the last one; an empty one ends it
    int cursor = 0;         // within the composition, in characters
    Key key = Key::None;
    bool withShift = false, withControl = false;
};

class Input {
public:
    // This frame's fingers, in the order of coming down. A lifted finger is listed for one last frame. The
    // mouse is a finger while its left button is held.
    const std::vector<Touch>& touches() const { return m_touches; }
    // Where the mouse is, or the finger that moved last.
    Vec2 pointer() const { return m_pointer; }
    bool hasMouse() const { return m_hasMouse; }  // whether there is something that points without pressing
    // notches that the wheel was turned in this frame, upwards positive
    float wheel() const { return m_wheel; }
    // 0 left, 1 right, 2 middle.
    bool IsButtonHeld(int button) const { return m_buttons.held.test(button); }
    bool ButtonWentDown(int button) const { return m_buttons.down.test(button); }
    bool ButtonWentUp(int button) const { return m_buttons.up.test(button); }

    bool IsHeld(Key key) const { return m_keys.held.test(static_cast<std::size_t>(key)); }
    bool WentDown(Key key) const { return m_keys.down.test(static_cast<std::size_t>(key)); }
    bool WentUp(Key key) const { return m_keys.up.test(static_cast<std::size_t>(key)); }
    const std::vector<Typing>& typing() const { return m_typing; }
    // Where text is being typed, in pixels: the window offers its keyboard and the candidates of a
    // composition there. None while nothing can be typed into.
    std::optional<Rect> textArea;

    // Events are pushed in the order in which they happen. `finger` is any number that tells a finger from
    // others.
    void PushTouch(std::int64_t finger, TouchPhase phase, Vec2 position);
    void PushMouseMove(Vec2 position);
    void PushMouseButton(int button, bool down, Vec2 position);
    void PushWheel(float notches);
    void PushKey(Key key, bool down);  // pushed again while the key is held, for repeated typing
    void PushText(std::string_view text);
    void PushComposition(std::string_view text, int cursor);

    // Takes up what was pushed. A finger that came down keeps that phase for a whole frame: what follows
    // waits, so that even the shortest tap is seen.
    void NextFrame();

private:
    struct Event {
        enum class Kind { touch, move, button, wheel, key, text } kind;
        std::int64_t number = 0;  // the finger's, button's or key's number
        TouchPhase phase = TouchPhase::began;
        bool down = false;
        Vec2 position = {};
        Typing typing = {};
    };
    template <std::size_t size>
    struct Switches {
        std::bitset<size> held, down, up;
        void Set(std::size_t index, bool on) {
            if (held.test(index) == on) return;
            held.set(index, on);
            (on ? down : up).set(index);
        }
    };

    bool Apply(Event& event);  // false when the event has to wait for the next frame
    bool MoveFinger(std::int64_t finger, TouchPhase phase, Vec2 position);

    std::vector<Event> m_events;
    std::vector<Touch> m_touches;
    std::vector<std::int64_t> m_fingers;  // the numbers that the fingers of the touches were pushed with
    Vec2 m_pointer;
    bool m_hasMouse = false;
    float m_wheel = 0;
    Switches<3> m_buttons;
    Switches<keyLimit> m_keys;
    std::vector<Typing> m_typing;
};

}  // namespace engine
