/*
 * Sends a heartbeat from a timer and each time the app comes back from a pause, as long as the
 * player is online. A good reply may carry a notice, which m_serverNoticeMsg remembers so that the
 * next beat doesn't show it again; a refused one may tell that the client's resources are
 * outdated. The return from a pause also starts the routines for offers and maintenance, which
 * don't wait for the heartbeat or for each other.
 */
#include "startup/heart_beats.h"

#include "core/build.h"
#include "core/central_timer.h"
#include "core/loaded_scene_check_util.h"
#include "core/resource_manager.h"
#include "net/plugin_manager.h"
#include "net/server_setting.h"
#include "patch/patch_processor.h"
#include "patch/patcher_util.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "ui/application_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"

COMPONENT(HeartBeats)

void HeartBeats::OnStarted() {
    constexpr int networkInterval = 60;
    CentralTimer::instance().AddTimer(networkInterval, {this, &HeartBeats::SendHeartBeats});
}

void HeartBeats::SendHeartBeats() {
    // The order of the checks matters: Mine() is reached only once there is user data.
    if (!MyUserData::hasInstance() || !Mine().online) return;
    HttpRequest::Send(
        "/user/heartBeats",
        {{"revision", CurrentBundleVersion::version},
         {"buildTarget", PatcherUtil::GetBundleTarget()},
         {"assetBundle", ResourceManager::instance().patchProcessor().GetAssetBundlePassword()}},
        {this, &HeartBeats::OnHeartBeats}, {.showNetworkIndicator = false});
}

void HeartBeats::OnHeartBeats(const Reply& reply) {
    if (reply.success()) {
        // The exchange stores the new text and hands back the old one for the comparison. A reply
        // without the field keeps the old text: "A", no field, "A" shows the notice once, while
        // "A", an empty text, "A" shows it twice.
        const std::string before =
            std::exchange(m_serverNoticeMsg, reply.packet().Get("serverNoticeMsg", m_serverNoticeMsg));
        if (m_serverNoticeMsg != before && !m_serverNoticeMsg.empty())
            PanelPopupCenterText::Show({"{0}", m_serverNoticeMsg}, 1);
    } else if (reply.errorType() == "invalid asset bundle") {
        Util::ShowNewResourcesPopup();
    }
}

void HeartBeats::OnApplicationPause(bool isPaused) {
    if (isPaused) return;
    SendHeartBeats();
    if (LoadedSceneCheckUtil::isWorldMap()) StartRoutine(UseOffer());
    if (UserOptions::instance().checkMaintenanceOnResume) StartRoutine(CheckMaintenance());
}

// Offers can be fulfilled outside the game, so the server is asked for their rewards when the player comes
// back.
engine::Routine HeartBeats::UseOffer() {
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/offer/useOffer", {{"qbsn", PluginManager::BRXqbsn},
                            {"brxCode", PluginManager::BRXCode},
                            {"svcId", ServerSetting::instance().BRX_SERVICE_ID}});
    // A refusal stays silent, since the player didn't ask for anything here.
    if (reply.success()) PanelPopup1BtnConfirm::ShowPopup("상품 지급 완료", "서신에서 보상을 확인하세요.");
}

engine::Routine HeartBeats::CheckMaintenance() {
    // Only maintenance matters here; with other results the player simply plays on.
    if (co_await PluginManager::EnterKivReq() == PluginManager::AccountResult::maintenance)
        Util::ShowMaintenancePopup();
}
