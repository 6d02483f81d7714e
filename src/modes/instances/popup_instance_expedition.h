// Four heroes clear by themselves all instances that could be cleared at once: the player sends them out,
// waits, and collects the spoils.
#pragma once

#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupInstanceExpedition : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();

private:
    void ShowPanelImpl() override;
    void UpdateUI();
    void ShowHeroes() const;
    void Confirm();
    void ChooseHeroes();
    void Send();
    engine::Routine Cancel();
    engine::Routine Collect();

    engine::RoutineHandle m_request;
};
