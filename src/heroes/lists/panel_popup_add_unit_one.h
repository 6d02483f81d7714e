// Presents a hero who has just joined the player.
#pragma once

#include "engine/objects/callback.h"
#include "ui/zorvik_ui_modal_popup.h"

class UserUnit;

class PanelPopupAddUnitOne : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // The player closes the popup only by its button. Whatever closes it runs the callback.
    static void Show(const UserUnit& hero, engine::Callback<void()> onConfirm);

    void OnTappingOutSide() override {}

private:
    void ClosePanelImpl() override { engine::TakeAndCall(m_onConfirm); }

    engine::Callback<void()> m_onConfirm;
};
