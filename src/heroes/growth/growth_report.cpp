/*
 * Turns the counts of gained levels, reinforcements and classes into progress for missions and
 * achievements, on Steam as well for classes. Each kind of growth is passed on only when its count
 * is above zero, so one report can cover several kinds at once.
 */
#include "heroes/growth/growth_report.h"

#include "net/plugin_manager.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"

void GrowthReport::Send(const UserUnit& hero) const {
    using enum EnumData::CommonMissionCheckType;
    using EnumData::AchievementCheckType;
    const MyUserData& mine = Mine();
    // The two general checks at the start and the end run whatever the counts are; a report of
    // classes = 1 alone skips the level and reinforcement counters.
    CommonMissionsDistribution::CheckUnitMIssions();
    if (levels > 0) CommonMissionsDistribution::CheckUnitUpgrade(levels);
    if (reinforcements > 0)
        mine.achievements->OnUpdateAchievement(AchievementCheckType::GET_REINFORCE, 0, reinforcements);
    if (classes > 0) {
        mine.commonMissions->OnUpdateCommonMission(GET_SPECIFIC_UNIT_PROMOTION, hero.id, classes);
        mine.commonMissions->OnUpdateCommonMission(GET_ANY_UNIT_PROMOTION, 0, classes);
        mine.achievements->OnUpdateAchievement(AchievementCheckType::GET_UNIT_PROMOTION, 0, classes);
        PluginManager::SteamAchievementAdvance(EnumData::SteamAchievement::ACH_PROMOTION_ONE, classes);
    }
    CommonMissionsDistribution::CheckMissions();
}
