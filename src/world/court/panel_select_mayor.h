// Appointing the first mayor of a castle that the player has just won.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"
#include "world/court/candidates.h"

class PanelSelectMayor : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);

    // The hero whom the end of the battle has made mayor for now, and the place in another town's defence to
    // which the hero returns when another mayor is appointed.
    struct Temporary {
        int unitId = 0, townId = 0, bfIndex = -1;
    };
    static void Show(Temporary temporary);  // appoints a mayor for the acting town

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
    Temporary m_temporary;
    engine::RoutineHandle m_request;
};
