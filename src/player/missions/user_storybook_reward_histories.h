// The rewards that the player has claimed for grades in storybooks.
#pragma once

#include "core/enums/missions.h"
#include "player/goods/reward_info.h"
#include "player/records.h"

struct UserStorybookRewardHistory {
    std::uint64_t srl = 0;
    int storybookId = 0;
    EnumData::ScenarioModeLevel mode = EnumData::ScenarioModeLevel::Normal;
    int gradeCount = 0;  // the number of grades that the reward was for

    void Read(const JsonObject& json) {
        using enum EnumData::ScenarioModeLevel;
        srl = json.Get("srl", std::uint64_t{0});
        storybookId = json.Get("storybook_id", 0);
        mode = json.Get("is_classic", 0) != 0 ? Classic : json.Get("is_hard", 0) != 0 ? Hard : Normal;
        gradeCount = json.Get("grade_count", 0);
    }
};

class UserStorybookRewardHistories : public Records<UserStorybookRewardHistory> {
public:
    using ScenarioModeLevel = EnumData::ScenarioModeLevel;

    UserStorybookRewardHistories() : Records("storybookRewardHistories") {}

    std::vector<Pointer> GetStorybookRewardHistories(int storybookId, ScenarioModeLevel mode) const;
    bool IsAlreadyAchievedReward(int storybookId, int gradeCount, ScenarioModeLevel mode) const;
    bool CanRequestStorybookReward(int storybookId, int gradeCount, ScenarioModeLevel mode) const;

    struct GradeReward {
        int gradeCount;
        RewardInfo reward;
    };
    // The reward after the last one that was claimed.
    std::optional<GradeReward> GetNextGradeReward(int storybookId, ScenarioModeLevel mode) const;

    // Asks the server for the claimed rewards of these storybooks.
    static void RequestHistory(const std::vector<int>& storybookIds, engine::Callback<void()> callback = {});
};
