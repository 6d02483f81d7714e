/*
 * Shows how many grades the player has achieved in the storybook and mode that TheBattle()
 * currently holds, and lets the player claim the next reward. The panel takes its numbers from the
 * player's scenarios and claim history. A claim looks up the next reward again, lets the player
 * choose if there is something to choose, asks the server and hands the panel's refresh to the
 * reward popup. The list popup is built from the StoryMission table instead, and uses the claim
 * history to dim what has been received.
 */
#include "social/stages/storybook_grade_rewards_ui.h"

#include "core/battle/scene_data_pipe.h"
#include "core/looks/prefabs_lib.h"
#include "core/rounding.h"
#include "data/tables/story.h"
#include "engine/widgets/grid.h"
#include "heroes/treasures/ticket_choice.h"
#include "net/http_request.h"
#include "player/missions/user_scenarios.h"
#include "player/missions/user_storybook_reward_histories.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"

COMPONENT(StorybookGradeRewardsUI)
COMPONENT(StorybookGradeRewardsList)

namespace {

// Reads the selection from TheBattle() at the moment of the call, so storybook and mode must be
// set there before the panel or the list is filled.
int CurrentGrades() {
    return Mine().scenarios->GetAchievedGradesCount(TheBattle().storybookId, TheBattle().scenarioModeLevel);
}
const UserStorybookRewardHistories& Claims() { return *Mine().storybookRewardHistories; }

}  // namespace

void StorybookGradeRewardsUI::Describe(engine::ComponentClass& type) {
    type.Operation("RewardListBtnClicked", &StorybookGradeRewardsUI::RewardListBtnClicked);
    type.Operation("ReceiveReward", &StorybookGradeRewardsUI::ReceiveReward);
}

void StorybookGradeRewardsUI::UpdateUI() {
    const int grades = CurrentGrades(), total = Util::GetTotalScenarioMissionCount(TheBattle().storybookId);
    // A storybook without missions gives 0 instead of a division by zero. With 7 of 30 grades the
    // part is 0.233, so the label reads "23%".
    const float part = total > 0 ? static_cast<float>(grades) / static_cast<float>(total) : 0;
    Util::SetUILabel(object().Find("Bar/Text"), {"{0}/{1}", grades, total});
    Util::SetUILabel(object().Find("Percentage"), {"{0}%", RoundToInt(part * 100)});
    Util::SetUIGauge(object().Find("Bar/Fill"), part);
    const auto next = Claims().GetNextGradeReward(TheBattle().storybookId, TheBattle().scenarioModeLevel);
    if (next) {
        // A copy, because the count is overwritten for display. A reward with min 5 and max 5 is a
        // fixed amount and shows 5; one with a real range keeps the count it came with.
        RewardInfo reward = next->reward;
        if (reward.min == reward.max) reward.count = reward.min;
        Util::AddRewardUI(object().Find("Reward"), reward, {.scale = 0.55f, .depth = 40});
    }
    // Once no reward is left, its picture and its progress label disappear together; the label's
    // text is then left as it was.
    Util::SetObjectVisible(object().Find("Reward"), next.has_value());
    Util::SetObjectVisible(object().Find("Next"), next.has_value());
    if (next) Util::SetUILabel(object().Find("Next"), {"{0} / {1}", grades, next->gradeCount});
    // With a next reward at 15 grades, the button is off at 14 and on from 15. Without a next
    // reward it is off.
    Util::SetButtonEnable(object().Find("BtnReceive"), next && grades >= next->gradeCount);
}

void StorybookGradeRewardsUI::RewardListBtnClicked() { StorybookGradeRewardsList::Show(); }

