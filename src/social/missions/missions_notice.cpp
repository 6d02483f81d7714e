#include "social/missions/missions_notice.h"

#include "core/client_const.h"
#include "data/permanent_data.h"
#include "data/tables/missions.h"
#include "net/plugin_manager.h"
#include "player/my_user_data.h"
#include "player/user_achievements.h"
#include "player/user_common_missions.h"
#include "ui/overlay.h"
#include "ui/popups/panel_popup_center_text.h"

namespace {

engine::Ref<PanelPopupCenterText> notice;  // that the player reads

int GetNextNotice() {
    const MyUserData& mine = MyUserData::instance();
    const int mission = mine.commonMissions->GetNextNotice();
    return mission != 0 ? mission : mine.achievements->GetNextNotice();
}

void Show(const char* text, std::string_view name) {
    notice = Overlay::InstantiateCenterPopupText();
    if (!notice) return;
    notice->object().SetName(ClientConst::NOTICE_OBJ_NAME);
    notice->UpdateUI({text, name}, 1.4f);
}

engine::Routine ShowAll() {
    while (const int id = GetNextNotice()) {
        const PermanentData& tables = PermanentData::instance();
        if (const CommonMission* const mission = tables.commonMissions[id]) {
            Show("'{0}' 임무가 완료 되었습니다.", mission->name);
            PluginManager::TrackMission(id);
        } else if (const Achievement* const achievement = tables.achievements[id]) {
            Show("'{0}' 업적이 완료 되었습니다.", achievement->name);
        }
        co_await engine::While([] { return notice != nullptr; });
    }
}

}  // namespace

bool MissionsNotice::Begin() {
    if (notice || !Overlay::instance()) return false;
    Overlay::instance()->StartRoutine(ShowAll());
    return true;
}
