// Tells of heroes and soldiers who have joined, fallen or come back.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class UnitCommonProfile;

class GetUnitPopup : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);

    void Reset() const;  // nobody, and nothing to confirm yet
    void AddUnit(int unitID);
    void AddUnitFromMine(int unitID);  // as the player has it
    void AddSoldier(int unitID, int level);
    int GetGridCount() const;
    // In place, without covering what lies behind it.
    void Show();
    void OnAddNewUnit() const;  // the server knows: it can be confirmed
    void HidePanel() { ClosePanel(); }
    engine::Routine WaitAndClose(float seconds);

private:
    UnitCommonProfile* AddProfile() const;
};
