// Who governs the town of the scene "Town", and what that brings.
#pragma once

#include "engine/objects/object.h"

class PanelGovernorInfo : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    // Nothing happens in scenes without it.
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
