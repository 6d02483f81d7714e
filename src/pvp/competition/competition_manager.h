// The running competition, and the player's standing in it, as the server tells it.
//
//     if (const std::string error = co_await Competition().GetStat(false); error.empty()) …
#pragma once

#include <map>
#include <memory>

#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/enums/missions.h"
#include "core/enums/modes.h"
#include "data/tables/competitions.h"
#include "engine/log.h"
#include "engine/objects/routine.h"
#include "net/http_request.h"

class FriendlyMatchingRoom;
class UserUnitGroup;
struct Season;

class CompetitionManager {
public:
    static CompetitionManager& instance() {
        static CompetitionManager manager;
        return manager;
    }

    // ---- The competition

    // CompetitionMaps id; 0 between two seasons. During a friendly match it is the friendly match's map.
    int competitionId() const;
    void SetCompetitionId(int id);
    bool isSeasonOff() const { return competitionId() == 0; }
    int friendlyMatchId() const;            // the map that the player has chosen last on this device
    const CompetitionMap* map() const;      // none between two seasons
    const CompetitionMode* mode() const;    // none between two seasons
    const Season* currentSeason = nullptr;  // none until the server has told it

    // Numbers of each player's units; 0 between two seasons.
    int pickCount() const;
    int banCount() const;
    int holdCount() const;        // the number of first picks that can't be banned
    int battleUnitCount() const;  // units who fight at once
    int ranking() const;          // Rankings id of the competition's mode; 0: none

    EnumData::BattleMode GetCompetitionBattleMode() const;  // None between two seasons
    EnumData::BattleMode friendlyBattleMode() const;
    // Sets the scene's battle mode to the competition's; false when there is none.
    bool ChangeCompetitionBattleMode() const;

    // ---- The season's end

    DateTime seasonEndTime = DateTime::MaxValue;
    TimeSpan SeasonRemainingTime() const;  // negative once the season has ended
    bool CanEnterBattle() const;           // time is left to arrange a deck and to find an opponent
    bool CanMatchBattle() const;           // time is left for a battle
    bool weekFirst = false;                // the player sees this week's competition for the first time

    // ---- The player

    int mmr = 0, point = 1000, streak = 0, tierGrade = 1;
    bool applyFairRule = false;
    bool NeedToSetCompetitionDeck() const;

    // ---- Friendly matches (competition/friendly_match.cpp)

    std::shared_ptr<FriendlyMatchingRoom> friendlyMatchingRoom;  // the room that the player is in, or none
    std::string friendlyMatchingRoomId() const;
    std::shared_ptr<UserUnitGroup> friendlyMatchUnitGroup;  // the player's heroes for the friendly match
    // The device remembers the picked heroes for each map.
    void InitFriendlyMatchPickUnits();
    void SetFriendlyMatchPickUnits(const std::vector<std::uint64_t>& srls);
    void BeginFriendlyMatch();      // switches from the ranked competition to friendly matches
    void SetCancelFriendlyMatch();  // switches back to the ranked competition
    void ChangeFriendlyMap(int competitionId);
    static void ShowErrorPopupOnFriendlyMatching(EnumData::FriendlyMatchingError error,
                                                 const JsonObject& data);

    // A player who gives up early loses earlyRetreatPenalty more points: before that turn, or as long as
    // fewer than that many units have fallen.
    int earlyRetreatPenalty = 0, earlyRetreatPenaltyTurn = 3, earlyRetreatPenaltyDeadUnitCount = 2;
    EnumData::MultiplayEarlyRetreatReason GetEarlyRetreatReason() const;
    // Counts of the current match for achievements, which are updated at its end.
    std::map<EnumData::AchievementCheckType, int> achievementValues;

    // ---- The server. GetMatchInfo and GetStat return the type of the error, or nothing when all is well.

    engine::RoutineOf<std::string> GetMatchInfo(bool registerNewSeason, bool willEndPreviousBattle);
    engine::RoutineOf<std::string> GetStat(bool registerNewSeason);
    void DeserializeWarInfo(const JsonObject& reply);
    // The end of a match. Clients that have seen the battle to the end can add more to the report.
    struct MatchEnd {
        int competitionId = 0;
        bool isWin = false;
        int seconds = 0;  // how long the battle has taken
        DateTime start;
        std::uint64_t opponentId = 0;
    };
    static engine::RoutineOf<Reply> ReportEnd(MatchEnd end, RequestArguments more = {});

    static void ShowSeasonOffPopup();  // returns from the competition's scene to the world map
    // Tells the player why a match can't be entered, watched or replayed. False when the packet contains no
    // error.
    static bool ShowResponseError(const JsonObject& packet, engine::Callback<void()> onConfirm = {});

    // ---- Brawls, in which some units wait to take the place of others

    int brawlRotationIdx = 0;
    const BrawlRotation* brawlRotation() const;
    bool IsInBrawlRotationJobType(int unitId) const;  // the unit's class may command this week

private:
    int m_competitionId = 0;  // the ranked competition's map
};

inline CompetitionManager& Competition() { return CompetitionManager::instance(); }
