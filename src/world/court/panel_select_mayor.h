// Appointing the first mayor of a castle that the player has just won.
#pragma once

#include "player/land/user_defense_decks.h"
#include "ui/zorvik_ui_modal_popup.h"
#include "world/court/candidates.h"

class PanelSelectMayor : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);

    // Appoints a mayor for the acting town. The end of the battle may have made one for now who stood in
    // another town's defence: this hero returns to that place when somebody else is appointed.
    static void Show(const DefenseDeckUnit& temporary);

private:
    void UpdateUI();
    void SetMayor() {
        if (!m_request.IsRunning()) m_request = StartRoutine(Appoint());
    }
    engine::Routine Appoint();
    void ReturnToDefence() const;
    void Leave();
    void ShowInfoMsg();  // shown also when the player presses the back key
    void ClosePanelImpl() override;

    engine::Ref<CandidateList> m_list;
    int m_townId = 0;
    DefenseDeckUnit m_temporary;
    engine::RoutineHandle m_request;
};
