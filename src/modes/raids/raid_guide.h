// Explains what a raid's boss and its helpers can do; a page for each of the sacred beasts.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;

class RaidBossInfoPopup : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(int raidType);
    static void ShowSkills(int raidType);  // opens at the boss's skills

private:
    void OnTabClicked(ZorvikButton& tab);
    void OnArtificeInfoClicked() { ShowSkills(m_raidType); }
    void OnPassiveInfoClicked();
    void UpdateTableUI() const;

    int m_raidType = 0;
};

// Opens the boss's skills in a raid's battle, while the player has the boss selected.
class RaidArtificeInfoButton : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnStarted() override;

private:
    void CheckButtonState();
    void OnButtonClicked();
};
