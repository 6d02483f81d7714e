#include "social/missions/missions_notice.h"

#include "core/battle/running_script.h"
#include "core/client_const.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/missions.h"
#include "engine/objects/stage.h"
#include "net/plugin_manager.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "ui/overlay.h"
#include "ui/popups/panel_popup_base.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"

namespace {

engine::Ref<PanelPopupCenterText> notice;  // the notice that the player reads now

void Show(const char* text, std::string_view name) {
    notice = Overlay::InstantiateCenterPopupText();
    if (!notice) return;
    notice->object().SetName(ClientConst::NOTICE_OBJ_NAME);
    notice->UpdateUI({text, name}, 1.4f);
}

// Shows the next notice, missions first. Answers false when there is none.
bool ShowNext() {
    const MyUserData& mine = Mine();
    if (const int id = mine.commonMissions->GetNextNotice()) {
        const CommonMission* const mission = Rows<CommonMission>()[id];
        const auto& held = (*mine.commonMissions)[id];
        const bool isOld = held && held->AcceptedReward();  // the player was faster than the notice
        if (mission && !isOld) Show("'{0}' 임무가 완료 되었습니다.", mission->name);
        if (mission) PluginManager::TrackMission(id);
        return true;
    }
    const int id = mine.achievements->GetNextNotice();
    if (const Achievement* const achievement = Rows<Achievement>()[id])
        Show("'{0}' 업적이 완료 되었습니다.", achievement->name);
    return id != 0;
}

// Notices wait while another notice or toast is read, while a battle's result or a question is open, while a
// story is told, and while a scene loads.
bool MustWait() {
    return engine::Stage::Current().FindComponent<PanelPopupCenterText>() || runningScript.isRunningMain ||
           UIComponents::instance().IsActiveInHierarchy("VictoryPanel") ||
           ZorvikLoadIndicator::instance().isLoading() ||
           engine::Stage::Current().FindComponent<PanelPopupBase>();
}

engine::Routine ShowAll() {
    do
        while (MustWait()) co_await engine::While(MustWait);
    while (ShowNext());
}

}  // namespace

bool MissionsNotice::Begin() {
    if (notice || !Overlay::instance()) return false;
    Overlay::instance()->StartRoutine(ShowAll());
    return true;
}
