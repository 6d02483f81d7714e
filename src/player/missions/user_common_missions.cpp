/*
 * Holds the player's mission records, starts those of a day again when the UTC date changes, and
 * counts events towards them. Replies come in through Deserialize and events through
 * OnUpdateCommonMission; both call RefreshDailyMissions, which does its work once a day unless a
 * reply brings records of an earlier day. Epic missions form a chain by their order: one counts at
 * any time, but is complete only when the reward of the one before has been taken. The other
 * methods derive numbers and lists for panels from the records, and ask the server for new
 * missions when the tables show that some may be available.
 */
#include "player/missions/user_common_missions.h"

#include "core/battle/scene_data_pipe.h"
#include "core/build.h"
#include "core/client_const.h"
#include "core/game_time.h"
#include "data/derived.h"
#include "data/tables/missions.h"
#include "data/tables/relations.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "player/goods/user_season_passes.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "player/units/user_unit_relations.h"
#include "player/user_data.h"
#include "player/user_options.h"

PLAYER_PART(UserCommonMissions)

namespace {

using Type = UserCommonMissions::Type;

// Sorted by order, so that neighbours in the map are the previous and the next epic mission. Of
// two rows with the same order, emplace keeps the first. Epics that aren't opened for the country
// are left out and don't block the chain.
Derived epicsByOrder([] {
    std::map<int, const CommonMission*> epics;
    for (const CommonMission* row : PermanentDataUtil::GetCommonMissionByType(Type::EPIC))
        if (Util::OpenedContentByCountryCode(row->country)) epics.emplace(row->order, row);
    return epics;
});

DateTime NowInUtc() { return Util::GetGMTTime(ServerTime::Now()); }
int PlayerLevel() { return Mine().info->level(); }

bool IsOpened(const CommonMission& row) { return Util::OpenedContentByCountryCode(row.country); }
// Missions of the season pass last a day, too: they are reset with the daily ones, and their
// rewards count only on the day they are taken.
bool IsOfDay(const CommonMission& row) {
    return row.category == ToInt(Type::DAILY) || row.category == ToInt(Type::SEASONPASS);
}
bool IsForLevel(const CommonMission& row, int level) { return row.minRank <= level && level <= row.maxRank; }

// A relation has to be purchased and to list the mission; a relation without a row in the table is
// passed over.
bool IsOfPurchasedRelation(const CommonMission& row) {
    return std::ranges::any_of(*Mine().unitRelations, [&](const auto& relation) {
        const RelationList* const list = Rows<RelationList>()[relation->relationId];
        return relation->status == EnumData::UnitRelationStatus::Purchased && list &&
               list->mission.Contains(row.id);
    });
}

}  // namespace

// ---- UserCommonMission

void UserCommonMission::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", uid);
    json.Read("mission_id", missionId);
    json.Read("record_value", value);
    json.Read("reward_date", reward_date);
    // A reply without this date must leave the old one alone, or the mission would look like one
    // of an earlier day. Unlike this date, reward_date is stored as it comes and converted only in
    // AcceptedReward.
    if (json.Find("upd_date")) upd_date = Util::GetGMTTime(json.Get("upd_date", DateTime()));
}

const CommonMission* UserCommonMission::mission() const { return Rows<CommonMission>()[missionId]; }
bool UserCommonMission::IsCompleted() const { return mission() && value >= mission()->countVal; }
// A daily reward taken at 23:50 UTC no longer counts as accepted at 00:05, even before the record
// has been reset. For other missions, and for those without a row, any reward date is enough.
bool UserCommonMission::AcceptedReward() const {
    if (reward_date == DateTime::MinValue) return false;
    return !mission() || !IsOfDay(*mission()) || Util::GetGMTTime(reward_date).date() >= NowInUtc().date();
}

// ---- Replies and daily missions

void UserCommonMissions::Deserialize(const JsonObject& myData) {
    if (!myData.Find("commonMissions")) return;
    const Changes changes = Merge(myData);
    // The server may tell missions of another day once more: it hears of a day only when something counts.
    const DateTime today = NowInUtc().date();
    // Forgetting the date lets the call below do its work again, even if it has already run today.
    // Otherwise the values of an earlier day would stay until tomorrow.
    if (std::ranges::any_of(changes.upserted, [=](const auto* held) { return held->upd_date < today; }))
        m_dailyMissionRefreshDatetime = DateTime();
    RefreshDailyMissions();
    if (changes) deserializeCallback.Raise();
}

