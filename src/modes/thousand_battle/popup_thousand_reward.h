// What each gate of the thousand battle pays.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class PopupThousandReward : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show();
};
