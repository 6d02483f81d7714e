/*
 * Shows the achievements meant for new or returning players. Missions picks them by the player's
 * status, and both the button and the list go by it, so the button hides when there are none. The
 * list listens for replies to the progress request while it is open and refills its rows after
 * each. A row claims its own reward, redraws itself and then opens the popup for what was
 * received.
 */
#include "social/missions/user_status_missions.h"

#include "core/battle/scene_data_pipe.h"
#include "core/looks/prefabs_lib.h"
#include "data/tables/missions.h"
#include "heroes/treasures/popup_treasure_select.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "social/missions/mission_actions.h"
#include "ui/construction.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/button_dim.h"

using EnumData::UserStatus;

COMPONENT(PanelUserStatusMission)
COMPONENT(UserStatusMissionItem)
COMPONENT(UserStatusMissionButton)

static constexpr const char* progressPath = "/achievement/UpdateAchievement";
static UserStatus Status() { return Mine().info->userStatus; }

// Achievements for players of the current status, in the order of the game data.
static std::vector<const Achievement*> Missions() {
    // Common stands for a status without missions of its own and gives an empty list, not the
    // achievements of that category.
    const auto category = Status() == UserStatus::NewbieUser   ? EnumData::AchievementCategory::NewbieUser
                          : Status() == UserStatus::ReturnUser ? EnumData::AchievementCategory::ReturnUser
                                                               : EnumData::AchievementCategory::Common;
    if (category == EnumData::AchievementCategory::Common) return {};
    return Rows<Achievement>().Where([&](const Achievement& row) { return row.category == ToInt(category); });
}

// ---- The list

void PanelUserStatusMission::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Field("title", &PanelUserStatusMission::m_title);
    type.Field("missionItems", &PanelUserStatusMission::m_missionItems);
}

void PanelUserStatusMission::Show() {
    if (auto* const popup =
            Util::InstantiateOnUIRoot<PanelUserStatusMission>(PrefabsLib::newcombackUserMissionPopup()))
        popup->ShowPanel();
}
void PanelUserStatusMission::ShowPanelImpl() {
    // Bound to showing and closing, not to creation, so a closed panel is no longer called.
    // ClosePanelImpl must remove the same path and method.
    HttpRequest::instance().AddResponseHandler(progressPath,
                                               {this, &PanelUserStatusMission::OnResponseAchievement});
    UpdateUI();
}
void PanelUserStatusMission::ClosePanelImpl() {
    HttpRequest::instance().RemoveResponseHandler(progressPath,
                                                  {this, &PanelUserStatusMission::OnResponseAchievement});
}

// Counts the finished ones for the achievement that asks for all others, and sends it to the server.
static void CountFinished(const Achievement& mission) {
    // UpdateUI runs this for each row it fills, at each redraw, so the early exits keep ordinary,
    // unheld and already completed achievements from being sent again. In classic mode,
    // achievements not enabled for it are skipped too.
    if (mission.checkType != ToInt(EnumData::AchievementCheckType::CLEAR_ALL_SUB_ORDER_MISSION) ||
        (TheBattle().isScenarioClassicMode() && mission.enableClassic == 0))
        return;
    UserAchievements& achievements = *Mine().achievements;
    const auto& held = achievements[mission.id];
    if (!held || held->IsCompleted()) return;
    // The count is brought up to date before the missions are checked.
    achievements.CheckFinishedUserStatusMission(mission.id);
    CommonMissionsDistribution::CheckMissions();
}

// The rows of new players are filled from the last to the first.
void PanelUserStatusMission::UpdateUI() {
    // The status can change while the list is open, and then there is nothing left to show.
    if (Status() == UserStatus::NormalUser) return ClosePanel();
    const bool isNew = Status() == UserStatus::NewbieUser;
    m_title->SetKey(isNew ? "신규 유저 임무" : "복귀 유저 임무");
    const auto missions = Missions();
    for (std::size_t i = 0; i < m_missionItems.size(); ++i) {
        // With 5 rows and 3 missions, a new player's missions 0, 1, 2 go to rows 4, 3, 2 and rows
        // 1 and 0 are hidden; a returning player's go to rows 0, 1, 2. Missions beyond the number
        // of rows aren't shown.
        UserStatusMissionItem& item = *m_missionItems[isNew ? m_missionItems.size() - 1 - i : i];
        item.object().SetActive(i < missions.size());
        if (i >= missions.size()) continue;
        // Goes before Init, so that the row reads the achievement after the recount.
        CountFinished(*missions[i]);
        item.Init(*missions[i]);
    }
}

// ---- A row

