/*
 * Fills one mission cell from the mission table and the player's own progress, and answers its
 * buttons. UpdateData stores the id and writes texts, gauge and rewards into child objects found
 * by name; ShowButtons then decides which buttons appear. The handlers work from the stored id, so
 * they act on whatever mission the cell showed last. Taking a reward and moving to a mission are
 * passed on to MissionActions, while the exchange is carried out here as a routine that asks the
 * player first and the server second.
 */
#include "social/missions/common_mission_info.h"

#include "commerce/season_pass/popup_season_pass_pay.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/tables/missions.h"
#include "engine/widgets/label.h"
#include "net/http_request.h"
#include "player/goods/reward_info.h"
#include "player/goods/user_season_passes.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "player/user_daily_counts.h"
#include "player/user_info.h"
#include "social/missions/mission_actions.h"
#include "ui/navigation/common_mission_short_cut.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"

COMPONENT(CommonMissionInfo)

static const CommonMission* Find(int id) { return Rows<CommonMission>()[id]; }
static bool IsOf(const CommonMission& mission, EnumData::CommonMissionType type) {
    return mission.category == ToInt(type);
}

void CommonMissionInfo::Describe(engine::ComponentClass& type) {
    type.Operation("OnCompleteMission", &CommonMissionInfo::OnCompleteMission);
    type.Operation("OnClickMove", &CommonMissionInfo::OnClickMove);
    type.Operation("OnClickSeasonPass", &CommonMissionInfo::OnClickSeasonPass);
    type.Operation("OnChangeMissionClicked", &CommonMissionInfo::OnChangeMissionClicked);
}

// The id is stored even when no row is found, and the object is switched off before the early
// return. Cells are filled again with other missions, so a shown one has to be switched on here as
// well.
void CommonMissionInfo::UpdateData(const int& missionId) {
    m_missionId = missionId;
    const CommonMission* const mission = Find(missionId);
    object().SetActive(mission != nullptr);
    if (!mission) return;
    // A mission that the player doesn't hold counts as 0. Progress beyond the goal is cut off: 12
    // of 10 is shown as 10 / 10 and fills the gauge exactly.
    const auto& held = (*Mine().commonMissions)[missionId];
    const int value = std::min(held ? held->value : 0, mission->countVal);

    constexpr engine::Color ofPass{0, 0.592f, 1}, ofOthers{1, 0.847f, 0};
    Util::SetUILabel(object().Find("Title"),
                     IsOf(*mission, EnumData::CommonMissionType::SEASONPASS) ? ofPass : ofOthers,
                     mission->name);
    Util::SetUILabel(object().Find("Desc"), {mission->desc, Util::Commify(mission->countVal)});
    Util::SetUILabel(object().Find("Summary"), mission->summary);
    // The gauge text that follows has three cases: progress for a held mission, the required level
    // if the player is below minRank, and otherwise a note that the mission hasn't started.
    Util::SetUISprite(object().Find("Icon"), mission->icon);
    // Nothing is counted before the player holds the mission.
    Util::SetUILabel(object().Find("Gauge/Value"),
                     held ? LocalizedText("{0} / {1}", Util::Commify(value), Util::Commify(mission->countVal))
                     : Mine().info->level() < mission->minRank
                         ? LocalizedText("군주 레벨 {0} 이상 필요합니다.", mission->minRank)
                         : LocalizedText("시작 전"));
    // A goal of 0 would divide by zero, so it leaves the gauge empty. Otherwise the share is used:
    // 3 of 4 sets 0.75.
    if (const engine::Object* const gauge = object().Find("Gauge"))
        gauge->Get<engine::ProgressBar>()->SetValue(
            mission->countVal > 0 ? static_cast<float>(value) / static_cast<float>(mission->countVal) : 0);
    if (engine::Object* const score = object().Find("Score"))
        Util::SetUILabel(score,
                         {"임무 점수 : {0}", Util::GetGoodsReward(mission, EnumData::GoodsType::Exploit)});
    // The same list serves three parts of the template: a row of small icons, the name of the
    // first reward, and the first reward as a single icon. An empty list clears the name, since
    // front() may not be called on it.
    const auto rewards = RewardInfo::GetRewardInfos(mission->reward0, EnumData::RewardType{mission->type0});
    Util::AddRewardUI(object().Find("Items"), rewards, {.scale = 0.7f, .depth = 10, .showLimit = 3});
    Util::SetUILabel(object().Find("ItemName"),
                     rewards.empty() ? LocalizedText() : LocalizedText(rewards.front().GetName()));
    // A tap on the reward's icon counts as a tap on the mission.
    Util::AddRewardUI(object().Find("FirstItem"), rewards,
                      {.depth = 10, .showFirstOne = true, .takesTaps = false});
    ShowButtons(*mission);
}

