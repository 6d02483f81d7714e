// Small things on the screen over the world map.
#pragma once

#include "ui/self_registering.h"
#include "ui/ui_label_localized.h"

// Whether others can attack the player, or for how long they can't.
class WorldProtectTime : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    void OnStarted() override;
    void OnDestroyed() override;
    void UpdateUI();

private:
    engine::Ref<UILabelLocalized> m_statusUI;
};

// Closes the group of buttons that it stands in when a finger is lifted anywhere, and by the back key.
class PanelBtnController : public engine::Component {
public:
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    void Close();

    bool m_isOpening = false;  // by the very touch that ends now
};
