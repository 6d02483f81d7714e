// A screen that is shown and hidden in place. Its template begins hidden (active="false"), since ShowPanel
// does nothing while the screen is seen.
#pragma once

#include "engine/objects/callback.h"
#include "ui/self_registering.h"

class ZorvikUIPanel : public PanelSelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);

    void ShowPanel() final;
    void ClosePanel() final;

    // Raised when the panel has closed; by default it updates the battle's buttons.
    engine::Event<> UpdateButtonStates;
    engine::Callback<void()> OnShowPanel, OnClosePanel;

protected:
    virtual void ShowPanelImpl() {}
    virtual void ClosePanelImpl() {}
};
