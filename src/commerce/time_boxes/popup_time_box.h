// The player's time boxes: those of the competition, of the week and of the arena, and the looks that the
// season brings.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;
class ZorvikTabButtons;

class PopupTimeBox : public ZorvikUIModalPopup {
public:
    CLASS_ENUM(TabMode, Common, Weekly, Arena)

    static void Describe(engine::ComponentClass& type);
    static void ShowUI(TabMode tab);  // Common opens on the tab of a box that can be opened, if there is one

    void OnFocusOn() override { UpdateSlots(); }  // a box may have been opened

private:
    static engine::Routine Open(TabMode tab);
    void ShowPanelImpl() override;
    void ChooseFirstTab();
    bool IsAllowed(ZorvikButton& button) const;
    void OnTabChanged(ZorvikButton& button);
    void UpdateSlots() const;
    void UpdateTitle() const;
    void UpdateUnits() const;
    void ShowInfo();

    TabMode m_tab = TabMode::Common;
};
