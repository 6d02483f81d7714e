// The choice of a scenario at the start of a run, which determines the first heroes. Some scenarios have to
// be bought.
#pragma once

#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupArenaScenario : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // The popup stays until the server has accepted a choice, or the player leaves the arena.
    static PopupArenaScenario* Show();
    void OnTappingOutSide() override {}

private:
    void InitGrid();
    void SelectItem(int scenarioId);
    void UpdateRightUI() const;
    void GotoWorldMap();
    void OnPurchaseButton() { StartRoutine(Purchase()); }
    void OnStartArenaButton() { StartRoutine(StartArena()); }
    engine::Routine Purchase();
    engine::Routine StartArena();

    int m_selectedScenario = 0;
};