// Sets each part both on and off, because the cell may still carry the state of the mission it
// showed before. A mission that isn't held is neither taken, finished nor ready.
void CommonMissionInfo::ShowButtons(const CommonMission& mission) const {
    using enum EnumData::CommonMissionType;
    const UserCommonMissions& missions = *Mine().commonMissions;
    const auto& held = missions[mission.id];
    const bool isTaken = held && held->AcceptedReward(), isFinished = held && held->IsCompleted();
    // Only season pass missions can be closed, namely until the pass is bought. A finished pass
    // mission without the purchase shows BtnSeasonPass, while BtnComplete and Notice stay hidden.
    const bool isOpen = !IsOf(mission, SEASONPASS) || Mine().userSeasonPasses->cashshopItemPurchased();
    const bool isReady = isOpen && held && missions.IsCompleted(*held) && !isTaken;

    Util::SetObjectVisible(object().Find("Clear"), isTaken);
    Util::SetObjectVisible(object().Find("Notice"), isReady);
    // Visibility and use are decided apart: a finished mission whose reward was taken can still
    // show the button, but isReady is false then and disables it.
    Util::SetObjectVisible(object().Find("BtnComplete"), isFinished && isOpen);
    Util::SetButtonEnable(object().Find("BtnComplete"), isReady);
    Util::SetObjectVisible(object().Find("BtnSeasonPass"), !isOpen);
    // Only unfinished missions of the NORMAL category can be exchanged.
    Util::SetObjectVisible(object().Find("BtnUnDo"), !isFinished && IsOf(mission, NORMAL));

    engine::Object* const way = object().Find("BtnShortCut");
    // A quick value of 0 means that the mission has no place to lead to, so the button is left
    // out. For a mission that isn't held it may be visible but is disabled.
    Util::SetObjectVisible(way, !isFinished && isOpen && mission.quick != 0);
    Util::SetButtonEnable(way, held && CommonMissionShortCut::IsMoveButtonEnable(mission));
    // Outside the world map the button is grey, since the way begins there.
    Util::SetUISpriteColor(
        way, LoadedSceneCheckUtil::isWorldMap() ? engine::Color() : engine::Color{0.55f, 0.55f, 0.55f});
}

void CommonMissionInfo::OnCompleteMission() { MissionActions::TakeReward(m_missionId); }
// The row is dereferenced unchecked. This relies on UpdateData, which hides the cell, and its
// buttons with it, when the id has no row.
void CommonMissionInfo::OnClickMove() { MissionActions::GoTo(*Find(m_missionId)); }
void CommonMissionInfo::OnClickSeasonPass() { PopupSeasonPassPay::Show(); }

// ---- Exchanging the mission

void CommonMissionInfo::OnChangeMissionClicked() { StartRoutine(AskForAnother()); }

// Asks for consent and then has the server exchange the mission. The id is copied first, because
// the cell may be given another mission while the popup is open or the request is under way.
engine::Routine CommonMissionInfo::AskForAnother() {
    const int missionId = m_missionId;
    // Read once, before the popup: the same number decides whether to ask at all and is shown on
    // the button. With none left the player gets only a notice, and no request is sent.
    const int left = Mine().dailyCounts->GetRemainedCommonMissionResetCount();
    if (left <= 0) {
        PanelPopup1BtnConfirm::ShowPopup("임무 교체",
                                         "교체 횟수를 모두 사용하셨습니다.\n교체 횟수는 매일 초기화됩니다.");
        co_return;
    }
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return;
    constexpr int triesADay = ClientConst::MAX_COMMON_MISSION_RESET_COUNT;
    popup->SetTitle("임무 교체");
    popup->SetLabel2(
        {"[00ff00]{0}[ffffff]를 포기하고 다른 임무로 교체합니다.\n하루 {1}회 임무 교체를 시도할 수 "
         "있습니다.",
         Find(missionId)->name, triesADay});
    popup->SetYes({"임무 교체\n(남은 횟수:{0})", left});
    // The button's text has a line break before the remaining count, so its label needs room for
    // two lines.
    if (auto* const label = Util::GetSpecificComponent<engine::Label>(popup->Part("2btn/btn_yes"), "Label"))
        label->style.maxLines = 2;
    popup->ShowPanel();
    // Any answer but yes ends the routine before the server hears of it.
    if (!co_await WaitForYes(popup)) co_return;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/commonMission/changeMission", {{"missionId", missionId}});
    // The cell doesn't redraw itself; raising the callback leaves that to the listeners. After a
    // failed request nothing is raised.
    if (reply.success()) Mine().commonMissions->updateCallback.Raise();
}
