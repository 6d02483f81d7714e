// The player's missions outside of battles: the epic chain, one after the other, normal ones, those of each
// day and of the season pass, and those of bought relations. Battles and screens report what happens; it is
// counted here until the server takes it over.
#pragma once

#include "player/missions/mission_counter.h"
#include "player/records.h"

struct CommonMission;

struct UserCommonMission {
    std::uint64_t srl = 0, uid = 0;  // 0 until the server has told of it
    int missionId = 0;               // CommonMissions id
    int value = 0;
    DateTime reward_date;  // when the reward was taken
    DateTime upd_date;     // of the last progress, in the game's zone

    void Read(const JsonObject& json);
    const CommonMission* mission() const;
    bool IsCompleted() const;  // by itself; UserCommonMissions looks at the epic chain too
    // A reward of a day is taken anew the next day.
    bool AcceptedReward() const;
};

class UserCommonMissions : public Records<UserCommonMission, int>, public MissionCounter {
public:
    using Type = EnumData::CommonMissionType;
    using List = std::vector<Pointer>;
    using Rows = std::vector<const CommonMission*>;

    UserCommonMissions() : Records("commonMissions", "mission_id") {}
    void Deserialize(const JsonObject& myData);
    // Once a day, those of the day begin anew.
    void RefreshDailyMissions();
    engine::Event<> updateCallback;  // panels draw their missions anew

    // Something has happened: to or with what (a hero, a map, a cost …; 0: nothing in particular), and how
    // often, or with isOverwrite how often in all.
    void OnUpdateCommonMission(EnumData::CommonMissionCheckType checkType, int checkValue, int amount,
                               bool isOverwrite = false);
    // For the one that follows, once a reward was taken. It may have been fulfilled long ago.
    void OnUpdateEpicMission(int missionId);
    void ShowNotice();

    // Has the server look which missions open for the player, always or only when one may.
    void OnCheckCommonMission();
    void CheckAvailableCommonMission();
    static bool CheckAvailableMission(Type type, int userLev);
    bool CheckAvailableNormalMission(int userLev) const;
    static bool CheckAvailableEpicMission(int userLev);
    static bool CheckCondition(const CommonMission& mission);

    // ---- What panels show. Rows are sorted by their order.

    List GetNormalMissions() const;
    Rows GetDataOnEpicMissions() const { return RowsOf(Type::EPIC); }
    List GetEpicMissions() const;    // whose reward is still there
    Pointer GetEpicMission() const;  // the first of them
    Pointer GetPrevEpicMission(const UserCommonMission& userMission) const;
    Rows GetMissionData(Type missionType) const;  // those that are open in this country
    List GetUserDailyMissions(bool includeDone) const { return MissionsOf(Type::DAILY, includeDone); }
    List GetUserSeasonPassMissions(bool includeDone) const {
        return MissionsOf(Type::SEASONPASS, includeDone);
    }

    // Epic missions also need the reward of the one before to be taken.
    bool IsCompleted(const UserCommonMission& userMission) const;
    bool IsCompletedCategory(Type category) const;  // nothing of it is left to do for the player
    int GetFinishedMissionCount(Type missionType, int subcategory) const;

    // Whose reward waits: of the main panel's missions, of one category, and of all but some.
    int GetCompleteMissionsCount() const;
    int GetCompleteCategoryMissionsCount(Type missionType) const;
    int GetCompleteMissionsCountExceptCategory(const std::vector<Type>& missionTypes) const;

private:
    Rows RowsOf(Type type) const;
    List MissionsOf(Type type, bool includeDone) const;
    bool IsRewardWaiting(const UserCommonMission& userMission) const;
    bool IsFreeOfPrevEpic(const CommonMission& row) const;
    void AddMissionToNoticeList(const CommonMission& mission);

    DateTime m_dailyMissionRefreshDatetime;
};
