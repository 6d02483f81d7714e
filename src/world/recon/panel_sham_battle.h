// Practice battles, out of each of the player's castles: which of them are ready, the player's score, and what it
// brings at the end of the week.
#pragma once

#include "engine/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;

class PanelShamBattle : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();

    void OnFocusOn() override { UpdateUI(); }

private:
    engine::Routine RequestShamInfos();
    void OnTabChanged(ZorvikButton& tab);
    void UpdateUI();
    void UpdateCommonUI();
    void UpdateTowns();  // each second, and the time that is left
    void CreateRows();
    void RequestReward();
    engine::Routine TakeReward();
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;

    bool m_showsRewards = false;
    engine::RoutineHandle m_request;
};
