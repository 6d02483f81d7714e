#include "battle/flow/player_deeds.h"

#include "player/my_user_data.h"
#include "player/user_achievements.h"
#include "player/user_common_missions.h"

void PlayerDeeds::Count(EnumData::AchievementCheckType deed) {
    const auto sameDeed = static_cast<EnumData::CommonMissionCheckType>(ToInt(deed));
    MyUserData::instance().commonMissions->OnUpdateCommonMission(sameDeed, 0, 1);
    CountAchievement(deed);
}
void PlayerDeeds::CountAchievement(EnumData::AchievementCheckType deed) {
    MyUserData::instance().achievements->OnUpdateAchievement(deed, 0, 1);
}
