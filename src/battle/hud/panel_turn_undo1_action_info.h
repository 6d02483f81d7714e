// Takes back actions of this turn: the battle is shown as it was before the chosen action, until the player
// pays for taking it back or leaves.
#pragma once

#include "battle/record/battle_recorder.h"
#include "ui/zorvik_ui_panel.h"

// The object "TurnUnDo1ActionPanel".
class PanelTurnUnDo1ActionInfo : public ZorvikUIPanel {
public:
    static void Describe(engine::ComponentClass& type);

private:
    using Timeline = BattleRecorder::Turn::Timeline;

    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    void SelectHand(int place);
    void UnDoPanel();  // pays for the undo, and leaves the panel with it

    std::vector<Timeline> m_hands;  // the actions, in the grid's order
    int m_selected = -1;
    bool m_isPaid = false;
};