void UserStatusMissionItem::Describe(engine::ComponentClass& type) {
    type.Operation("OnReceiveBtnClick", &UserStatusMissionItem::OnReceiveBtnClick);
}

// False only for the good Exploit. The id is read as a goods type only when the reward is a good,
// as ids of other types mean something else.
static bool HasIcon(const RewardInfo& reward) {
    return reward.type != RewardInfo::Type::Good ||
           EnumData::GoodsType{reward.id} != EnumData::GoodsType::Exploit;
}
void UserStatusMissionItem::Init(const Achievement& achievement) {
    m_achievementId = achievement.id;
    Util::SetUILabel(object().Find("Title"), {achievement.desc, achievement.countVal});
    const auto rewards =
        RewardInfo::GetRewardInfos(achievement.reward0, EnumData::RewardType{achievement.type0});
    Util::AddRewardUI(object().Find("Reward"), rewards, {.depth = 4, .showFirstOne = true});
    // The name is that of the first reward other than Exploit. If there is none, the label keeps
    // its text.
    const auto shown = std::ranges::find_if(rewards, HasIcon);
    if (shown != rewards.end()) Util::SetUILabel(object().Find("RewardName"), shown->GetNameWithAmount());

    const auto& held = (*Mine().achievements)[achievement.id];
    // A taken reward shows the received mark instead of the button. A finished achievement has an
    // active button, a running one a dimmed button with its progress, such as (2/5). One that
    // isn't held has just the dimmed button.
    const bool isTaken = held && held->IsCleared(), isReady = held && held->IsFinished();
    Util::SetObjectVisible(object().Find("Received"), isTaken);
    Util::SetObjectVisible(object().Find("Btn"), !isTaken);
    ButtonDim::Toggle(object().Find("Btn"), !isReady);
    Util::SetObjectVisible(object().Find("Progress"), held && !isTaken && !isReady);
    if (held) Util::SetUILabel(object().Find("Progress"), {"({0}/{1})", held->value, achievement.countVal});
}

void UserStatusMissionItem::OnReceiveBtnClick() {
    // The exchange lets the first tap through and drops further ones until Receive has its reply,
    // so a reward isn't claimed twice at once.
    if (!std::exchange(m_waitRequest, true)) StartRoutine(Receive());
}
engine::Routine UserStatusMissionItem::Receive() {
    const Reply reply = co_await MissionActions::ClaimAchievement(m_achievementId);
    // Reset before the reply is judged, so that the player can try again after a failed claim.
    m_waitRequest = false;
    const Achievement* const mission = Rows<Achievement>()[m_achievementId];
    if (!reply.success() || !mission) co_return;
    // Redrawn even if the reply lists no rewards, since the claim itself succeeded.
    Init(*mission);
    if (!reply.body().Find("rewards")) co_return;
    const auto rewards = RewardInfo::Deserialize(reply.body().Object("rewards"));
    // A reward with a treasure ticket opens the treasure popup instead of the plain list of
    // rewards.
    if (Util::CheckTreasureTicketExist(mission).isTreasure)
        PopupTreasureSelectDirect::Show(rewards);
    else
        PopupGetReward::Show(rewards);
}

// ---- The button

void UserStatusMissionButton::Describe(engine::ComponentClass& type) {
    type.Operation("Open", &UserStatusMissionButton::OnBtnClick);
}
void UserStatusMissionButton::OnCreated() {
    // Added at creation and not when shown, because UpdateUI deactivates this very object and
    // later data must be able to bring it back.
    Mine().info->deserializeCallback.Add({this, &UserStatusMissionButton::UpdateUI});
    Mine().achievements->deserializeCallback.Add({this, &UserStatusMissionButton::UpdateUI});
    UpdateUI();
}
void UserStatusMissionButton::OnDestroyed() {
    Mine().info->deserializeCallback.Remove({this, &UserStatusMissionButton::UpdateUI});
    Mine().achievements->deserializeCallback.Remove({this, &UserStatusMissionButton::UpdateUI});
}
void UserStatusMissionButton::UpdateUI() {
    const auto missions = Missions();
    object().SetActive(!missions.empty());
    Util::SetUILabel(object().Find("Name"), Status() == UserStatus::NewbieUser ? "신규유저" : "복귀유저");
    const UserAchievements& achievements = *Mine().achievements;
    // Lit by the same IsFinished test that enables the button of a row, so the tag leads to a
    // reward that can be claimed.
    Util::SetObjectVisible(object().Find("newtag"),
                           std::ranges::any_of(missions, [&](const Achievement* mission) {
                               return achievements[mission->id] && achievements[mission->id]->IsFinished();
                           }));
}
