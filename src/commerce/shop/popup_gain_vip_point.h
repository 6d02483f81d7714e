// The player's gold and silver, with the paid part of each.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class PopupGainVipPoint : public ZorvikUIModalPopup {
public:
    static void Show();

    static void Fill(const engine::Object& balance);

private:
    void ShowPanelImpl() override {
        if (const engine::Object* const balance = object().Find("Balance")) Fill(*balance);
    }
};
