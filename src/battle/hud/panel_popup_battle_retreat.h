// Asks whether the player gives up the battle, which is lost then.
#pragma once

#include "ui/popups/panel_popup_2buttons.h"

class PanelPopupBattleRetreat : public PanelPopup2Buttons {
private:
    void ShowPanelImpl() override;
    PopupState Retreat();

    bool m_isSent = false;
};
