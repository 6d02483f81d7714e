// The mayor of the town in the scene "Town", and the mayor's effects.
#pragma once

#include "engine/objects/object.h"

class PanelGovernorInfo : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    // Does nothing in scenes without this panel.
    static void Toggle(bool show);
    static void RefreshUI(int townId);
    static void OnMayorUpdated(int townId);

    void OnStarted() override;

private:
    static PanelGovernorInfo* Find();
    void UpdateUI();
    void OnChangeMayor();

    int m_townId = 0;
};
