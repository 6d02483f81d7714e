/*
 * Picks the weekly mission reward of one guild member: the job chooses a pair of type and number
 * from the mission's columns, and Util::GetRewardID turns that pair into Reward ids.
 */
#include "data/tables/guilds.h"

#include "data/tables/rewards.h"

const Reward* PermanentDataUtil::GetGuildWeeklyMissionUserReward(const GuildWeeklyMission& missionData,
                                                                 EnumData::GuildJopType guildJopType,
                                                                 const RewardLevels& levels) {
    using enum EnumData::GuildJopType;
    int type = 0, reward = 0;
    switch (guildJopType) {
        case Commander:
            type = missionData.masterRewardType, reward = missionData.masterReward;
            break;
        case Adviser:
        case General:
            type = missionData.adminRewardType, reward = missionData.adminReward;
            break;
        case Independent:
        case Admiral:
        case Npc:
        case Applicant:
        case MemberJobCount:
            type = missionData.soloRewardType, reward = missionData.soloReward;
            break;
        default:
            // Reached by a number that matches none of the cases above, such as a bad cast; it
            // throws instead of returning null.
            throw std::out_of_range("guildJopType");
    }
    const auto ids = Util::GetRewardID(static_cast<EnumData::RewardType>(type), reward,
                                       {.lord = levels.lord, .vip = levels.vip});
    // Just the first id is used, even when the pair yields several.
    return ids.empty() ? nullptr : Rows<Reward>()[ids.front()];
}
