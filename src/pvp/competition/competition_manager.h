// The competition that is running, and how the player stands in it, as the server tells it.
//
//     if (const std::string error = co_await Competition().GetStat(false); error.empty()) …
#pragma once

#include <map>
#include <memory>

#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/enums/missions.h"
#include "core/enums/modes.h"
#include "data/permanent_data.h"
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

    // ---- Which competition it is

    // CompetitionMaps id; 0 between two seasons. In a friendly match it is that match's own.
    int competitionId() const;
    void SetCompetitionId(int id);
    bool isSeasonOff() const { return competitionId() == 0; }
    int friendlyMatchId() const;            // the device remembers which map the player has chosen last
    const CompetitionMap* map() const;      // none between two seasons …
    const CompetitionMode* mode() const;    // … likewise
    const Season* currentSeason = nullptr;  // none before the server has told

    // Units of each player. They are 0 between two seasons.
    int pickCount() const;
    int banCount() const;
    int holdCount() const;        // so many of the first places can't be banned
    int battleUnitCount() const;  // who fight at once
    int ranking() const;          // Rankings id of its kind; 0: none

    EnumData::BattleMode GetCompetitionBattleMode() const;  // None between two seasons
    EnumData::BattleMode friendlyBattleMode() const;
    bool ChangeCompetitionBattleMode() const;  // the scene's, to the competition's; false when there is none

    // ---- How long it goes on

    DateTime seasonEndTime = DateTime::MaxValue;
    TimeSpan SeasonRemainingTime() const;  // below 0 once it has ended
    bool CanEnterBattle() const;           // time is left to arrange a deck and to search …
    bool CanMatchBattle() const;           // … or at least to fight
    bool weekFirst = false;                // the player sees this week's competition for the first time

    // ---- The player

    int mmr = 0, point = 1000, streak = 0, tierGrade = 1;
    bool applyFairRule = false;
    bool NeedToSetCompetitionDeck() const;

    // ---- Friendly matches (competition/friendly_match.cpp)

    std::shared_ptr<FriendlyMatchingRoom> friendlyMatchingRoom;  // the one the player is in, or none
    std::string friendlyMatchingRoomId() const;
    std::shared_ptr<UserUnitGroup> friendlyMatchUnitGroup;  // whom the player sends
    // The device remembers them for each map.
    void InitFriendlyMatchPickUnits();
    void SetFriendlyMatchPickUnits(const std::vector<std::uint64_t>& srls);
    void BeginFriendlyMatch();      // from now on it is about a friendly match …
    void SetCancelFriendlyMatch();  // … or not any more
    void ChangeFriendlyMap(int competitionId);
    static void ShowErrorPopupOnFriendlyMatching(EnumData::FriendlyMatchingError error,
                                                 const JsonObject& data);

    // Whoever gives up early loses more: so many points, before that turn or as long as fewer units have
    // fallen.
    int earlyRetreatPenalty = 0, earlyRetreatPenaltyTurn = 3, earlyRetreatPenaltyDeadUnitCount = 2;
    EnumData::MultiplayEarlyRetreatReason GetEarlyRetreatReason() const;
    // What a match has counted so far, for the achievements of its end.
    std::map<EnumData::AchievementCheckType, int> achievementValues;

    // ---- The server. Each answers the type of its error, or nothing when all is well.

    engine::RoutineOf<std::string> GetMatchInfo(bool registerNewSeason, bool willEndPreviousBattle);
    engine::RoutineOf<std::string> GetStat(bool registerNewSeason);
    void DeserializeWarInfo(const JsonObject& reply);
    // How a match has ended. Whoever has seen its battle to the end can tell more about it.
    struct MatchEnd {
        int competitionId = 0;
        bool isWin = false;
        int seconds = 0;  // it has taken
        DateTime start;
        std::uint64_t opponentId = 0;
    };
    static engine::RoutineOf<Reply> ReportEnd(MatchEnd end, RequestArguments more = {});

    static void ShowSeasonOffPopup();  // leads back to the map from the competition's own scene
    // Why a match can't be entered, watched or seen again. False when there is nothing to say.
    static bool ShowResponseError(const JsonObject& packet, engine::Callback<void()> onConfirm = {});

    // ---- In a brawl, where units wait to take the place of others

    int brawlRotationIdx = 0;
    const BrawlRotation* brawlRotation() const;
    bool IsInBrawlRotationJobType(int unitId) const;  // its class may command this week

private:
    int m_competitionId = 0;  // of the ranked one
};

inline CompetitionManager& Competition() { return CompetitionManager::instance(); }
