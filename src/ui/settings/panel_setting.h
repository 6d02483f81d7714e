// PanelSetting holds the options, in tabs of OptionControls. There is no button to apply them: an
// OptionControl saves and applies its value itself.
#pragma once

#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/zorvik_ui_modal_popup.h"

class PanelSetting : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void ShowPopup();
    // Whether the player may change options now; in a battle only while the player could give orders.
    static bool IsAllowed(bool alsoWhileSettingUpArena);
    // Answers the same as IsAllowed, and tells the player on the tapped object if it isn't allowed.
    static bool CheckAllowed(engine::Object& tapped, bool alsoWhileSettingUpArena);

    CLASS_ENUM(SettingTab, General, Screen, Noti, Etc, Debug, Info, Keyboard)

    void UpdateUI();
    bool notiOptionChanged = false;  // the server is told when the panel closes

    void OnStarted() override;
    void OnFocusOn() override { UpdateUI(); }

private:
    void OnTabChanged(ZorvikButton& button);
    void ShowPanelImpl() override { UpdateUI(); }
    void ClosePanelImpl() override;

    SettingTab m_currentTab = SettingTab::General;
    engine::Ref<ZorvikTabButtons> m_tabButtons;
};
