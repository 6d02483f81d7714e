/*
 * Fills the window of achievements and missions from the player's data. The window listens to the
 * data's events, but an event only marks it as old; OnUpdate then redraws the visible page, the
 * title and both badges in one go. The list of achievements is rebuilt from the records each time
 * and passes bare ids to a reuse grid, whose cells look up the record by id. A change of tab or of
 * the hide toggle goes through the same rebuild.
 */
#include "social/missions/panel_achievement.h"

#include "core/build.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/achievement_filters.h"
#include "data/tables/missions.h"
#include "engine/widgets/progress_bar.h"
#include "engine/widgets/toggle.h"
#include "net/platform.h"
#include "net/plugin_manager.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "player/user_daily_counts.h"
#include "social/missions/common_mission_info.h"
#include "social/missions/mission_actions.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/goods/reward_item_ui.h"

COMPONENT(PanelAchievement)
COMPONENT(AchievementInfo)
COMPONENT(PanelCommonMission)
COMPONENT(PanelAchievementCommonMission)

using EnumData::AchievementCategory;

// The label caps the value, so 12 of 10 reads "10 / 10". A goal of 0 leaves the bar empty instead
// of dividing by zero.
static void ShowProgress(const engine::Object& place, int value, int most) {
    Util::SetUILabel(place.Find("Gauge/Value"),
                     {"{0} / {1}", Util::Commify(std::min(value, most)), Util::Commify(most)});
    if (auto* const bar = Util::GetSpecificComponent<engine::ProgressBar>(&place, "Gauge"))
        bar->SetValue(most > 0 ? static_cast<float>(value) / static_cast<float>(most) : 0);
}

// ---- The list of achievements

void PanelAchievement::Describe(engine::ComponentClass& type) {
    type.Operation("UpdateShowHide", &PanelAchievement::UpdateShowHide);
    type.Operation("OnClickGoogleAchieve", &PanelAchievement::OnClickGoogleAchieve);
}
void PanelAchievement::OnCreated() {
    if (auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true)) {
        // The handler is added before the tab is selected, so that a change raised by SelectTab is
        // heard and fills the list.
        tabs->OnTabChanged.Add({this, &PanelAchievement::OnCategoryChanged});
        tabs->SelectTab("All");
    }
    // The toggle takes over the field's starting value, so that the mark and the filter agree from
    // the beginning.
    if (auto* const toggle = object().GetInChildren<engine::Toggle>(true)) toggle->SetValue(m_isHideComplete);
    Util::SetObjectVisible(object().Find("BtnGames"), Platform::instance().HasGames());
}
void PanelAchievement::OnCategoryChanged(ZorvikButton& button) {
    // The tab buttons must bear the names of the AchievementCategory values, as the name is
    // parsed; one that doesn't parse shows all categories.
    m_category = ParseEnum<AchievementCategory>(button.object().name()).value_or(AchievementCategory::All);
    UpdateAchievements();
    // Another category is another list, so it starts from the top. UpdateAchievements itself
    // leaves the position alone, as it also runs when data changes while the player scrolls.
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->SetPostion(0);
}
void PanelAchievement::UpdateShowHide() {
    // The new value comes from the toggle that is current, so this has to run as a toggle's
    // operation and not as a plain call.
    m_isHideComplete = engine::Toggle::current()->value();
    UpdateAchievements();
}

// Opens the device's own list of achievements.
void PanelAchievement::OnClickGoogleAchieve() {
    if (PluginManager::QBGpgsIsLogin()) return PluginManager::QBGpgsShowAchievement();
    PanelPopupCenterText::ShowCenterMiddle("먼저 Google Play Game Service 로그인을 해야합니다.", 1.6f);
}

