// The rewards of all gates of the thousand battle, the season's treasure tokens that the player has won, and
// how far the last ride went.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class PopupThousandReward : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show();
};

class UIThousandBattleTreasurePiece : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateUI(bool isNews);  // tokens are counted up when a gate has just fallen

private:
    void Show(int acquired) const;
    float m_animationTime = 1;
    int m_totalRewardCount = 0;
};

class UIThousandBattleResult : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show(int gate);  // the gate's number
};
