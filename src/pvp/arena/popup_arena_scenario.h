// With whom a run begins: a choice of stories, some of which have to be bought.
#pragma once

#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupArenaScenario : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // Stays until the server has taken a choice. Who doesn't want to choose yet, leaves the arena.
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
