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

// Closes the group of buttons that it stands in when a finger is lifted anywhere.
class PanelBtnController : public engine::Component {
public:
    void OnEnabled() override { m_isOpening = true; }
    void OnUpdate() override;

private:
    bool m_isOpening = false;  // by the very touch that ends now
};
