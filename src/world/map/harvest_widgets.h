// Widgets for harvests: the popup about full stores, and the seconds until a town can be taxed again.
#pragma once

#include "ui/popups/panel_popup_2buttons.h"

class PanelPopupStorageFull : public PanelPopup2Buttons {
public:
    static void Show();
};

// The label counts the seconds until the acting town can be taxed again, and then removes itself.
class HarvestRemainTimeEffect : public engine::Component {
public:
    void OnStarted() override;

private:
    void ShowSeconds(float seconds);
};
