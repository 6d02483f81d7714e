// The description of a battle: its place, turns and weather, how it is won and lost, and what it asks for
// beside. The battle stands still while the player reads.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

// The object "MissionInfo".
class PanelMissionInfo : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);

    static PanelMissionInfo* Show();  // returns the panel that is open already, if there is one
    static void Hide();
    void UpdateUI();

    // Preference: whether the panel at a battle's start closes by itself.
    static constexpr const char* missionInfoAutoCloseKey = "MISSIONINFO_AUTO_CLOSE";
    static bool ClosesByItself();

    void ClosePanel() override;
    void OnDestroyed() override;

private:
    void ShowPanelImpl() override;
    void ShowLand(int battleMapId) const;
    void ToggleAutoClose();
    void OnClick();

    double m_shownAt = 0;
    bool m_prevPauseState = false;
};
