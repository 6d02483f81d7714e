// The first mayor of a castle that has just become the player's.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"
#include "world/court/candidates.h"

class PanelSelectMayor : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);

    // Whom the battle's end has made the mayor for now, out of another town's defence. With somebody else in
    // the office the hero returns there.
    struct Temporary {
        int unitId = 0, townId = 0, bfIndex = -1;
    };
    static void Show(Temporary temporary);  // for the acting town

private:
    void UpdateUI();
    void SetMayor() {
        if (!m_request.IsRunning()) m_request = StartRoutine(Appoint());
    }
    engine::Routine Appoint();
    void ReturnToDefence() const;
    void Leave();
    void ShowInfoMsg();  // also when the player wants to go back
    void ClosePanelImpl() override;

    engine::Ref<CandidateList> m_list;
    int m_townId = 0;
    Temporary m_temporary;
    engine::RoutineHandle m_request;
};
