/*
 * Passes a played or won instance on to the counters of common missions, achievements and guild
 * missions, one step at a time. Attempts are sorted by the kind of instance; victories count in
 * general first, then for the guild if the dungeon is of a kind that it tracks.
 */
#include "modes/instances/instance_missions.h"

#include "core/enums/missions.h"
#include "data/tables/instances.h"
#include "guild/missions/guild_missions.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"

void InstanceMissions::CountAttempt(const Instance& instance) {
    using enum EnumData::CommonMissionCheckType;
    UserCommonMissions& missions = *Mine().commonMissions;
    // The state takes precedence: an instance that also had a special type would count for its
    // state alone. One with neither counts nowhere.
    if (instance.state > 0) {
        missions.OnUpdateCommonMission(ATTEND_INSTANCE_PROVINCE, instance.state, 1);
    } else if (instance.specialType > 0) {
        // A special instance advances two counters, that of its type and the common one.
        missions.OnUpdateCommonMission(ATTEND_INSTANCE_SPECIAL, instance.specialType, 1);
        missions.OnUpdateCommonMission(ATTEND_INSTANCE_SPECIAL_ALL, 0, 1);
    }
}

void InstanceMissions::CountVictory(const Instance& instance) {
    Mine().achievements->OnUpdateAchievement(EnumData::AchievementCheckType::VICTORY_INSTANCE_BATTLE, 0, 1);
    Mine().commonMissions->OnUpdateCommonMission(EnumData::CommonMissionCheckType::VICTORY_INSTANCE_BATTLE, 0,
                                                 1);
    using enum EnumData::GuildMissionCheckType;
    // Guild progress is registered for a manual flush, which is not done here.
    const auto count = [](EnumData::GuildMissionCheckType what) {
        GuildMissions::OnUpdateMission(what, 1, GuildMissions::FlushType::Manually);
    };
    if (Util::IsDailyDungeon(instance)) count(VICTORY_DAILY_INSTANCE);
    if (Util::IsSilverDungeon(instance)) count(VICTORY_SILVER_INSTANCE);
}
