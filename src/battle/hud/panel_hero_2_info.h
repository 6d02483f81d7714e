// "Hero2Info": who leads the player's side in the battle.
#pragma once

#include "ui/zorvik_ui_panel.h"

class PanelHero2Info : public ZorvikUIPanel {
public:
    static void Describe(engine::ComponentClass& type);

private:
    void ShowPanelImpl() override;

    bool isUnitInfo = true;  // also shows the leader's class
};
