/*
 * Turns keys into names and back, and calls back when the keys of a binding come together. Each
 * listener polls its events in the late update, so a Rest called in the same frame's updates
 * already holds them back. The frame of the last Rest is shared by all listeners. The binding is
 * fetched anew at each poll, so a changed one takes effect without setting the event again.
 */
#include "ui/key_events.h"

#include "engine/application.h"

using engine::Key;

std::string KeyCodeUtil::ToName(Key key) {
    constexpr std::pair<Key, std::string_view> names[] = {{Key::None, ""},
                                                          {Key::Return, "Enter"},
                                                          {Key::Escape, "ESC"},
                                                          {Key::UpArrow, "Up"},
                                                          {Key::DownArrow, "Down"},
                                                          {Key::RightArrow, "Right"},
                                                          {Key::LeftArrow, "Left"},
                                                          {Key::RightShift, "RSHIFT"},
                                                          {Key::LeftShift, "LSHIFT"},
                                                          {Key::RightControl, "RCTL"},
                                                          {Key::LeftControl, "LCTL"},
                                                          {Key::RightAlt, "RALT"},
                                                          {Key::LeftAlt, "LALT"},
                                                          {Key::KeypadEnter, "Keypad Enter"}};
    // This table goes first, so its names win over the rules below and over the engine's own.
    const auto special = std::ranges::find(names, key, &std::pair<Key, std::string_view>::first);
    if (special != std::end(names)) return std::string(special->second);
    // Signs and digits have their character's number; the keys of the keypad follow each other.
    if (key > Key::Space && key < Key::A) return {static_cast<char>(key)};
    // The string needs one character for each key from Keypad0 on, in the enum's order: offset 10
    // gives the full stop. KeypadEnter doesn't get here, as the table names it.
    if (key >= Key::Keypad0 && key <= Key::KeypadEquals)
        return std::string("Keypad ") +
               "0123456789./*-+ ="[static_cast<int>(key) - static_cast<int>(Key::Keypad0)];
    return std::string(engine::KeyName(key));
}

Key KeyCodeUtil::ToCode(std::string_view name) {
    // Compares with what ToName gives for each key, so the spelling must match exactly, capitals
    // included; an unknown name gives Key::None.
    const auto found = std::ranges::find_if(
        engine::allKeys, [name](const engine::KeyInfo& info) { return ToName(info.key) == name; });
    return found == std::end(engine::allKeys) ? Key::None : found->key;
}

std::string KeyCodeUtil::ToName(const KeyBindData& binding) {
    std::string names;
    // LeftControl and Return become "LCTL + Enter".
    for (const Key key : binding) names += (names.empty() ? "" : " + ") + ToName(key);
    return names;
}

// Whether the last key is pressed together with others for another action.
static bool IsForAnother(const KeyBindData& keys, const engine::Input& input) {
    KeyBindData pressed;
    for (const Key modifier :
         {Key::LeftControl, Key::RightControl, Key::LeftShift, Key::RightShift, Key::LeftAlt, Key::RightAlt})
        if (input.IsHeld(modifier)) pressed.push_back(modifier);
    // If only Return is bound here and the player also holds LeftControl, this makes LeftControl
    // and Return; when another action has that pair, this one keeps still. The keys must not be
    // empty, which UpdateState checks before.
    pressed.push_back(keys.back());
    return pressed != keys && KeyBindingSettingDatas::CheckDuplicateKeySetting(pressed) != KeyBindId::NONE;
}

void KeyDownUpEvent::UpdateState() {
    const engine::Input& input = engine::Application::instance().input();
    const KeyBindData& keys = KeyBindingSettingDatas::GetBindKey(m_bindId);
    std::erase_if(m_held, [&](Key key) { return !input.IsHeld(key) || std::ranges::count(keys, key) == 0; });
    // Only a fresh press counts, not a key that is merely held. With LeftControl and A bound,
    // pressing A again after a call while LeftControl stays down gives one key of two, and no
    // call.
    for (const Key key : keys)
        if (input.WentDown(key) && std::ranges::count(m_held, key) == 0) m_held.push_back(key);
    // The held keys are distinct and all from the binding, so comparing the numbers is enough.
    if (keys.empty() || m_held.size() < keys.size()) return;
    // Cleared even if another action takes the keys, so this one doesn't follow when the extra
    // modifier is released.
    m_held.clear();
    if (!IsForAnother(keys, input)) m_callback();
}

void KeyEventListenerBase::Rest() { s_restedIn = engine::Application::instance().time().frame; }

// The key that ends a rest, such as the return key after a text, still belongs to it.
bool KeyEventListenerBase::IsResting() {
    const std::int64_t frame = engine::Application::instance().time().frame;
    // A Rest in frame 100 covers 100 and 101, and keys work again in 102. With never at -2, frame
    // 0 is already free.
    return frame >= s_restedIn && frame - s_restedIn < 2;
}

void KeyEventListenerBase::OnLateUpdate() {
    // Presses during a rest aren't polled, so such a key must be pressed again to count.
    if (IsResting()) return;
    for (std::size_t i = 0; i < m_eventDatas.size(); ++i) m_eventDatas[i].UpdateState();
}
