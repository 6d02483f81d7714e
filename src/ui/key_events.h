// The keyboard of a desktop: the names of keys, and listeners to the keys that the player has bound.
#pragma once

#include <string>

#include "engine/objects/callback.h"
#include "engine/objects/object.h"
#include "player/key_bindings.h"

namespace KeyCodeUtil {

std::string ToName(engine::Key key);  // the name that the player reads; empty for no key
std::string ToName(const KeyBindData& binding);
engine::Key ToCode(std::string_view name);

}  // namespace KeyCodeUtil

// Calls back when all keys of a binding are held, and again only after they were pressed again.
class KeyDownUpEvent {
public:
    KeyDownUpEvent(KeyBindId bindId, engine::Callback<void()> callback)
        : m_bindId(bindId), m_callback(std::move(callback)) {}
    void UpdateState();  // call it once a frame

private:
    KeyBindId m_bindId;
    engine::Callback<void()> m_callback;
    std::vector<engine::Key> m_held;
};

// A part of a screen that answers keys while it is shown. Derived classes set their keys when they are
// created.
class KeyEventListenerBase : public engine::Component {
public:
    void SetKeyEvent(KeyDownUpEvent event) { m_eventDatas.push_back(std::move(event)); }
    void OnCreated() override { s_restedIn = never; }  // a rest ends with its scene
    void OnLateUpdate() override;

    // Stops all listeners as long as it is called in each frame's updates: the keys mean something else, such as
    // a text.
    static void Rest();
    static bool IsResting();

private:
    static constexpr std::int64_t never = -2;
    static inline std::int64_t s_restedIn = never;  // the last frame in which Rest was called
    std::vector<KeyDownUpEvent> m_eventDatas;
};
