// Greetings, gifts and offers on the world map: they come each time the scene opens, before its first step.
#include "commerce/attendance/event_attendance.h"
#include "commerce/attendance/panel_attendance.h"
#include "core/back_button.h"
#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "core/game_time.h"
#include "core/guarded.h"
#include "core/loaded_scene_check_util.h"
#include "core/tutorial_util.h"
#include "core/zorvik_load_indicator.h"
#include "engine/objects/stage.h"
#include "guild/guild_manager.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "net/server_setting.h"
#include "net/server_time.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "ui/celebrations/pending_effect_manager.h"
#include "ui/input_state.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/ui_components.h"
#include "ui/zorvik_ui_modal_popup.h"
#include "world/lobby/zorvik_lobby.h"
#include "world/map/periodic.h"
#include "world/map/world_map_controller.h"
#include "world/menu/panel_world_map_main.h"

// Offers after a lost battle come once for each battle; other offers come at all other times.
static void QueueOffers() {
    static DateTime told;  // the start of the lost battle whose offers were shown
    SceneDataPipe& battle = TheBattle();
    const bool isLoss = battle.battleDefeatSeq > 0 && battle.battleStartDateTime != told;
    const bool isThird = isLoss && battle.battleDefeatSeq >= 3;
    const char* const name = isThird  ? "Seq3FailedEnterLobby{0}"
                             : isLoss ? "FailedEnterLobby{0}"
                                      : "EnterLobby{0}";
    for (int i = 1; i <= (isLoss ? 3 : 5); ++i) PluginManager::ShowPlacementContent(Format(name, i));
    if (isLoss) told = battle.battleStartDateTime;
    if (isThird) battle.battleDefeatSeq = 0;
}

static engine::Routine WaitForPanel(const char* name) {
    co_await engine::While([name] {
        return UIComponents::instance().IsActiveInHierarchy(name) || PendingEffectManager::IsOn();
    });
}

static engine::Routine TakeTodaysGifts() {
    co_await Guarded("attendance", PanelAttendance::CheckToday());
    co_await WaitForPanel("DailyGift");
    co_await Guarded("an event's gift", PanelEventAttendance::CheckEventAttendance());
    co_await WaitForPanel("EventGift");
}

static bool IsMapFree() {
    const auto isPopup = [](const ZorvikUIModalPopup* popup) { return popup->object().IsActive(); };
    return PanelWorldMapMain::GetActive() && Util::GetInputState() && !runningScript.isRunning &&
           std::ranges::none_of(engine::Stage::Current().FindComponents<ZorvikUIModalPopup>(), isPopup);
}

// The game may stay open over midnight: gifts of the new day come when nothing covers the map. They are
// asked for once a day, since the server may refuse them.
static engine::Routine GreetNewDays() {
    DateTime greeted = Util::GetGMTTime(ServerTime::Now()).date();
    for (;;) {
        co_await engine::RealSeconds(15);
        const DateTime today = Util::GetGMTTime(ServerTime::Now()).date();
        if (today == greeted || !IsMapFree()) continue;
        greeted = today;
        if (PanelAttendance::CheckDaily() || PanelEventAttendance::IsGiftDue()) co_await TakeTodaysGifts();
    }
}

// Rewards from the publisher's partners are claimed here; the server sends them by mail.
static engine::Routine ClaimOffers() {
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/offer/useOffer", {{"qbsn", PluginManager::BRXqbsn},
                            {"brxCode", PluginManager::BRXCode},
                            {"svcId", ServerSetting::instance().BRX_SERVICE_ID}});
    if (reply.success())
        co_await WaitForYes(
            PanelPopup1BtnConfirm::ShowPopup("상품 지급 완료", "서신에서 보상을 확인하세요."));
}

static engine::Routine TakeOverLoadings() {
    const Reply reply = co_await HttpRequest::SendAndWait("/customImages/getCustomLoadings", {});
    if (reply.success()) ZorvikLoadIndicator::instance().Deserialize(reply.packet());
}

// The scene opens with the map after a battle, a town or a recon, and otherwise with what the player left
// last: the map or the hall.
bool WorldMapController::IsReturn() {
    const std::string& last = LoadedSceneCheckUtil::lastLoadedScene;
    if (last == "BattleMap") return TutorialUtil::DidCompleteTutorialBattle();
    return last == "Town" || last == "Recon" || last == "GuildWar" || (ms_wasLeftOnMap && last != "Login");
}

bool WorldMapController::OpensWithLobby() const {
    return m_lobby && (ZorvikLobby::Controller::forcedLobby || !IsReturn());
}

engine::Routine WorldMapController::DoPostProcess() {
    PluginManager::SetPlacementPending(true);  // offers wait until the player has seen the rest
    QueueOffers();
    StartRoutine(GreetNewDays());
    co_await TakeTodaysGifts();
    co_await Guarded("the guild's weekly reward", GuildManager::CheckGuildWeeklyMission());
    co_await Guarded("offers", ClaimOffers());
    co_await Guarded("loading pictures", TakeOverLoadings());
    PluginManager::SetPlacementPending(false);
    PluginManager::PreloadPlacementContents("PackageList");
    if (PluginManager::IsSNSAccount())
        Mine().achievements->OnUpdateAchievement(EnumData::AchievementCheckType::LINK_ACCOUNT, 0, 1);

    SetWorldMapStep(OpensWithLobby() ? WorldMapStep::Lobby : WorldMapStep::GetWorldMapInfo);
    if (BackButtonManager* const back = BackButtonManager::instance()) back->useEndingBanner = true;
    co_await engine::Until(PanelWorldMapMain::GetActive);
    TutorialUtil::RunTutorialCheckingScript(TutorialUtil::TutorialType::WorldMap);
    Periodic::instance().StartVipHarvest();
}
