// Asks whether the turn is over, or whether the computer should go on.
#pragma once

#include "ui/popups/panel_popup_4buttons.h"

class PanelPopupEndTurn : public PanelPopup4Buttons {
public:
    // answers a popup that isn't shown yet; none without its template
    static PanelPopupEndTurn* CreateInstance();
    void OnTappingOutSide() override { ClosePanel(); }

private:
    void OnSetContext() override;
};
