// The way into the annihilation war: how the player stands in it, and what it takes to be shown opponents.
#pragma once

#include "ui/self_registering.h"

struct Tier;

class PanelAnnihilationWarLobby : public PanelSelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();
    void ShowPanel() override;
    void ClosePanel() override;

private:
    engine::Routine GetAnnihilationWarInfos();
    engine::Routine GetMatchInfo();
    engine::Routine BuyTickets();
    void UpdateUI();
    void UpdateTimer();
    void GotoMatch();
    void ChargeTicket();
    void GotoEditDeck();
    void GotoWorldMap();
    void OnClickLordInfo();
    void ShowRanking();
    void ShowRewardList();
    void ShowBattleInfo();
    void ShowScoreDetail();
    void ShowStatisticInfo();
    engine::Routine GetScoreDetail();
    engine::Routine GetStatistics();

    engine::RoutineHandle m_infos, m_request;
    bool m_isOver = false;
};

// The scene begins with the lobby.
class AnnihilationWarController : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnStarted() override;
};

namespace AnnihilationWarScreens {

// Its medal ("TierIcon") and its name ("Tier").
void ShowTier(const engine::Object& screen, const Tier* tier);
void ShowTierIcon(engine::Object* icon, const Tier* tier);  // hidden without one
// A player's place and points. Places that a league rewards by number ("Place") outshine the others ("Rank").
void ShowStanding(const engine::Object& screen, int leagueId, int rank, int point);
// The season is over: back to the map.
void TellEnd();
// Why no opponents were found; false when there is nothing to say.
void TellRefusal(const std::string& errorType);

}  // namespace AnnihilationWarScreens
