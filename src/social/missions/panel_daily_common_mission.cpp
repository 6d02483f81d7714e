/*
 * Shows the missions of the day in a popup, the leading one apart from the rest. Show refreshes
 * the missions and creates the window only if there are daily ones. From then on events merely
 * mark it as old, and OnUpdate refreshes again and rebuilds both parts.
 */
#include "social/missions/panel_daily_common_mission.h"

#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/tables/missions.h"
#include "player/goods/user_season_passes.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "social/missions/common_mission_info.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"

COMPONENT(PanelDailyCommonMission)

void PanelDailyCommonMission::Show() {
    Mine().commonMissions->RefreshDailyMissions();
    // Only daily missions count here: with none of them the window stays shut, even if the
    // season's pass has some.
    if (Mine().commonMissions->GetUserDailyMissions(true).empty()) {
        PanelPopup1BtnConfirm::ShowPopup("알림", "진행 가능한 일일 임무가 없습니다.",
                                         {.ignoreTappingOutside = true});
        return;
    }
    if (auto* const popup =
            Util::InstantiateOnUIRoot<PanelDailyCommonMission>(PrefabsLib::popupDailyMission()))
        popup->ShowPanel();
}

// The same events are added and removed, so none is left pointing to a closed window.
void PanelDailyCommonMission::Listen(bool isOn) {
    const MyUserData& mine = Mine();
    for (engine::Event<>* const event :
         {&mine.commonMissions->updateCallback, &mine.commonMissions->deserializeCallback,
          &mine.userSeasonPasses->deserializeCashShopInfoCallback})
        if (isOn)
            event->Add({this, &PanelDailyCommonMission::UpdateUI});
        else
            event->Remove({this, &PanelDailyCommonMission::UpdateUI});
}

// The mission that counts how many of the day's missions are done; a CommonMissions id.
static int TopMission() {
    // The first row in the table's order that has this check type and that the player holds wins.
    for (const CommonMission& row : Rows<CommonMission>())
        if (row.checkType == ToInt(EnumData::CommonMissionCheckType::DO_UP_COMMONMISSION_DAILY) &&
            (*Mine().commonMissions)[row.id])
            return row.id;
    // With 0 the top place gets no mission, and the list below leaves nothing out.
    return 0;
}

void PanelDailyCommonMission::OnUpdate() {
    if (!std::exchange(m_isOld, false)) return;
    Mine().commonMissions->RefreshDailyMissions();
    const int top = TopMission();
    if (auto* const place = Util::GetSpecificComponent<CommonMissionInfo>(&object(), "TopMission"))
        place->UpdateData(top);
    std::vector<int> others;
    // Skips the top mission, which would otherwise appear twice. With 5 on top, season missions 3
    // and daily ones 5 and 8 give the list 3, 8.
    const auto list = [&](const UserCommonMissions::List& missions) {
        for (const auto& mission : missions)
            if (mission->missionId != top) others.push_back(mission->missionId);
    };
    if (UserOptions::instance().seasonpassEnabled)
        list(Mine().commonMissions->GetUserSeasonPassMissions(true));
    list(Mine().commonMissions->GetUserDailyMissions(true));
    if (auto* const grid = Util::GetSpecificComponent<UIReuseGrid>(&object(), "Missions/Scroll View/Grid"))
        grid->ChangeItem(std::move(others));
}