// One pass makes both the totals and the list. The totals cover every listed achievement whatever
// the tab and the toggle say; only the list is filtered. With 40 listed and 10 taken, the gauge
// reads "10 / 40" on each tab.
void PanelAchievement::UpdateAchievements() {
    const auto& listed = AchievementFilters::instance().normalAchievements;
    int taken = 0, waiting = 0, all = 0;
    std::vector<const UserAchievement*> shown;
    for (const auto& held : *Mine().achievements) {
        const Achievement* const row = held->achievement();
        // The 0 only keeps a missing row from being read here; the next test skips such a record.
        const AchievementCategory category{row ? row->category : 0};
        if (!row || !Util::OpenedContentByCountryCode(row->country) ||
            std::ranges::count(listed, category) == 0)
            continue;
        // A reward_date of MinValue stands for a reward that has not been taken.
        const bool isTaken = held->reward_date != DateTime::MinValue;
        ++all;
        taken += isTaken;
        waiting += held->IsFinished();
        // Hiding goes by the taken reward and not by the reached goal, so an achievement whose
        // reward still waits stays in the list.
        if ((m_category == AchievementCategory::All || m_category == category) &&
            !(m_isHideComplete && isTaken))
            shown.push_back(held.get());
    }
    // False sorts before true, so finished ones lead, and ids decide within each group. If only 5
    // of the ids 3, 5 and 8 is finished, the order is 5, 3, 8.
    std::ranges::sort(shown, {}, [](const UserAchievement* held) {
        return std::pair(!held->IsFinished(), held->achievementId);
    });
    std::vector<int> ids;
    for (const UserAchievement* const held : shown) ids.push_back(held->achievementId);
    // This has to come before the grid takes the ids, because they are moved away there.
    Util::SetObjectVisible(object().Find("Empty"), ids.empty());
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(std::move(ids));
    Util::SetUILabel(object().Find("Waiting"), {"받을 보상 {0}", waiting});
    ShowProgress(object(), taken, all);
}

// ---- A row of the list

void AchievementInfo::Describe(engine::ComponentClass& type) {
    type.Operation("OnComplete", &AchievementInfo::OnComplete);
}
// Cells are used again for other achievements while the list scrolls, so whatever is shown for one
// id has to be set or cleared for the next. An id without a record or row leaves the old content
// in place.
void AchievementInfo::UpdateData(const int& achievementId) {
    m_achievementId = achievementId;
    const auto& held = (*Mine().achievements)[achievementId];
    const Achievement* const row = held ? held->achievement() : nullptr;
    if (!row) return;
    const bool isTaken = held->reward_date != DateTime::MinValue;
    Util::SetUILabel(object().Find("Title"), row->name);
    // A hidden achievement keeps its condition secret until the reward is taken; reaching the goal
    // alone doesn't reveal it.
    Util::SetUILabel(object().Find("Desc"), row->isHidden == 1 && !isTaken
                                                ? LocalizedText("업적 조건이 알려지지 않았습니다")
                                                : LocalizedText(row->desc, row->countVal));
    Util::SetUISprite(object().Find("Icon"), row->icon);
    ShowProgress(object(), held->value, row->countVal);
    Util::AddRewardUI(object().Find("Items"),
                      RewardInfo::GetRewardInfos(row->reward0, EnumData::RewardType{row->type0}),
                      {.scale = 0.7f, .depth = 10, .showLimit = 3});
    // The button has three states: disabled while the goal is open, enabled once finished, and
    // replaced by the "Clear" mark after the reward is taken.
    Util::SetButtonEnable(object().Find("BtnComplete"), held->IsFinished());
    Util::SetObjectVisible(object().Find("BtnComplete"), !isTaken);
    Util::SetObjectVisible(object().Find("Clear"), isTaken);
}
void AchievementInfo::OnComplete() { MissionActions::TakeAchievement(m_achievementId); }

// ---- The missions

