// A screen that is shown and hidden in place. Its template begins hidden (active="false"): ShowPanel does
// nothing for one that is seen already.
#pragma once

#include "engine/objects/callback.h"
#include "ui/self_registering.h"

class ZorvikUIPanel : public PanelSelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);

    void ShowPanel() final;
    void ClosePanel() final;

    // Told when it has closed; brings the battle's buttons in line unless somebody else has asked.
    engine::Event<> UpdateButtonStates;
    engine::Callback<void()> OnShowPanel, OnClosePanel;

protected:
    virtual void ShowPanelImpl() {}
    virtual void ClosePanelImpl() {}
};
