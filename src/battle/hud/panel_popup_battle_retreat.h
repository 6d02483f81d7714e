// Asks whether the player gives up the battle, which is lost then.
#pragma once

#include "core/enums/modes.h"
#include "ui/popups/panel_popup_2buttons.h"

class PanelPopupBattleRetreat : public PanelPopup2Buttons {
private:
    void ShowPanelImpl() override;
    void Explain();
    PopupState Retreat();

    EnumData::MultiplayEarlyRetreatReason m_reason = {};  // why a match's defeat costs more now
    bool m_isVictory = false;                             // the opponent has left
    bool m_isSent = false;
};
