// What stands beside harvests: the popup about full stores, and the seconds until a town can be taxed again.
#pragma once

#include "ui/popups/panel_popup_2buttons.h"

class PanelPopupStorageFull : public PanelPopup2Buttons {
public:
    static void Show();
};

// On the label that counts them for the acting town; it goes when they are over.
class HarvestRemainTimeEffect : public engine::Component {
public:
    void OnStarted() override;

private:
    void ShowSeconds(float seconds);
};
