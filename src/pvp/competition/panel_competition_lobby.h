// The lobby of real-time matches: the player's standing in this week's competition, its map, and the player's
// deck.
#pragma once

#include "core/enums/modes.h"
#include "ui/self_registering.h"

class FriendlyMatchingRoom;
class JsonObject;

class PanelCompetitionLobby : public PanelSelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    static PanelCompetitionLobby* instance();  // the scene's lobby, or none

    void ShowPanel() override;
    void ClosePanel() override;
    void ClosePanelByShortcut() override {}  // the lobby stays open: there is no screen beneath it
    void GotoEditDeck();
    void GotoEditFormation();        // opens the deck of a match, even if the season is over
    void OnMatchCanceled();          // the match was cancelled before its battle
    void OnLeaveFriendlyMatching();  // the player has left the room of a friendly match
    // The player is on the way into a match, or is asked for one.
    bool isEntering() const { return m_entry.IsRunning() || m_invitation.IsRunning(); }

    void EndVisit();  // called on every way out of the scene, except into a match's battle

    void OnDestroyed() override;

private:
    engine::Routine GetCompetitionInfos();
    engine::Routine GetMatchInfo();
    engine::Routine PrepareDeck();  // makes the deck valid for this week's competition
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
    void OnWatchFinished() { ReopenFriendlyRoom(); }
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

    engine::RoutineHandle m_infos, m_request, m_entry, m_invitation;
    bool m_toldEnd = false;
};

// Opens the lobby when the competition's scene begins.
class CompetitionController : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnStarted() override;
};

// Goes from the world map to the competition, or tells the player why that is impossible.
engine::Routine EnterCompetition();
