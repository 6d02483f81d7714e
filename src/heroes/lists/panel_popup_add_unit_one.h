// Presents a hero who has just joined the player.
#pragma once

#include "engine/objects/callback.h"
#include "ui/zorvik_ui_modal_popup.h"

class UserUnit;

class PanelPopupAddUnitOne : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // Only the popup's button closes it, and then runs the callback.
    static void Show(const UserUnit& hero, engine::Callback<void()> onConfirm);

    void OnTappingOutSide() override {}

private:
    void Confirm();

    engine::Callback<void()> m_onConfirm;
};
