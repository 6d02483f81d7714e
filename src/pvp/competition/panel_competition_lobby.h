// The way into real-time matches: how the player stands in this week's competition, on which map it is
// fought, and whom the player sends.
#pragma once

#include "core/enums/modes.h"
#include "ui/self_registering.h"

class FriendlyMatchingRoom;
class JsonObject;

class PanelCompetitionLobby : public PanelSelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    static PanelCompetitionLobby* instance();  // the scene's; none without one

    void ShowPanel() override;
    void ClosePanel() override;
    void ClosePanelByShortcut() override {}  // there is nothing beneath it
    void GotoEditDeck();
    void GotoEditFormation();        // of a match, whenever the season ends
    void OnMatchCanceled();          // the match is over before it has begun
    void OnLeaveFriendlyMatching();  // the player has left the room of a friendly match

    void OnDestroyed() override;

private:
    engine::Routine GetCompetitionInfos();
    engine::Routine GetMatchInfo();
    engine::Routine PrepareDeck();  // for this week's competition
    void ShowWeekPopups();
    void ShowSeasonOff();
    void OnUserRegistered();

    void UpdateUI();
    void UpdateRemainingTime();
    void UpdateHotTime();
    void UpdateDodgePaneltyTime();
    void UpdateWatchInfo();  // whether others may watch the player, and how many do

    void StartMatchmaking();
    engine::RoutineOf<bool> CanMatch();
    void ShowFriendlyMatchmakingPopup();
    engine::Routine ChooseFriendlyRoom();
    bool ReopenFriendlyRoom();
    void OnInvitedFriendlyMatch(const std::string& nationName, const std::string& roomId);
    engine::Routine AnswerInvitation(std::string nationName, std::string roomId);
    void OnJoinedFriendlyMatchingRoom(std::shared_ptr<FriendlyMatchingRoom> room);
    void StopWaitingForRoom();
    void OnErrorOnFriendlyMatching(EnumData::FriendlyMatchingError error, const JsonObject& data);
    void GotoWorldMap();
    void ShowRanking();
    void ShowBattleInfo();
    void ShowRewardList();
    void ShowStatisticInfo();
    engine::Routine GetStatistics();
    void ShowScoreDetail();
    engine::Routine GetScoreDetail();
    void ShowReplayList();
    void ToggleSetWatch();
    void OnClickLordInfo();
    void OnClickHotTimeInfo();

    engine::RoutineHandle m_infos, m_request;
    bool m_toldEnd = false;
};

// The scene begins with the lobby.
class CompetitionController : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnStarted() override;
};

// From the map into the competition, or why not.
engine::Routine EnterCompetition();