void UserCommonMissions::RefreshDailyMissions() {
    if (empty()) return;  // the missions are still to come, perhaps those of another day
    const DateTime now = NowInUtc(), today = now.date();
    // Stores today and compares the former date in one step, so later calls on the same day end
    // here. The check for empty records comes first, because it must not use up the day's only
    // run.
    if (std::exchange(m_dailyMissionRefreshDatetime, today) == today) return;
    const int level = PlayerLevel();
    // The old missions are collected first, because Remove in the next loop changes the records
    // and must not do so while they are being walked.
    const List stale = Where([&](const UserCommonMission& held) {
        const CommonMission* const row = held.mission();
        return row && IsOfDay(*row) && IsOpened(*row) && held.upd_date < today;
    });
    for (const Pointer& held : stale) {
        // The level may have changed since yesterday. A mission that still fits starts again at 0;
        // one that doesn't is dropped.
        if (IsForLevel(*held->mission(), level)) {
            held->value = 0;
            held->reward_date = DateTime::MinValue;
            held->upd_date = now;
        } else {
            Remove(held->missionId);
        }
    }
    if (!stale.empty()) {
        // Missions that the player's present level allows and that have no record yet are added
        // with today's date, so that they can count before the server tells of them. Without old
        // records there is no change of day to carry out, and nothing is added.
        for (const Type type : {Type::DAILY, Type::SEASONPASS}) {
            for (const CommonMission* row : PermanentDataUtil::GetCommonMissionByType(type)) {
                if ((*this)[row->id] || !IsForLevel(*row, level) || !IsOpened(*row)) continue;
                const auto added = std::make_shared<UserCommonMission>();
                added->missionId = row->id;
                added->upd_date = now;
                Add(row->id, added);
            }
        }
    }
    updateCallback.Raise();
}

// ---- Counting

void UserCommonMissions::OnUpdateCommonMission(EnumData::CommonMissionCheckType checkType, int checkValue,
                                               int amount, bool isOverwrite) {
    if (!IsCounting()) return;
    // This has to come before the loop: it may add and remove records, and an event just after
    // midnight must count for the new day instead of being added to yesterday's value.
    RefreshDailyMissions();
    const bool isClassic = TheBattle().isScenarioClassicMode();
    for (const Pointer& held : *this) {
        const CommonMission* const row = held->mission();
        // IsAbout lets an event without a subject match a row without one. Missions of a relation
        // count only once the relation is purchased.
        if (!row || row->checkType != ToInt(checkType) || (isClassic && row->enableClassic == 0) ||
            !IsAbout(checkValue, row->checkVal, SignOf(checkType)) ||
            (row->category == ToInt(Type::RELATION) && !IsOfPurchasedRelation(*row)))
            continue;
        // The limit is the mission's own target, so CountUp succeeds for the last time when the
        // target is reached, and the notice comes once. With a target of 5, a held value of 3 and
        // a count of 1, one more completes the mission, and the next event is refused. An epic
        // whose predecessor still has its reward counts silently; OnUpdateEpicMission gives its
        // notice later.
        if (CountUp(row->id, held->value, row->countVal, amount, isOverwrite) &&
            held->value + CountedOf(row->id) >= row->countVal && IsFreeOfPrevEpic(*row))
            AddMissionToNoticeList(*row);
    }
}

// Tells the player of an epic mission that was completed while it still had to wait for the one
// before. The record of missionId must have its reward date already, since IsCompleted asks for it
// through IsFreeOfPrevEpic.
void UserCommonMissions::OnUpdateEpicMission(int missionId) {
    const CommonMission* const row = Rows<CommonMission>()[missionId];
    if (!row || row->category != ToInt(Type::EPIC)) return;
    const auto next = epicsByOrder->upper_bound(row->order);
    if (next == epicsByOrder->end()) return;
    const Pointer& held = (*this)[next->second->id];
    if (!held || !IsCompleted(*held)) return;
    AddMissionToNoticeList(*next->second);
    ShowNextNotice();
}

