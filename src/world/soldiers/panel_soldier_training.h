// The screen where the player hires and trains soldiers, and arranges them in decks of four that defend
// towns.
#pragma once

#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

class PanelSoldierDeck;
class ZorvikButton;

class PanelSoldierTraining : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();  // opens the tab of decks, to assign one to the acting town

private:
    void ShowPanelImpl() override;
    void OnTabChanged(ZorvikButton& tab);
    void SetSoldierList();
    void SelectSoldier(int soldierId);
    void ShowSoldierInfo();
    void ShowUnitSkills();
    void ShowUnitHistoryPanel();
    void OnClickTraining();
    engine::Routine RequestRecruitSoldier();
    void ChooseLevel();
    engine::Routine RequestTrainingSoldier(int level);
    void OnChanged(std::string_view cause, const class Reply& reply);

    bool m_isView = false;  // true as a page of PanelNation, where no deck can be assigned
    int m_selectedSoldierId = 0;
    std::shared_ptr<class UserUnit> m_selected;  // a unit of the selected kind
    engine::RoutineHandle m_request;
};
