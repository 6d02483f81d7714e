// A question that only its buttons answer: the back key would throw away what the player can't get back.
#pragma once

#include "ui/popups/panel_popup_2buttons.h"

class FirmQuestion : public PanelPopup2Buttons {
public:
    void OnTappingOutSide() override {}
};
