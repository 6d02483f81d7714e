// Soldiers whom the player hires and trains, and the decks of four in which they defend towns.
#pragma once

#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

class PanelSoldierDeck;
class ZorvikButton;

class PanelSoldierTraining : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();  // at the decks, of which the acting town takes one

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

    bool m_isView = false;  // a page of the nation's, where no town waits for a deck
    int m_selectedSoldierId = 0;
    std::shared_ptr<class UserUnit> m_selected;  // one of them
    engine::RoutineHandle m_request;
};
