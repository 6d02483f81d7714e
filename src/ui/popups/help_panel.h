// How heroes' stats are raised, in a few lines. A tap anywhere closes it.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class HelpPanel : public ZorvikUIModalPopup {
public:
    static void Show();
};
