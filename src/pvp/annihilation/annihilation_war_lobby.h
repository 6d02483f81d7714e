// The lobby of the annihilation war: the player's standing, and the tickets that it takes to find opponents.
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

// Opens the lobby when the scene begins.
class AnnihilationWarController : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnStarted() override;
};

namespace AnnihilationWarScreens {

// Shows a tier's medal ("TierIcon") and name ("Tier").
void ShowTier(const engine::Object& screen, const Tier* tier);
void ShowTierIcon(engine::Object* icon, const Tier* tier);  // hides the icon without a tier
// Shows a player's place and points. Places that a league rewards by number are shown in "Place", which is
// more striking than "Rank".
void ShowStanding(const engine::Object& screen, int leagueId, int rank, int point);
// Tells that the season is over, and returns to the world map.
void TellEnd();
// Tells why no opponents were found; an unknown reason shows nothing.
void TellRefusal(const std::string& errorType);

}  // namespace AnnihilationWarScreens
