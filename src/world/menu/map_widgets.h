// Widgets on the screen over the world map.
#pragma once

#include "ui/self_registering.h"
#include "ui/ui_label_localized.h"

// The label says how long the player is protected from attacks.
class WorldProtectTime : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    void OnStarted() override;
    void OnDestroyed() override;
    void UpdateUI();

private:
    engine::Ref<UILabelLocalized> m_statusUI;
};

// PanelBtnController closes its group of buttons when a finger is lifted anywhere, and by the back key.
class PanelBtnController : public engine::Component {
public:
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    void Close();

    bool m_isOpening = false;  // ignores the touch that has opened the group
};
