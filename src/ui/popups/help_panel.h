// Explains in a few lines how heroes' stats are raised. A tap anywhere closes it.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class HelpPanel : public ZorvikUIModalPopup {
public:
    static void Show();
};
