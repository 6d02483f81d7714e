/*
 * Merges the server's achievement records and counts events on top of them. An event reaches
 * OnUpdateAchievement, which takes the records with that condition from CountedBy, filters them
 * and lets CountUp store the progress. When the server's value and the count together reach a
 * step's target, the player gets a notice once, and the achievement that asks for all others of
 * the player's status is counted anew. Records read from a reply can raise a notice as well, and
 * both ways share the noticed flag.
 */
#include "player/missions/user_achievements.h"

#include "core/battle/scene_data_pipe.h"
#include "core/build.h"
#include "core/texts/languages.h"
#include "data/achievement_filters.h"
#include "data/derived.h"
#include "data/tables/missions.h"
#include "net/plugin_manager.h"
#include "player/my_user_data.h"
#include "player/user_data.h"

PLAYER_PART(UserAchievements)

using EnumData::AchievementCategory;
using EnumData::AchievementCheckType;

namespace {

// Each row overwrites the target of its group, so the last row in the table's order wins: steps of
// 10, 50 and 100 give 100. The steps of a group must therefore stand in ascending order.
Derived lastTargetByGroup([] {
    std::unordered_map<int, int> targets;
    for (const Achievement& row : Rows<Achievement>()) targets[row.group] = row.countVal;
    return targets;
});

// Only conditions that need another comparison than the shared one are listed; the rest keep what
// the caller passes as common.
EnumData::CompareSign SignOfAchievement(AchievementCheckType checkType, EnumData::CompareSign common) {
    switch (checkType) {
        case AchievementCheckType::COMPETITION_ARROWRAIN_NO_DAMAGE:
        case AchievementCheckType::COMPETITION_TAG_COUNT_VICTORY:
        case AchievementCheckType::COMPETITION_TURN_COUNT_VICTORY:
            return EnumData::CompareSign::GREATER_THAN_OR_EQUAL_TO;
        case AchievementCheckType::COMPETITION_UNIT_SAVE_VICTORY:
            return EnumData::CompareSign::LESS_THAN_OR_EQUAL_TO;
        default:
            return common;
    }
}

bool IsOfStatus(int category) {
    return category == ToInt(AchievementCategory::NewbieUser) ||
           category == ToInt(AchievementCategory::ReturnUser);
}
// The category of achievements for the player's status as a new or returning player; Common for other
// players.
AchievementCategory CategoryOfStatus() {
    switch (Mine().info->userStatus) {
        case EnumData::UserStatus::NewbieUser:
            return AchievementCategory::NewbieUser;
        case EnumData::UserStatus::ReturnUser:
            return AchievementCategory::ReturnUser;
        default:
            return AchievementCategory::Common;
    }
}

bool IsListed(const Achievement* row, const AchievementFilters::Categories& categories) {
    return row && std::ranges::count(categories, EnumData::AchievementCategory{row->category}) > 0;
}

}  // namespace

// ---- UserAchievement

void UserAchievement::Read(const JsonObject& json) {
    // Both values must be taken before the reads below overwrite them. A srl of 0 means that this
    // record hasn't been filled yet.
    const bool isNew = srl == 0;
    const int before = value;
    json.Read("srl", srl);
    json.Read("user_id", uid);
    json.Read("ach_id", achievementId);
    json.Read("record_value", value);
    json.Read("reward_date", reward_date);
    if (noticed || !IsCompleted()) return;
    const bool isReachedNow = before < achievement()->countVal;
    // With a target of 10, a known record that goes from 8 to 10 gets a notice. A record that is
    // complete when it first arrives is only marked, so that old successes aren't announced at
    // login.
    noticed = isNew || isReachedNow;
    if (!isNew && isReachedNow) Mine().achievements->AddToNoticeList(*this);
}

const Achievement* UserAchievement::achievement() const { return Rows<Achievement>()[achievementId]; }
int UserAchievement::GetFinalCountValueOfGoup(int id) {
    const Achievement* const row = Rows<Achievement>()[id];
    // An unknown id gives 0, a limit at which CountUp refuses to count.
    return row ? lastTargetByGroup->at(row->group) : 0;
}
bool UserAchievement::IsCompleted() const { return achievement() && value >= achievement()->countVal; }
bool UserAchievement::IsUserStatusMission() const {
    return IsListed(achievement(), AchievementFilters::instance().userStatusAchievements);
}
bool UserAchievement::IsVipStatusMission() const {
    return IsListed(achievement(), AchievementFilters::instance().vipAchievements);
}

// ---- UserAchievements

void UserAchievements::Deserialize(const JsonObject& myData) {
    if (!Merge(myData)) return;
    updateAchieveFinishCallback.Raise();
    deserializeCallback.Raise();
}

