// A card that shows the land on which a town of the guild war is fought for. Any tap closes it.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class PopupGuildWarMapPreview : public ZorvikUIModalPopup {
public:
    static void Show(int townId);

    void OnFocusOut() override { ClosePanel(); }
};