// Missions of the season pass are announced only to players who have purchased it.
void UserCommonMissions::AddMissionToNoticeList(const CommonMission& mission) {
    if (mission.category != ToInt(Type::SEASONPASS) || Mine().userSeasonPasses->cashshopItemPurchased())
        AddNotice(mission.id);
}
void UserCommonMissions::ShowNotice() {
    ShowNextNotice();
    // Raised even when no notice could be shown, unlike in UserAchievements.
    updateCallback.Raise();
}

// ---- Completion

bool UserCommonMissions::IsFreeOfPrevEpic(const CommonMission& row) const {
    if (row.category != ToInt(Type::EPIC)) return true;
    // With orders 10, 20 and 30, lower_bound for 20 finds the mission itself, and the one before
    // it is 10. The first mission has nothing to wait for, and a predecessor without a record
    // doesn't hold up the next one.
    const auto at = epicsByOrder->lower_bound(row.order);
    if (at == epicsByOrder->begin()) return true;
    const Pointer& prev = (*this)[std::prev(at)->second->id];
    return !prev || prev->AcceptedReward();
}
bool UserCommonMissions::IsCompleted(const UserCommonMission& userMission) const {
    // The row can be used without a check, because the first condition is false when there is
    // none.
    return userMission.IsCompleted() && IsFreeOfPrevEpic(*userMission.mission());
}

bool UserCommonMissions::IsCompletedCategory(Type category) const {
    const int level = PlayerLevel();
    // A mission without a record counts as done. For epic and normal missions the level must also
    // have reached minRank, since a missing record may belong to a mission that is still ahead.
    // Relations need only completion, not the taken reward. A category without rows is complete,
    // even ETC.
    const auto isDone = [&](const CommonMission* row) {
        const Pointer& held = (*this)[row->id];
        switch (category) {
            case Type::EPIC:
            case Type::NORMAL:
                return (!held || held->AcceptedReward()) && level >= row->minRank;
            case Type::DAILY:
            case Type::SEASONPASS:
                return !held || held->AcceptedReward();
            case Type::RELATION:
                return !held || held->IsCompleted();
            case Type::ETC:
                return false;
        }
        return false;
    };
    return std::ranges::all_of(PermanentDataUtil::GetCommonMissionByType(category), isDone);
}

// For daily and season pass missions this counts only rewards taken today, because AcceptedReward
// forgets older ones.
int UserCommonMissions::GetFinishedMissionCount(Type missionType, int subcategory) const {
    return Count([=](const UserCommonMission& held) {
        const CommonMission* const row = held.mission();
        return row && row->category == ToInt(missionType) && row->subcategory == subcategory &&
               held.AcceptedReward();
    });
}

int UserCommonMissions::GetCompleteMissionsCount() const {
    // Normal missions beyond the limit are cut off, so they don't add to the number even when they
    // are complete. At most one epic mission joins the rest.
    List shown = GetNormalMissions();
    if (shown.size() > ClientConst::MAX_NORMAL_COMMONMISSION)
        shown.resize(ClientConst::MAX_NORMAL_COMMONMISSION);
    if (const Pointer epic = GetEpicMission()) shown.push_back(epic);
    return static_cast<int>(
        std::ranges::count_if(shown, [this](const Pointer& held) { return IsCompleted(*held); }));
}
// When this is true, the mission has a row; the counts below rely on that and use mission()
// without a check.
bool UserCommonMissions::IsRewardWaiting(const UserCommonMission& userMission) const {
    return userMission.reward_date == DateTime::MinValue && IsCompleted(userMission);
}
int UserCommonMissions::GetCompleteCategoryMissionsCount(Type missionType) const {
    return Count([=, this](const UserCommonMission& held) {
        return IsRewardWaiting(held) && held.mission()->category == ToInt(missionType) &&
               IsOpened(*held.mission());
    });
}
int UserCommonMissions::GetCompleteMissionsCountExceptCategory(const std::vector<Type>& missionTypes) const {
    if (!UserOptions::instance().seasonpassEnabled) return 0;
    return Count([&](const UserCommonMission& held) {
        return IsRewardWaiting(held) && !std::ranges::count(missionTypes, Type{held.mission()->category});
    });
}

// ---- Lists for panels

