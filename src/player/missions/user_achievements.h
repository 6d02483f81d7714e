// The player's achievements and the progress towards them. Battles and screens report events, which are
// counted here until the server takes the counts over. Each step of an achievement is a record of its own,
// and counts up to the last step's target until its reward is taken.
#pragma once

#include "core/enums/missions.h"
#include "player/missions/mission_counter.h"
#include "player/records.h"

struct Achievement;

struct UserAchievement {
    std::uint64_t srl = 0, uid = 0;
    int achievementId = 0;  // Achievements id
    int value = 0;
    DateTime reward_date;  // when the reward was taken
    bool noticed = false;  // the player has been told that the achievement is complete

    void Read(const JsonObject& json);
    const Achievement* achievement() const;
    bool IsCompleted() const;
    bool IsCleared() const { return reward_date != DateTime::MinValue && IsCompleted(); }
    // The reward waits.
    bool IsFinished() const { return reward_date == DateTime::MinValue && IsCompleted(); }
    bool IsUserStatusMission() const;  // for new or returning players
    bool IsVipStatusMission() const;
    static int GetFinalCountValueOfGoup(int id);  // the target of the achievement's last step
};

class UserAchievements : public Records<UserAchievement, int>, public MissionCounter {
public:
    UserAchievements() : Records("achievements", "ach_id") {}
    void Deserialize(const JsonObject& myData);
    // Raised when the number of waiting rewards may have changed.
    engine::Event<> updateAchieveFinishCallback;

    // Counts an event; for the parameters see UserCommonMissions::OnUpdateCommonMission.
    void OnUpdateAchievement(EnumData::AchievementCheckType checkType, int checkValue, int amount,
                             bool isOverwrite = false);
    // Call this after a change of an achievement for new or returning players: it updates the one that asks
    // for all others.
    void CheckFinishedUserStatusMission(int achievementId);
    void AddToNoticeList(const UserAchievement& achievement);
    void ShowNotice();

    // Leaves out achievements for new or returning players and for VIP ranks.
    int GetFinishedAchievementsCount() const;
    int GetFinishedVipAchievementCount() const;

private:
    const std::vector<UserAchievement*>& CountedBy(EnumData::AchievementCheckType checkType);

    // Achievements by their condition, because battles report each blow and most achievements ask for
    // something else.
    std::unordered_map<int, std::vector<UserAchievement*>> m_byCheckType;
    std::pair<int, int> m_byCheckTypeVersion;
};
