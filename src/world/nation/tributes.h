// Tributes: what castles pay to a popular lord.
#pragma once

#include "engine/objects/routine.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

namespace Tributes {

void Count();  // counts one received tribute for missions

}  // namespace Tributes

// The list of all castles that can pay tributes, with their times. One button receives all that are due.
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
