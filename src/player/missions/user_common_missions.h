// The player's common missions: the epic chain, normal and daily missions, those of the season pass and of
// bought relations. Battles and screens report events, which are counted here until the server takes the
// counts over.
#pragma once

#include "player/missions/mission_counter.h"
#include "player/records.h"

struct CommonMission;

struct UserCommonMission {
    std::uint64_t srl = 0, uid = 0;  // 0 until the server has told of the mission
    int missionId = 0;               // CommonMissions id
    int value = 0;
    DateTime reward_date;  // when the reward was taken
    DateTime upd_date;     // the last progress, in the game's time zone

    void Read(const JsonObject& json);
    const CommonMission* mission() const;
    bool IsCompleted() const;  // ignores the epic chain, unlike UserCommonMissions::IsCompleted
    // Whether the reward was taken. Rewards of daily and season pass missions only count for the day.
    bool AcceptedReward() const;
};

class UserCommonMissions : public Records<UserCommonMission, int>, public MissionCounter {
public:
    using Type = EnumData::CommonMissionType;
    using List = std::vector<Pointer>;
    using MissionRows = std::vector<const CommonMission*>;

    UserCommonMissions() : Records("commonMissions", "mission_id") {}
    void Deserialize(const JsonObject& myData);
    // Starts daily and season pass missions anew, once a day.
    void RefreshDailyMissions();
    engine::Event<> updateCallback;  // tells panels to draw their missions anew

    // Reports an event. checkValue is what the event is about (a hero, a map, a cost …; 0: nothing in
    // particular). amount is how often it has happened, or the new total with isOverwrite.
    void OnUpdateCommonMission(EnumData::CommonMissionCheckType checkType, int checkValue, int amount,
                               bool isOverwrite = false);
    // Checks the epic mission that follows missionId, whose goal may have been reached long ago.
    void OnUpdateEpicMission(int missionId);
    void ShowNotice();

    // Both have the server look for new missions; CheckAvailableCommonMission only when one may open.
    void OnCheckCommonMission();
    void CheckAvailableCommonMission();
    static bool CheckAvailableMission(Type type, int userLev);
    bool CheckAvailableNormalMission(int userLev) const;
    static bool CheckAvailableEpicMission(int userLev);
    static bool CheckCondition(const CommonMission& mission);

    // ---- Lists for panels. Rows are sorted by their order

    List GetNormalMissions() const;
    MissionRows GetDataOnEpicMissions() const { return RowsOf(Type::EPIC); }
    List GetEpicMissions() const;    // epic missions whose reward wasn't taken
    Pointer GetEpicMission() const;  // the first of GetEpicMissions
    Pointer GetPrevEpicMission(const UserCommonMission& userMission) const;
    MissionRows GetMissionData(Type missionType) const;  // only missions that are open in this country
    List GetUserDailyMissions(bool includeDone) const { return MissionsOf(Type::DAILY, includeDone); }
    List GetUserSeasonPassMissions(bool includeDone) const {
        return MissionsOf(Type::SEASONPASS, includeDone);
    }

    // Whether the mission is complete. An epic mission also needs the reward of the one before to be taken.
    bool IsCompleted(const UserCommonMission& userMission) const;
    bool IsCompletedCategory(Type category) const;  // nothing in the category is left to do for the player
    int GetFinishedMissionCount(Type missionType, int subcategory) const;

    // The number of complete missions whose reward waits: in the main panel, in one category, and outside of
    // some categories.
    int GetCompleteMissionsCount() const;
    int GetCompleteCategoryMissionsCount(Type missionType) const;
    int GetCompleteMissionsCountExceptCategory(const std::vector<Type>& missionTypes) const;

private:
    MissionRows RowsOf(Type type) const;
    List MissionsOf(Type type, bool includeDone) const;
    bool IsRewardWaiting(const UserCommonMission& userMission) const;
    bool IsFreeOfPrevEpic(const CommonMission& row) const;
    void AddMissionToNoticeList(const CommonMission& mission);

    DateTime m_dailyMissionRefreshDatetime;
};