UserCommonMissions::MissionRows UserCommonMissions::RowsOf(Type type) const {
    MissionRows rows;
    for (const Pointer& held : *this)
        if (held->mission() && held->mission()->category == ToInt(type)) rows.push_back(held->mission());
    // The sort is stable, so missions with the same order keep the sequence of the records.
    std::ranges::stable_sort(rows, {}, &CommonMission::order);
    return rows;
}
UserCommonMissions::MissionRows UserCommonMissions::GetMissionData(Type missionType) const {
    MissionRows rows = RowsOf(missionType);
    std::erase_if(rows, [](const CommonMission* row) { return !IsOpened(*row); });
    return rows;
}
UserCommonMissions::List UserCommonMissions::MissionsOf(Type type, bool includeDone) const {
    List missions;
    for (const CommonMission* row : GetMissionData(type)) {
        // The rows come from the player's own records, so each has a record here and needs no
        // check.
        const Pointer& held = (*this)[row->id];
        // This asks for the bare reward date and not for AcceptedReward, so a daily mission
        // rewarded yesterday stays hidden until RefreshDailyMissions clears the date.
        if (includeDone || held->reward_date == DateTime::MinValue) missions.push_back(held);
    }
    return missions;
}

UserCommonMissions::List UserCommonMissions::GetNormalMissions() const {
    return Where([](const UserCommonMission& held) {
        return held.mission() && held.mission()->category == ToInt(Type::NORMAL);
    });
}
UserCommonMissions::List UserCommonMissions::GetEpicMissions() const {
    List missions;
    for (const CommonMission* row : GetDataOnEpicMissions())
        if (const Pointer& held = (*this)[row->id]; !held->AcceptedReward()) missions.push_back(held);
    return missions;
}
UserCommonMissions::Pointer UserCommonMissions::GetEpicMission() const {
    const List missions = GetEpicMissions();
    return missions.empty() ? nullptr : missions.front();
}
UserCommonMissions::Pointer UserCommonMissions::GetPrevEpicMission(
    const UserCommonMission& userMission) const {
    const CommonMission* const row = userMission.mission();
    if (!row || row->category != ToInt(Type::EPIC)) return nullptr;
    // Walks back from the mission's own place to the nearest earlier epic that has a record. With
    // orders 10, 20 and 30 and no record for 20, the answer for 30 is 10. IsFreeOfPrevEpic, in
    // contrast, looks only at the direct neighbour.
    for (auto at = epicsByOrder->lower_bound(row->order); at != epicsByOrder->begin();)
        if (const Pointer& held = (*this)[(--at)->second->id]) return held;
    return nullptr;
}

// ---- New missions

void UserCommonMissions::OnCheckCommonMission() {
    HttpRequest::Send("/commonMission/CheckTrigger", {}, [](const Reply& reply) {
        // Panels are told only when the request succeeded and the server says that something has
        // changed.
        if (reply.success() && reply.body().Get("changed", false))
            Mine().commonMissions->updateCallback.Raise();
    });
}
void UserCommonMissions::CheckAvailableCommonMission() {
    const int level = PlayerLevel();
    // The tables are asked first, which spares a request when no mission could come.
    if (CheckAvailableNormalMission(level) || (GetEpicMission() && CheckAvailableEpicMission(level)))
        OnCheckCommonMission();
}
// The upper end is excluded here: a row for ranks 5 to 10 fits levels 5 to 9.
bool UserCommonMissions::CheckAvailableMission(Type type, int userLev) {
    return std::ranges::any_of(
        PermanentDataUtil::GetCommonMissionByType(type),
        [&](const CommonMission* row) { return row->minRank <= userLev && userLev < row->maxRank; });
}
bool UserCommonMissions::CheckAvailableNormalMission(int userLev) const {
    // With a full list of normal missions there is no room for another, whatever the level.
    return GetNormalMissions().size() < ClientConst::MAX_NORMAL_COMMONMISSION &&
           CheckAvailableMission(Type::NORMAL, userLev);
}
bool UserCommonMissions::CheckAvailableEpicMission(int userLev) {
    return std::ranges::any_of(PermanentDataUtil::GetCommonMissionByType(Type::EPIC),
                               [&](const CommonMission* row) {
                                   return row->minRank <= userLev && userLev < row->maxRank &&
                                          (row->checkFlag == 0 || CheckCondition(*row));
                               });
}
bool UserCommonMissions::CheckCondition(const CommonMission& mission) {
    return PermanentDataUtil::CheckCondition(mission, Mine().saveflags->GetSaveFlagValue(mission.checkFlag));
}
