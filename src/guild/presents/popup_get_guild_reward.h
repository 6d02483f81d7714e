// Tells a guild's members how they get its rewards. There is one such popup, which stays when it is hidden.
#pragma once

#include "engine/objects/callback.h"
#include "ui/zorvik_ui_panel.h"

class PopupGetGuildReward : public ZorvikUIPanel {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();
    static void Hide();
    static void Toggle();

    // OnNextShow and OnNextHide are dropped after their first call.
    static inline engine::Callback<void()> OnNextShow, OnNextHide;

private:
    void OnClickButton() { Hide(); }
    static inline engine::Ref<PopupGetGuildReward> s_self;
};
