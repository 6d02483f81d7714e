/*
 * Passes a deed on to the counters at once and leaves an entry in the battle record, through which
 * it can be taken back. Both public functions go through Note and differ only in whether missions
 * count the deed too.
 */
#include "battle/flow/player_deeds.h"

#include "battle/record/battle_recorder.h"
#include "player/missions/common_missions_distribution.h"

namespace {

// A deed of the player's units. A deed that is taken back doesn't count.
class PlayerDeed final : public BattleRecorder::Action {
public:
    PlayerDeed(EnumData::AchievementCheckType deed, bool isForMissions)
        : m_deed(deed), m_isForMissions(isForMissions) {}
    RECORD(PlayerDeed, 74, m_deed, m_isForMissions)
    bool NeedToRecord() const override { return true; }
    void _Apply() override { CommonMissionsDistribution::ApplyDeed({m_deed, m_isForMissions}); }
    // Has to pass the same pair as _Apply, or a deed that is taken back would stay counted.
    void _Revert() override { CommonMissionsDistribution::RevertDeed({m_deed, m_isForMissions}); }

private:
    EnumData::AchievementCheckType m_deed = {};
    bool m_isForMissions = false;
};

void Note(EnumData::AchievementCheckType what, bool isForMissions) {
    const auto deed = std::make_shared<PlayerDeed>(what, isForMissions);
    deed->_Apply();
    BattleRecorder::Manager::Record(deed);
}

}  // namespace

void PlayerDeeds::Count(EnumData::AchievementCheckType deed) { Note(deed, true); }
void PlayerDeeds::CountAchievement(EnumData::AchievementCheckType deed) { Note(deed, false); }