const std::vector<UserAchievement*>& UserAchievements::CountedBy(AchievementCheckType checkType) {
    // The lists hold bare pointers to the records, so they are built again when the records or the
    // tables have another version. Without that they could point to removed records.
    const std::pair version(this->version(), TableBase::version());
    if (std::exchange(m_byCheckTypeVersion, version) != version) {
        m_byCheckType.clear();
        for (const Pointer& held : *this)
            if (const Achievement* row = held->achievement())
                if (Util::OpenedContentByCountryCode(row->country))
                    m_byCheckType[row->checkType].push_back(held.get());
    }
    return m_byCheckType[ToInt(checkType)];
}

void UserAchievements::OnUpdateAchievement(AchievementCheckType checkType, int checkValue, int amount,
                                           bool isOverwrite) {
    // Recommendations count even where IsCounting is false; all other conditions stop here.
    if (checkType != AchievementCheckType::COMPETITION_RECOMMEND && !IsCounting()) return;
    const bool isClassic = TheBattle().isScenarioClassicMode();
    // The cast needs conditions that missions and achievements share to have the same number in
    // both enums.
    const auto sign =
        SignOfAchievement(checkType, SignOf(EnumData::CommonMissionCheckType{ToInt(checkType)}));
    for (UserAchievement* held : CountedBy(checkType)) {
        const Achievement& row = *held->achievement();
        if (held->reward_date != DateTime::MinValue || (isClassic && row.enableClassic == 0) ||
            (IsOfStatus(row.category) && row.category != ToInt(CategoryOfStatus())) ||
            !IsAbout(checkValue, row.checkVal, sign))
            continue;
        // The limit is the target of the group's last step, not of this row. With steps of 10 and
        // 50, a held value of 8 and an amount of 5, the first step stands at 13: it is complete,
        // yet goes on counting.
        const int lastTarget = UserAchievement::GetFinalCountValueOfGoup(row.id);
        if (!CountUp(row.id, held->value, lastTarget, amount, isOverwrite) ||
            held->value + CountedOf(row.id) < row.countVal)
            continue;
        // Events beyond the target come here again, and the flag keeps them from repeating the
        // notice and the unlocking.
        if (!std::exchange(held->noticed, true)) {
            AddToNoticeList(*held);
            PluginManager::QBGpgsUnlockAchievement(
                row.gpgsId[static_cast<std::size_t>(Util::GetCountryCodeIndex())]);
        }
        // This changes only counts, not the records, so the list that the loop walks stays valid.
        CheckFinishedUserStatusMission(row.id);
    }
}

void UserAchievements::CheckFinishedUserStatusMission(int achievementId) {
    const auto& rows = Rows<Achievement>();
    const int category = ToInt(CategoryOfStatus());
    if (!IsOfStatus(category) || !rows[achievementId] || rows[achievementId]->category != category) return;
    const Achievement* all = nullptr;
    int finished = 0;
    for (const Achievement& row : rows) {
        if (row.category != category) continue;
        if (row.checkType == ToInt(AchievementCheckType::CLEAR_ALL_SUB_ORDER_MISSION))
            all = &row;
        else if (const Pointer& held = (*this)[row.id])
            finished +=
                held->value + CountedOf(row.id) >= row.countVal || held->reward_date != DateTime::MinValue;
    }
    const Pointer& held = (*this)[all ? all->id : 0];
    // The count is set rather than added, so repeated calls don't count an achievement twice. With
    // 5 finished and 3 known to the server it becomes 2.
    if (held && finished > held->value) SetCounted(all->id, std::min(finished - held->value, all->countVal));
}

// ---- Notices and badges

void UserAchievements::AddToNoticeList(const UserAchievement& achievement) {
    const Achievement* const row = achievement.achievement();
    if (row && row->showToast != 0) AddNotice(row->id);
}
void UserAchievements::ShowNotice() {
    if (ShowNextNotice()) updateAchieveFinishCallback.Raise();
}

// Achievements of raids are taken in the hall of raids.
static bool IsOfRaids(const UserAchievement& held) {
    const Achievement* const row = held.achievement();
    return row && std::ranges::count(AchievementFilters::instance().raidAchievements,
                                     EnumData::AchievementCategory{row->category}) > 0;
}
// IsFinished looks at the server's value alone, so progress that is still only counted here
// doesn't show in this number.
int UserAchievements::GetFinishedAchievementsCount() const {
    return Count([](const UserAchievement& held) {
        return held.IsFinished() && !held.IsUserStatusMission() && !held.IsVipStatusMission() &&
               !IsOfRaids(held);
    });
}
int UserAchievements::GetFinishedVipAchievementCount() const {
    return Count([](const UserAchievement& held) { return held.IsFinished() && held.IsVipStatusMission(); });
}
