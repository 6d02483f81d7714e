#include "battle/flow/player_deeds.h"

#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"

void PlayerDeeds::Count(EnumData::AchievementCheckType deed) {
    const auto sameDeed = static_cast<EnumData::CommonMissionCheckType>(ToInt(deed));
    Mine().commonMissions->OnUpdateCommonMission(sameDeed, 0, 1);
    CountAchievement(deed);
}
void PlayerDeeds::CountAchievement(EnumData::AchievementCheckType deed) {
    Mine().achievements->OnUpdateAchievement(deed, 0, 1);
}
