// The buttons with which the player leads a battle. ui/battle_buttons.cpp decides when each is seen; buttons
// that nobody else needs to know are in the source only.
#pragma once

#include "ui/widgets/buttons/zorvik_ui_button.h"

// Sets how fast the battle runs. The device remembers the speed for each player.
class ClickFast : public ZorvikUIButton {
public:
    static void Describe(engine::ComponentClass& type);
    void OnCreated() override;

private:
    void UpdateButtonState() override {}
    void OnClickImpl() override;
    void ChangeSpeed();
    void UpdateButton();
    void OnStatusChanged();

    int m_inputCount = 0;  // clicks during an action, which count when the action is over
    engine::Ref<engine::Object> m_back;
    engine::Color m_originalColor{0.125f, 0.329f, 0.529f}, m_activeColor{0, 0.556f, 0.831f};
};

// Takes back the last thing that the player has decided.
class ClickCancel : public ButtonSelfRegister2UIComponentsBehaviour {
public:
    void OnClick() override { ActionCancel(); }
    static void ActionCancel();
};

// The battle's own screens and buttons, which are hidden until the first turn begins.
class BattleHud : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnStarted() override;
};
