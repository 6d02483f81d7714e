#include "social/missions/panel_mini_mission.h"

#include "player/compare_func.h"
#include "player/my_user_data.h"
#include "player/user_common_missions.h"
#include "player/user_options.h"
#include "player/user_season_passes.h"
#include "social/missions/common_mission_info.h"

COMPONENT(PanelMiniMission)

void PanelMiniMission::Listen(bool isOn) {
    const MyUserData& mine = MyUserData::instance();
    for (engine::Event<>* const event :
         {&mine.commonMissions->updateCallback, &mine.commonMissions->deserializeCallback,
          &mine.userSeasonPasses->deserializeCashShopInfoCallback})
        if (isOn)
            event->Add({this, &PanelMiniMission::OnUpdateMissions});
        else
            event->Remove({this, &PanelMiniMission::OnUpdateMissions});
}

// What can be taken comes first.
static void Append(std::vector<int>& ids, UserCommonMissions::List missions) {
    CompareFunc::Sort(missions, CompareFunc::ByUserCommonMission);
    for (const auto& mission : missions) ids.push_back(mission->missionId);
}

void PanelMiniMission::OnUpdate() {
    if (!std::exchange(m_isOld, false)) return;
    UserCommonMissions& missions = *MyUserData::instance().commonMissions;
    missions.RefreshDailyMissions();
    std::vector<int> ids;
    if (const auto epic = missions.GetEpicMission()) ids.push_back(epic->missionId);
    Append(ids, missions.GetUserDailyMissions(false));
    if (UserOptions::instance().seasonpassEnabled) Append(ids, missions.GetUserSeasonPassMissions(false));
    for (std::size_t i = 0; engine::Object* const entry = object().Find(std::to_string(i + 1)); ++i)
        entry->Get<CommonMissionInfo>()->UpdateData(i < ids.size() ? ids[i] : 0);
}
