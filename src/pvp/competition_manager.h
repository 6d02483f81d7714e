// The competition that is running, as the server tells it.
#pragma once

#include <memory>

#include "core/running_match.h"
#include "core/scene_data_pipe.h"
#include "data/permanent_data.h"
#include "data/tables/competitions.h"
#include "engine/log.h"
#include "net/server_time.h"

class UnitData;
class UserUnitGroup;

class CompetitionManager {
public:
    static CompetitionManager& instance() {
        static CompetitionManager manager;
        return manager;
    }
    DateTime seasonEndTime = DateTime::MaxValue;
    // Below 0 once it has ended.
    TimeSpan SeasonRemainingTime() const { return seasonEndTime - ServerTime::Now(); }
    int competitionId = 0;         // CompetitionMaps id; 0: none
    int battleUnitCount() const {  // of each player: those who fight at once
        const CompetitionMode* const mode = PermanentDataUtil::GetCompetitionModeByBattleMapId(competitionId);
        return mode ? mode->countUnit - mode->countBanUnit - mode->countQueueUnit : 0;
    }
    int holdCount() const {  // so many of the first places can't be banned
        const CompetitionMode* const mode = PermanentDataUtil::GetCompetitionModeByBattleMapId(competitionId);
        return mode ? mode->countHoldUnit : 0;
    }
    int friendlyMatchId = 0;  // CompetitionMaps id of the match against whom the player has invited
    EnumData::BattleMode friendlyBattleMode() const {
        const CompetitionMap* const map = PermanentData::instance().competitionMaps[friendlyMatchId];
        return runningMatch.isFriendlyBattle && map ? EnumData::BattleMode{map->battleMode}
                                                    : SceneDataPipe::instance().battleMode();
    }
    int ranking() const {  // Rankings id of its kind; 0: none
        const CompetitionMode* const mode = PermanentDataUtil::GetCompetitionModeByBattleMapId(competitionId);
        return mode ? mode->ranking : 0;
    }
    std::shared_ptr<UserUnitGroup> friendlyMatchUnitGroup;  // whom the player sends into a friendly match

    // Its class is one of those that every player of a brawl needs today.
    bool IsInBrawlRotationJobType(int /*unitId*/) const {
        NOT_BUILT("classes that brawls ask for");
        return true;
    }

    // ---- In a brawl, where units wait to take the place of others

    UnitData* taggingUnitData = nullptr;  // that does so now
    void CheckReleaseNonAggression() { NOT_BUILT("the truce at the start of a brawl"); }
    UnitData* UnitAutoTagAction(UnitData& /*dead*/) { return NOT_BUILT("who replaces a fallen unit"); }
    void SetAutoTagUnitDatas(const std::vector<UnitData*>&) { NOT_BUILT("who replaces a fallen unit"); }
    void FinishQueueRest() { NOT_BUILT("units that rest in a brawl"); }
};
