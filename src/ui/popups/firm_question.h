// FirmQuestion and OptionalQuestion are for questions whose "no" gives up what the player can't get back: the back
// key never says it.
#pragma once

#include "ui/popups/panel_popup_2buttons.h"

// Only the buttons answer.
class FirmQuestion : public PanelPopup2Buttons {
public:
    void OnTappingOutSide() override {}
};

// The back key closes the popup without an answer: WaitForAnswer gives none.
class OptionalQuestion : public PanelPopup2Buttons {
public:
    void OnTappingOutSide() override { ClosePanel(); }
};
