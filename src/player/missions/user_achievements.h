// What the player has achieved, and how far the rest is. Battles and screens report what happens; it is
// counted here until the server takes it over. The steps of one achievement are records of their own: each
// goes on to count up to the last step's target until its reward is taken.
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
    bool noticed = false;  // the player knows that it is complete

    void Read(const JsonObject& json);
    const Achievement* achievement() const;
    bool IsCompleted() const;
    bool IsCleared() const { return reward_date != DateTime::MinValue && IsCompleted(); }
    bool IsFinished() const { return reward_date == DateTime::MinValue && IsCompleted(); }  // reward waits
    bool IsUserStatusMission() const;  // for new players, or those who return
    bool IsVipStatusMission() const;
    static int GetFinalCountValueOfGoup(int id);  // the target of its last step
};

class UserAchievements : public Records<UserAchievement, int>, public MissionCounter {
public:
    UserAchievements() : Records("achievements", "ach_id") {}
    void Deserialize(const JsonObject& myData);
    engine::Event<> updateAchieveFinishCallback;  // what waits for the player may have changed

    // See UserCommonMissions::OnUpdateCommonMission.
    void OnUpdateAchievement(EnumData::AchievementCheckType checkType, int checkValue, int amount,
                             bool isOverwrite = false);
    // After one of the achievements for new or returning players: counts how many of them are done towards
    // the one that asks for all.
    void CheckFinishedUserStatusMission(int achievementId);
    void AddToNoticeList(const UserAchievement& achievement);
    void ShowNotice();

    int GetFinishedAchievementsCount() const;  // neither of a status nor of the VIP rank
    int GetFinishedVipAchievementCount() const;

private:
    const std::vector<UserAchievement*>& CountedBy(EnumData::AchievementCheckType checkType);

    // Battles report each blow, and most records are about something else.
    std::unordered_map<int, std::vector<UserAchievement*>> m_byCheckType;
    std::pair<int, int> m_byCheckTypeVersion;
};
