// Asks whether the turn is over, or whether the computer should go on.
#pragma once

#include "ui/popups/panel_popup_4buttons.h"

class PanelPopupEndTurn : public PanelPopup4Buttons {
public:
    static PanelPopupEndTurn* CreateInstance();  // not shown yet; none without its template
    void OnTappingOutSide() override { ClosePanel(); }

private:
    void OnSetContext() override;
};
