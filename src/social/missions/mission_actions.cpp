/*
 * Claims rewards for missions and achievements and leads the player to where a mission is done. A
 * claim is checked locally, sent to the server, and shown from the rewards in the reply. The
 * claims run as routines on CommonMissionsDistribution, so they don't depend on the cell that was
 * tapped. For missions, levels are noted before the request and compared once the reward popups
 * are closed.
 */
#include "social/missions/mission_actions.h"

#include "core/loaded_scene_check_util.h"
#include "data/tables/missions.h"
#include "heroes/treasures/popup_treasure_select.h"
#include "heroes/treasures/ticket_choice.h"
#include "player/goods/user_season_passes.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "social/missions/popup_mission_complete.h"
#include "ui/celebrations/rank_up_effect.h"
#include "ui/navigation/common_mission_short_cut.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"

// Must be made before the request whose gains are to be celebrated, since later levels are
// measured against these two numbers.
LevelsBefore::LevelsBefore()
    : m_level(Mine().info->level()), m_seasonPassLevel(Mine().userSeasonPasses->GetCurrentLevel()) {}

// Moves only the pass's starting point up to now; the player's own level is still compared with
// the old one.
void LevelsBefore::ForgetPass() { m_seasonPassLevel = Mine().userSeasonPasses->GetCurrentLevel(); }
// The player's effect is shown once however many levels were gained, whereas the pass's effect is
// given the number: from 3 to 5 passes 2.
void LevelsBefore::CelebrateNewOnes() const {
    if (Mine().info->level() > m_level) RankUpEffect::ShowRankUpEffect();
    const int passLevels = Mine().userSeasonPasses->GetCurrentLevel() - m_seasonPassLevel;
    if (passLevels > 0) RankUpEffect::ShowSeasonPassLevelUpEffect(passLevels);
}

// ---- Rewards

static engine::Routine UntilClosed(engine::Ref<PopupMissionComplete> popup) {
    // The reference turns empty when the popup is gone, which is what ends the wait.
    co_await engine::Until([popup] { return !popup; });
}

// Shows the mission's own reward, and then the one that its score has reached.
static engine::Routine ShowRewards(int missionId, Reply reply, LevelsBefore before) {
    // The reply and the levels are taken by value, because this routine outlives the one that
    // started it and waits while popups are open.
    const JsonObject body = reply.body(), rewards = body.Object("rewards");
    if (PopupMissionComplete* const popup = PopupMissionComplete::Open()) {
        popup->UpdateMissionUI(Rows<CommonMission>()[missionId],
                               RewardInfo::Deserialize(rewards.Object("missionReward")),
                               body.Get("mail", false));
        co_await UntilClosed(popup);
    }
    // Without a score reward both the short pause and the second popup are skipped, and the
    // routine goes straight on to the levels.
    const auto ofScore = RewardInfo::Deserialize(rewards.Object("exploitReward"));
    if (!ofScore.empty()) co_await engine::RealSeconds(0.2f);
    if (PopupMissionComplete* const popup = ofScore.empty() ? nullptr : PopupMissionComplete::Open()) {
        popup->UpdateExploitRewardUI(body.Get("commonReward", 0), ofScore);
        co_await UntilClosed(popup);
    }
    // PanelMissions celebrates new levels itself, when it closes.
    if (!UIComponents::instance().IsActiveSelf("PanelMissions")) before.CelebrateNewOnes();
}

static engine::Routine Take(int missionId) {
    // Taken before the request, so that levels gained through the reply count as new.
    const LevelsBefore before;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/commonMission/CompleteMission", {{"missionId", missionId}});
    // The server may answer with success and still give nothing, because the daily missions were
    // reset in the meantime. This case has to be tested before the one that shows rewards.
    if (reply.success() && reply.body().Get("reset", false)) {
        PanelPopup1BtnConfirm::ShowPopup("안내", "일일 임무가 초기화되어 보상을 획득할 수 없습니다.");
    } else if (reply.success()) {
        CommonMissionsDistribution::CheckCommonMissionComplete(missionId);
        CommonMissionsDistribution::instance().StartRoutine(ShowRewards(missionId, reply, before));
    }
    // Raised whatever the outcome. It doesn't wait for the popups, since ShowRewards runs as a
    // routine of its own.
    Mine().commonMissions->updateCallback.Raise();
}

void MissionActions::TakeReward(int missionId) {
    const UserCommonMissions& missions = *Mine().commonMissions;
    const auto& held = missions[missionId];
    // The request runs on a singleton, since rows of the screen come and go meanwhile.
    if (held && missions.IsCompleted(*held) && !held->AcceptedReward())
        CommonMissionsDistribution::instance().StartRoutine(Take(missionId));
}

// ---- Achievements

engine::RoutineOf<Reply> MissionActions::ClaimAchievement(int achievementId) {
    // Each refusal returns a dropped reply, so callers need to test only success(). In battle the
    // player is told why.
    if (LoadedSceneCheckUtil::isBattleMap()) {
        PanelPopupCenterText::Show("전투 중에는 아이템 받기가 불가능합니다.", 1,
                                   EnumData::PanelPopupCenterTextColor::red);
        co_return Reply::Dropped();
    }
    const auto& held = (*Mine().achievements)[achievementId];
    const Achievement* const row = Rows<Achievement>()[achievementId];
    // The achievement must be held, known to the table and finished before the player is asked to
    // choose anything.
    if (!held || !row || !held->IsFinished()) co_return Reply::Dropped();
    const auto chosen = co_await TicketChoice::Ask(
        RewardInfo::GetRewardInfos(row->reward0, EnumData::RewardType{row->type0}));
    // No value means that the choice was given up, and nothing is sent. That differs from a value
    // of 0, with which the claim goes ahead without a selectedId.
    if (!chosen) co_return Reply::Dropped();
    RequestArguments arguments{{"achieveId", achievementId}};
    if (*chosen != 0) arguments.emplace_back("selectedId", *chosen);
    co_return co_await HttpRequest::SendAndWait("/achievement/CompleteAchievement", arguments);
}

// Holds the reference across the server's answer, so it must point to something that lasts, such
// as the table row that TakeAchievement passes. Rewards with a treasure ticket get a popup of
// their own.
static engine::Routine Take(const Achievement& achievement) {
    const Reply reply = co_await MissionActions::ClaimAchievement(achievement.id);
    if (!reply.success()) co_return;
    const auto rewards = RewardInfo::Deserialize(reply.body().Object("rewards"));
    if (Util::CheckTreasureTicketExist(&achievement).isTreasure)
        PopupTreasureSelectDirect::Show(rewards);
    else if (PopupMissionComplete* const popup = PopupMissionComplete::Open())
        popup->UpdateAchievementUI(&achievement, rewards);
}
void MissionActions::TakeAchievement(int achievementId) {
    if (const Achievement* const achievement = Rows<Achievement>()[achievementId])
        CommonMissionsDistribution::instance().StartRoutine(Take(*achievement));
}

// ---- Leading to where a mission can be done

void MissionActions::GoTo(const CommonMission& mission) {
    // The map is checked before the level, so a player who fails both is told only about the map.
    if (!LoadedSceneCheckUtil::isWorldMap())
        return PanelPopupCenterText::Show("바로 가기 기능은 전략 지도에서만 이용할 수 있습니다.", 1);
    if (Mine().info->level() < mission.minRank) return CommonMissionShortCut::ShowLimitMessge();
    CommonMissionShortCut::ShortCut(EnumData::ShortCutType{mission.quick}, mission.quickdetail,
                                    {.tutorialId = mission.checkTutorId1, .closeAllPanelPopup = true});
}
