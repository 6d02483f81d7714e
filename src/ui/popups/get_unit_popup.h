// The popup for heroes and soldiers who have joined, fallen or come back.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class UnitCommonProfile;

class GetUnitPopup : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);

    void Reset() const;  // removes all units, and the button to confirm
    void AddUnit(int unitID);
    void AddUnitFromMine(int unitID);  // shows the player's own hero, with its level
    void AddSoldier(int unitID, int level);
    int GetGridCount() const;
    // Shows the popup in place, without covering the screen behind it.
    void Show();
    void OnAddNewUnit() const;  // offers the button to confirm, once the server knows the units
    void HidePanel() { ClosePanel(); }
    engine::Routine WaitAndClose(float seconds);

private:
    UnitCommonProfile* AddProfile() const;
};
