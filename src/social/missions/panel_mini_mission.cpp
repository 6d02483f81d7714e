/*
 * Fills two short lists of missions, both through ShowEntries. PanelMiniMission collects events in
 * a mark and rebuilds in OnUpdate, while PanelMainMissions redraws its common page at once when
 * the missions change. The latter also switches between that page and the battle's missions.
 */
#include "social/missions/panel_mini_mission.h"

#include "player/goods/user_season_passes.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "player/units/compare_func.h"
#include "player/user_options.h"
#include "social/missions/common_mission_info.h"
#include "social/missions/mission_info_ui.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

COMPONENT(PanelMiniMission)
COMPONENT(PanelMainMissions)

void PanelMiniMission::Listen(bool isOn) {
    const MyUserData& mine = Mine();
    for (engine::Event<>* const event :
         {&mine.commonMissions->updateCallback, &mine.commonMissions->deserializeCallback,
          &mine.userSeasonPasses->deserializeCashShopInfoCallback})
        if (isOn)
            event->Add({this, &PanelMiniMission::OnUpdateMissions});
        else
            event->Remove({this, &PanelMiniMission::OnUpdateMissions});
}

// Appends missions, those with a waiting reward first.
static void Append(std::vector<int>& ids, UserCommonMissions::List missions) {
    // The list came by value, so sorting it leaves the caller's order untouched.
    CompareFunc::Sort(missions, CompareFunc::ByUserCommonMission);
    for (const auto& mission : missions) ids.push_back(mission->missionId);
}

// Fills the children "1", "2" and so on, and hides those that are left.
static void ShowEntries(const engine::Object& entries, const std::vector<int>& ids) {
    // The layout decides how many missions fit: the loop ends at the first number that has no
    // child, so the children must be numbered from 1 without a gap. With two children, the ids 4,
    // 9, 12 show 4 and 9; the id 4 alone passes 0 to the second.
    for (std::size_t i = 0; engine::Object* const entry = entries.Find(std::to_string(i + 1)); ++i)
        entry->Get<CommonMissionInfo>()->UpdateData(i < ids.size() ? ids[i] : 0);
}

void PanelMiniMission::OnUpdate() {
    if (!std::exchange(m_isOld, false)) return;
    UserCommonMissions& missions = *Mine().commonMissions;
    missions.RefreshDailyMissions();
    std::vector<int> ids;
    // The order is the priority, because ShowEntries drops what doesn't fit: the epic mission,
    // then the day's, then the season's. Each group is sorted by itself, so a waiting reward never
    // lifts a mission above an earlier group.
    if (const auto epic = missions.GetEpicMission()) ids.push_back(epic->missionId);
    Append(ids, missions.GetUserDailyMissions(false));
    if (UserOptions::instance().seasonpassEnabled) Append(ids, missions.GetUserSeasonPassMissions(false));
    ShowEntries(object(), ids);
}

// ---- The pages

void PanelMainMissions::OnCreated() {
    // Added ahead of the early return, to match OnDestroyed, which removes it in any case.
    Mine().commonMissions->updateCallback.Add({this, &PanelMainMissions::ShowCommonMissions});
    auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true);
    if (!tabs) return;
    // Without battle missions the battle's tab is switched off, so the other one has to be
    // selected.
    const bool hasBattle = !UserData::GetMissionIds().empty();
    tabs->GetButton("BtnScenarioMission")->object().SetActive(hasBattle);
    tabs->OnTabChanged.Add({this, &PanelMainMissions::OnTabChanged});
    tabs->SelectTab(hasBattle ? "BtnScenarioMission" : "BtnCommonMission");
}
void PanelMainMissions::OnDestroyed() {
    Mine().commonMissions->updateCallback.Remove({this, &PanelMainMissions::ShowCommonMissions});
}
void PanelMainMissions::OnTabChanged(ZorvikButton& tab) {
    const bool isOfBattle = tab.object().name() == "BtnScenarioMission";
    engine::Object* const ofBattle = object().Find("ScenarioMission");
    Util::SetObjectVisible(object().Find("CommonMission"), !isOfBattle);
    Util::SetObjectVisible(ofBattle, isOfBattle);
    // The battle's page fills itself; without its object the common missions are filled instead.
    if (isOfBattle && ofBattle) return ofBattle->Get<MissionInfoUI>()->ShowCurrentMissions();
    ShowCommonMissions();
}
// Runs on each update of the missions too, even while the battle's page is open, so the common
// page is current when its tab is chosen.
void PanelMainMissions::ShowCommonMissions() {
    const UserCommonMissions& missions = *Mine().commonMissions;
    std::vector<int> ids;
    if (const auto epic = missions.GetEpicMission()) ids.push_back(epic->missionId);
    for (const auto& daily : missions.GetUserDailyMissions(false)) ids.push_back(daily->missionId);
    if (const engine::Object* const common = object().Find("CommonMission")) ShowEntries(*common, ids);
}