void PanelCommonMission::InitMissions() {
    const UserCommonMissions& missions = *Mine().commonMissions;
    // Slot 0 belongs to the epic mission, even when there is none, and the normal ones follow. A 0
    // marks an empty slot.
    std::array<int, ClientConst::MAX_EPIC_COMMONMISSION + ClientConst::MAX_NORMAL_COMMONMISSION> shown{};
    if (const auto epic = missions.GetEpicMission()) shown[0] = epic->missionId;
    const auto normal = missions.GetNormalMissions();
    // The shift by one skips the epic slot: normal missions 7 and 9 go to slots 1 and 2. The loop
    // ends at whichever runs out first, so missions beyond the slots are not shown.
    for (std::size_t i = 1; i < shown.size() && i <= normal.size(); ++i) shown[i] = normal[i - 1]->missionId;
    // Empty slots are passed on as well, so that an entry drops a mission that is gone, and its
    // lock appears.
    for (std::size_t i = 0; i < shown.size(); ++i) {
        if (auto* const entry =
                Util::GetSpecificComponent<CommonMissionInfo>(&object(), "List" + std::to_string(i)))
            entry->UpdateData(shown[i]);
        Util::SetObjectVisible(object().Find("Lock" + std::to_string(i)), shown[i] == 0);
    }

    // The rewards' ids follow each other without a gap from firstReward, so the position gives the
    // id, while the icon names count from 1.
    constexpr int mostScore = ClientConst::MAX_EXPLOIT, rewards = ClientConst::MAX_REWARD_EXPLOIT,
                  firstReward = 7069001;
    const int score = Mine().info->exploit;
    const engine::Object* const bottom = object().Find("Bottom");
    if (!bottom) return;
    ShowProgress(*bottom, score, mostScore);
    // The whole-number division gives how many rewards the score has reached. If there were 5
    // rewards up to a score of 100, a score of 59 would give 59 * 5 / 100 = 2, so rewards 0 and 1
    // count as reached. Multiplying first matters: 59 / 100 would already be 0.
    for (int i = 0; i < rewards; ++i)
        if (auto* const reward =
                Util::GetSpecificComponent<ExploitRewardUI>(bottom, "Reward" + std::to_string(i)))
            reward->UpdateUI(firstReward + i, Format("icon_mission_reward_0{0}", i + 1),
                             i < score * rewards / mostScore);
}

// ---- The window

void PanelAchievementCommonMission::ShowMainPanel() {
    if (auto* const panel =
            Util::InstantiateOnUIRoot<PanelAchievementCommonMission>(PrefabsLib::achievementPanel()))
        panel->ShowPanel();
}

void PanelAchievementCommonMission::OnCreated() {
    Listen(true);
    if (auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "Tabs")) {
        tabs->OnTabChanged.Add({this, &PanelAchievementCommonMission::OnTabChanged});
        tabs->SelectTab("BtnAchievement");
    }
}
// Adding and removing share one list of events, so that each handler added in OnCreated is removed
// in OnDestroyed. A new event belongs in this list, or it could call a window that is gone.
void PanelAchievementCommonMission::Listen(bool isOn) {
    for (engine::Event<>* const event :
         {&Mine().commonMissions->updateCallback, &Mine().commonMissions->deserializeCallback,
          &Mine().achievements->updateAchieveFinishCallback, &Mine().achievements->deserializeCallback,
          &Mine().dailyCounts->deserializeCallback})
        if (isOn)
            event->Add({this, &PanelAchievementCommonMission::UpdateUI});
        else
            event->Remove({this, &PanelAchievementCommonMission::UpdateUI});
}
void PanelAchievementCommonMission::OnTabChanged(ZorvikButton& button) {
    // Any button other than "BtnMission" leads to the achievements. The page itself changes at the
    // next OnUpdate.
    m_showsMissions = button.object().name() == "BtnMission";
    UpdateUI();
}

static void ShowBadge(engine::Object* badge, int count) {
    Util::SetObjectVisible(badge, count > 0);
    if (badge) Util::SetUILabel(badge->Find("Count"), std::to_string(count));
}

void PanelAchievementCommonMission::OnUpdate() {
    // The mark is cleared before the work, so a change reported during the redraw is kept for the
    // next update. It starts as true, which gives the first drawing.
    if (!std::exchange(m_isOld, false)) return;
    engine::Object* const achievements = object().Find("Achievement");
    engine::Object* const missions = object().Find("Mission");
    Util::SetObjectVisible(achievements, !m_showsMissions);
    Util::SetObjectVisible(missions, m_showsMissions);
    // Only the visible page is filled; the other one may be out of date until its tab is chosen,
    // which marks the window as old again.
    if (m_showsMissions && missions) missions->Get<PanelCommonMission>()->InitMissions();
    if (!m_showsMissions && achievements) achievements->Get<PanelAchievement>()->UpdateAchievements();
    Util::SetUILabel(object().Find("Title/Label"), m_showsMissions ? "임무" : "업적");
    // Both badges are refreshed whichever page is open, since they tell about the page that is out
    // of sight too.
    ShowBadge(object().Find("Tabs/BtnMission/num"), Mine().commonMissions->GetCompleteMissionsCount());
    ShowBadge(object().Find("Tabs/BtnAchievement/num"), Mine().achievements->GetFinishedAchievementsCount());
}
