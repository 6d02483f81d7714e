// The choice of an opponent in the annihilation war, and the way into the battle.
#pragma once

#include "ui/self_registering.h"

class PanelAnnihilationWarMatch : public PanelSelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(bool init);  // init: the opponents are new, so the selection is reset
    void ShowPanel() override;
    void ClosePanel() override;

private:
    void UpdateUI();
    void CheckEnd();
    void ShowEnemy(const engine::Object& card, std::size_t index);
    void Select(std::size_t index);
    void OnClickRefreshMatchInfo();
    void GotoBattle();
    void GotoEditDeck();
    void GotoLobby();
    engine::Routine RefreshMatchInfo();
    engine::Routine GotoBattleMap();
    engine::Routine LeaveForLobby();

    std::size_t m_selected = 1;
    bool m_isOver = false;  // the player was told that the season is over
    engine::RoutineHandle m_request;
};
