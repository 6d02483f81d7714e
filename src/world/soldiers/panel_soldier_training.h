// Soldiers whom the player hires and trains, and the decks of four in which they defend towns.
#pragma once

#include "engine/routine.h"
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
    void OnClickTraining();
    engine::Routine RequestRecruitSoldier();
    void ChooseLevel();
    engine::Routine RequestTrainingSoldier(int level);
    void OnChanged(std::string_view cause, const class Reply& reply);

    int m_selectedSoldierId = 0;
    engine::RoutineHandle m_request;
};
