// The list of key bindings. A tap on an action takes the next keys that are pressed for it.
#pragma once

#include "player/key_bindings.h"
#include "ui/ui_label_localized.h"

class UIKeyBindingButton : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void Init(KeyBindId id);
    void Reload();
    static UIKeyBindingButton* current() { return s_current; }  // the button that takes keys now
    static void SetCurrent(UIKeyBindingButton* button);

    void OnUpdate() override;

private:
    void OnClick() { SetCurrent(this); }
    void OnKey(const KeyBindData& binding);
    void Show(const KeyBindData& binding, bool isCapturing);

    static inline engine::Ref<UIKeyBindingButton> s_current;
    KeyBindId m_id = KeyBindId::NONE;
    std::array<engine::Key, 3> m_modifiers{};  // modifiers that are held: Control, Shift, Alt
};

class UIKeyBindingSetting : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnStarted() override;
    void OnDisabled() override { UIKeyBindingButton::SetCurrent(nullptr); }

private:
    void ResetAll();
    engine::Routine AskToReset();
};
