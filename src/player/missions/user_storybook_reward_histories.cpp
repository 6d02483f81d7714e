/*
 * Tells which storybook rewards the player has claimed, may claim now and gets next. Claims are
 * this class's records, matched by storybook and mode; the grades come from the player's scenarios
 * and the reward steps from the StoryMission rows. The queries change nothing, and RequestHistory
 * asks the server for the claims.
 */
#include "player/missions/user_storybook_reward_histories.h"

#include "data/tables/story.h"
#include "net/http_request.h"
#include "player/missions/user_scenarios.h"
#include "player/my_user_data.h"
#include "player/user_data.h"

PLAYER_PART(UserStorybookRewardHistories)

using Histories = UserStorybookRewardHistories;

std::vector<Histories::Pointer> Histories::GetStorybookRewardHistories(int storybookId,
                                                                       ScenarioModeLevel mode) const {
    return Where([&](const UserStorybookRewardHistory& claim) {
        return claim.storybookId == storybookId && claim.mode == mode;
    });
}
bool Histories::IsAlreadyAchievedReward(int storybookId, int gradeCount, ScenarioModeLevel mode) const {
    return Any([=](const UserStorybookRewardHistory& claim) {
        return claim.storybookId == storybookId && claim.mode == mode && claim.gradeCount == gradeCount;
    });
}
// Zero grades never qualify, even for a step of 0. With 12 grades, a step of 10 can be requested
// until a claim with exactly gradeCount 10 is on record; a step of 15 can't.
bool Histories::CanRequestStorybookReward(int storybookId, int gradeCount, ScenarioModeLevel mode) const {
    const int grades = Mine().scenarios->GetAchievedGradesCount(storybookId, mode);
    return grades != 0 && grades >= gradeCount && !IsAlreadyAchievedReward(storybookId, gradeCount, mode);
}

std::optional<Histories::GradeReward> Histories::GetNextGradeReward(int storybookId,
                                                                    ScenarioModeLevel mode) const {
    const auto claims = GetStorybookRewardHistories(storybookId, mode);
    // The last claim in record order stands for the highest, so the records must come in ascending
    // gradeCount.
    const int claimed = claims.empty() ? 0 : claims.back()->gradeCount;
    for (const StoryMission& ladder : Rows<StoryMission>()) {
        if (ladder.storyID != storybookId || ladder.storyType != ToInt(mode)) continue;
        // The first count above the claimed one wins, so missionCount must ascend: with steps 10,
        // 20 and 30 and 10 claimed, the answer is 20. The same index picks the reward and its
        // type.
        for (std::size_t i = 0; i < static_cast<std::size_t>(ladder.missionCount.size()); ++i) {
            if (ladder.missionCount[i] <= claimed) continue;
            const auto rewards =
                RewardInfo::GetRewardInfos(ladder.reward[i], EnumData::RewardType{ladder.rewardType[i]});
            return GradeReward{ladder.missionCount[i], rewards.empty() ? RewardInfo() : rewards[0]};
        }
    }
    return std::nullopt;
}

void Histories::RequestHistory(const std::vector<int>& storybookIds, engine::Callback<void()> callback) {
    HttpRequest::Send("/storybookReward/getStorybookGradeRewardHistory", {{"storybookIds", storybookIds}},
                      [callback](const Reply&) { callback(); });
}
