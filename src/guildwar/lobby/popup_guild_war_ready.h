// A player's contribution to the guild war: the strength of the corps, which heroes train, treasures, and
// funds.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class PopupGuildWarReady : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();

private:
    void ShowPanelImpl() override;
    void UpdateUI();

    void OnClickBtnShowBarracks();
    void OnClickBtnShowTreasureSupplies();
    void OnClickFoodTrade();
    engine::Routine Supply();  // sells more funds for gold

    engine::RoutineHandle m_supply;
};

// The treasures that help in the guild war.
class UIGuildWarTreasureSupplies : public ZorvikUIModalPopup {
public:
    static void Show();

private:
    void ShowPanelImpl() override;
};
