// Choosing the soldiers for one place of a deck.
#pragma once

#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

class SelectSoldierPopup : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    // The callback gets the chosen kind (Soldiers id) after the server has accepted it.
    static void Show(int deckId, int slotId, engine::Callback<void(int)> onSelected);

private:
    void SelectSoldier(int soldierId);
    engine::Routine Send(int soldierId);

    int m_deckId = 0, m_slotId = 0;
    engine::Callback<void(int)> onClickSoldier;
    engine::RoutineHandle m_request;
};