engine::Routine StorybookGradeRewardsUI::RequestReward() {
    using enum EnumData::ItemType;
    const auto next = Claims().GetNextGradeReward(TheBattle().storybookId, TheBattle().scenarioModeLevel);
    // The button's state may be out of date by now, so the claim doesn't rely on it.
    if (!next) co_return;
    // An empty answer means that nothing was chosen, and the claim ends before anything is sent. A
    // value of 0 is an answer too, but it is left out of the request below.
    const auto chosen = co_await TicketChoice::Ask({next->reward});
    if (!chosen) co_return;
    RequestArguments arguments{{"storybookId", TheBattle().storybookId},
                               {"gradeCount", next->gradeCount},
                               {"isHard", ToInt(TheBattle().scenarioModeLevel)}};
    if (*chosen != 0) arguments.emplace_back("selectedId", *chosen);
    const Reply reply =
        co_await HttpRequest::SendAndWait("/storybookReward/requestStorybookGradeReward", arguments);
    if (!reply.success()) co_return;
    // A reply can succeed as a request and still refuse the claim, so this is checked before the
    // rewards are read.
    if (const JsonObject told = reply.With("requestError"); told.Find("requestError")) {
        const std::string error = told.Object("requestError").Get("errorType", "");
        if (error == "lack grade") PanelPopupCenterText::Show("획득 인장이 부족합니다.", 1);
        if (error == "already provided") PanelPopupCenterText::Show("이미 보상을 받았습니다.", 1);
        co_return;
    }
    const auto rewards = RewardInfo::Deserialize(reply.With("rewardSet").Object("rewardSet"));
    // The panel is refreshed through the popup's callback, not here, so it still shows the old
    // reward while this routine ends.
    if (!rewards.empty()) Util::ShowGetRewardPopup(rewards, {this, &StorybookGradeRewardsUI::UpdateUI});
}

// ---- StorybookGradeRewardsList

void StorybookGradeRewardsList::Show() {
    struct Step {
        int grades;
        RewardInfo reward;
    };
    std::vector<Step> steps;
    for (const StoryMission& ladder : Rows<StoryMission>()) {
        if (ladder.storyID != TheBattle().storybookId ||
            ladder.storyType != ToInt(TheBattle().scenarioModeLevel))
            continue;
        // The columns missionCount, reward and rewardType belong together by index: entry i of
        // each describes one step. A step shows the first of its rewards, and a step without
        // rewards is left out.
        for (int i = 0; i < static_cast<int>(ladder.missionCount.size()); ++i) {
            const auto rewards =
                RewardInfo::GetRewardInfos(ladder.reward[i], EnumData::RewardType{ladder.rewardType[i]});
            if (!rewards.empty()) steps.push_back({ladder.missionCount[i], rewards[0]});
        }
    }
    // Must come before steps.back() is used below; it also keeps an empty popup from being
    // created.
    if (steps.empty()) return;
    // After sorting, the last step has the highest grade count and serves as the final reward.
    // Steps with equal counts stay in table order.
    std::ranges::stable_sort(steps, {}, &Step::grades);
    auto* const popup =
        Util::InstantiateOnUIRoot<StorybookGradeRewardsList>(PrefabsLib::popupStampRewardList());
    engine::Object* const grid = popup ? popup->object().Find("List/Scroll View/Grid") : nullptr;
    if (!grid) return;
    Util::AddRewardUI(popup->object().Find("Final/Reward"), steps.back().reward);
    Util::SetUILabel(popup->object().Find("Final/Name"), {"최종보상 : {0}", steps.back().reward.GetName()});
    Util::SetUILabel(popup->object().Find("Final/State"),
                     {"({0}/{1})", CurrentGrades(), steps.back().grades});
    for (const auto& [grades, reward] : steps) {
        engine::Object* const row = Util::InstantiateOn(PrefabsLib::popupStampRewardListItem(), grid);
        if (!row) break;
        Util::SetUILabel(row->Find("Grade"), {"x{0}", grades});
        Util::AddRewardUI(row->Find("Reward"), reward, {.scale = 0.65f, .depth = 20});
        Util::SetUILabel(row->Find("Name"), reward.GetNameWithAmount());
        Util::SetObjectVisible(
            row->Find("Dim"),
            Claims().IsAlreadyAchievedReward(TheBattle().storybookId, grades, TheBattle().scenarioModeLevel));
    }
    // The rows are arranged once, after they have all been added, and before the popup is shown.
    if (auto* const layout = grid->Get<engine::Grid>()) layout->Reposition();
    popup->ShowPanel();
}
