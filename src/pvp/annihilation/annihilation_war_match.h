// The opponents whom the player can choose from in the annihilation war, and the way into the battle.
#pragma once

#include "ui/self_registering.h"

class PanelAnnihilationWarMatch : public PanelSelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(bool init);  // with new opponents nobody is chosen yet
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
    bool m_isOver = false;  // the player knows that the season is
    engine::RoutineHandle m_request;
};
