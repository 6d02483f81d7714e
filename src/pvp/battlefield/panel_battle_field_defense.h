// The screen on which the player arranges a defence, over the map of the scene "Recon": the list of heroes,
// the details of a hero, and the buttons around the unit that is being placed. It shows the state of the
// current BattleFieldDefenceController.
#pragma once

#include "core/int_vector2.h"
#include "engine/objects/ref.h"
#include "engine/objects/routine.h"
#include "ui/zorvik_ui_panel.h"

class UnitData;

// Registered as "Battlefield_DefenseSetting".
class PanelBattleFieldDefense : public ZorvikUIPanel {
public:
    static void Describe(engine::ComponentClass& type);

    void ShowUnitList(bool isShown = true);
    void FocusUnit(const UnitData& unit) const;  // moves the camera to the unit

    void OnLateUpdate() override;

private:
    void ShowPanelImpl() override;
    void OpenUnitList() { ShowUnitList(); }
    void CloseUnitList() { ShowUnitList(false); }
    void OnChanged() { m_isOld = true; }
    void UpdateUI();
    void ShowUnitMove() const;
    UnitData* UnitWithButtons() const;

    void OnTap(IntVector2 gridPos);
    void OnClickConfirm();
    void OnClickCancel();
    void OnClickPullout();
    void OnClickMove();

    bool HasEnough() const;  // tells the player if there are too few defenders
    engine::Routine AskAndSave();
    engine::Routine AskAndLeave();
    void OnBtnBattleFieldConfirm();
    void GoWorldmap();
    void ShowSoldierDeck();

    bool m_isOld = false, m_isListOpen = false;
    engine::Ref<UnitData> m_clicked;  // a defender who was tapped
    engine::RoutineHandle m_question;
};
