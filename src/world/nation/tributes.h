// What castles pay to a lord whom their people like.
#pragma once

#include "engine/objects/routine.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

namespace Tributes {

void Count();  // towards missions: one was received

}  // namespace Tributes

// All castles that can pay tributes, and when they do. Takes all that are due at once.
class PanelPopupRiotReceive : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();

    void OnFocusOn() override { UpdateUI(); }

private:
    void ShowPanelImpl() override;
    void UpdateUI();
    void Receive();
    engine::Routine RequestTributes();
    void ClosePanelWithInvadedPopup();

    engine::Ref<UIReuseGrid> m_grid;
    engine::RoutineHandle m_request;
};

class RiotReceiveListItem : public UIReuseScrollViewCell<int> {
public:
    static void Describe(engine::ComponentClass&) {}
    void UpdateData(const int& townId) override;
};
