/*
 * Finds out whether the pedlar has appeared in one of the player's instances and tells the player
 * what became of him. The two public checks clear newPedlarInstanceOpened and may then let Check
 * ask the server; callers await them, read the flag and start the effect themselves. The shop is
 * open or closed purely by packManShopLimit, which is set at login and by other code. The effects
 * only show popups and wait until these are gone.
 */
#include "modes/pedlar_state_manager.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/guarded.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/vibrations_lib.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/instances.h"
#include "modes/instances/instance_run.h"
#include "modes/instances/panel_instance_lobby.h"
#include "net/http_request.h"
#include "net/login_steps.h"
#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "player/missions/user_instances.h"
#include "player/my_user_data.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "world/map/world_map_control_flow.h"

// The initialiser hooks this into the login steps before any login runs. Without a time in the
// reply the limit is MinValue, which reads as a closed shop.
static const bool readsPedlarShop = Steps<LoginStep>::Fill(LoginStep::readPedlarShop, [] {
    PedlarStateManager::packManShopLimit = loginReply.body().Get("packManLimitTime", DateTime::MinValue);
});

bool PedlarStateManager::IsShopOpen() { return packManShopLimit > ServerTime::Now(); }
std::shared_ptr<UserInstance> PedlarStateManager::GetActivePackManUserInstance() {
    return Mine().instances->First([](const UserInstance& instance) {
        return instance.instData->type == PEDLAR_INSTANCE_TYPE && instance.active() && !instance.isExpired();
    });
}
std::shared_ptr<UserInstance> PedlarStateManager::GetPedlarUserInstance() {
    return Mine().instances->First([](const UserInstance& instance) {
        return instance.instData->type == PEDLAR_INSTANCE_TYPE && instance.isOnCoolTime();
    });
}

// ---- Whether the pedlar has appeared

static bool IsPedlars(const UserInstance& instance) {
    return instance.instData->type == PedlarStateManager::PEDLAR_INSTANCE_TYPE;
}
static std::shared_ptr<UserInstance> NewOne() {
    // Unlike GetActivePackManUserInstance this also asks for isNew, so an instance that is still
    // open but no longer new isn't found.
    return Mine().instances->First([](const UserInstance& instance) {
        return instance.isNew() && instance.active() && !instance.isExpired() && IsPedlars(instance);
    });
}

bool PedlarStateManager::TakePedlarToTell() {
    // The flag is cleared whatever the answer, so the player is told at most once for each time it
    // is set. If the pedlar has gone meanwhile, the notice is dropped.
    return std::exchange(*isPedlarUntold, false) && GetActivePackManUserInstance();
}

static engine::Routine Check(bool forcibly) {
    RequestArguments arguments;
    if (forcibly) arguments.emplace_back("forcibly", true);
    const Reply reply =
        co_await HttpRequest::SendAndWait("/pedlar/checkPedlarInstance", std::move(arguments));
    if (!reply.success() || !reply.packet().Get("needCheckInstance", false)) co_return;
    UserInstances& instances = *Mine().instances;
    // Must be taken before CheckInstances, which can change the player's instances.
    const auto before = NewOne();
    co_await instances.CheckInstances(
        instances.GetNewInstanceIDs(PedlarStateManager::PEDLAR_INSTANCE_TYPE, forcibly), forcibly);
    // Pointers are compared: none before and A after sets the flag, A before and A after doesn't,
    // so a pedlar already waiting isn't announced again.
    PedlarStateManager::newPedlarInstanceOpened = NewOne() && NewOne() != before;
}

engine::Routine PedlarStateManager::CheckPedlarConditionAndProcess() {
    // Cleared first, so that each early return below leaves no result of an earlier battle.
    newPedlarInstanceOpened = false;
    const SceneDataPipe& battle = TheBattle();
    UserInstances& instances = *Mine().instances;
    // May be none, hence the test before IsPedlars follows the pointer.
    const auto& fought = instances[WorldMapControlFlow::instance().controlInstanceId];
    const bool wasForHim = battle.isInstanceMode() && fought && IsPedlars(*fought);
    // The server is asked only after a victory, and not if the battle was fought in the pedlar's
    // own instance or while that instance is on cool time.
    if (battle.lastBattleResult != EnumData::BattleResult::WIN || wasForHim ||
        instances.IsOnCoolTimeOnPedlarInstance())
        co_return;
    co_await Guarded("the pedlar", Check(false));  // screens wait for it, whatever the server says
}
engine::Routine PedlarStateManager::CheckPedlarFocibly() {
    newPedlarInstanceOpened = false;
    // Neither the last battle nor the cool time matters here, as spoils can be collected without a
    // battle.
    co_await Check(true);
}

// ---- Notices to the player

static engine::Routine UntilSeen(engine::Ref<PanelPopup2Buttons> popup) {
    // During a run nobody may be there to tap, so the popup is closed after a delay. The player
    // can be quicker, hence the test of the reference.
    if (InstanceRun::IsOn()) {
        co_await engine::RealSeconds(ClientConst::AutoInstanceActionDelay);
        if (popup) popup->ClosePanel();
    }
    // Both paths wait here until the popup is really gone.
    co_await engine::While([popup] { return static_cast<bool>(popup); });
}
static PanelPopup2Buttons* CreatePopup(const char* picture, LocalizedText title, LocalizedText text) {
    engine::Object* const object = Util::InstantiateOnUIRoot(PrefabsLib::packmanPopup());
    if (!object) return nullptr;
    auto* const popup = object->Add<PanelPopup2Buttons>();
    popup->SetTitle(std::move(title));
    popup->SetLabel1(std::move(text));
    popup->ShowCenter(picture);
    return popup;
}
static engine::Routine Tell(PanelPopup2Buttons* popup) {
    if (!popup) co_return;
    popup->SetConfirm("확인");
    popup->ShowPanel();
    co_await UntilSeen(popup);
}

engine::Routine PedlarStateManager::ShowPedlarRescued() {
    // This only announces the time the shop stays open; packManShopLimit isn't touched here.
    PluginManager::ShowPlacementContent("specialvendor");
    co_await Tell(CreatePopup("Center_1/PackmanImg02", "상인 구출 성공",
                              {"상인은 주공께 감사하며, {0}분간\n진귀한 물건을 팔겠다고 합니다.",
                               ClientConst::pedlarAlivenessTime}));
}
engine::Routine PedlarStateManager::ShowPedlarDespoiled() {
    co_await Tell(CreatePopup("Center_1/PackmanImg03", "상인 보호 실패", "상인은 도적에게 당했습니다."));
}

static void GoToPedlar() {
    // The run is stopped first, or it would carry on while the player is taken elsewhere.
    if (InstanceRun::IsOn()) InstanceRun::instance().Stop();
    if (PanelInstanceLobby* const lobby = PanelInstanceLobby::instance())
        return lobby->ChangeTab(EnumData::EventType::Limited);
    const auto instance = NewOne();
    if (!instance) return;
    // The place is stored before the scene is loaded, so that the hall can open at the pedlar's
    // instance.
    TheBattle().lastInstanceInfo.SetLimitedMode(instance->instId);
    ZorvikLoadIndicator::instance().LoadScene("Instance", false);
}
engine::Routine PedlarStateManager::ShowPedlarInstanceFoundEffect() {
    VibrationsLib::Vibrate();
    auto* const popup = CreatePopup("Center_1/PackmanImg01", "쫓기는 상인 등장",
                                    "제남 주변에 상인이\n 도적에 쫓기고 있습니다!");
    if (!popup) co_return;
    popup->SetYes("바로 가기");
    popup->SetCancel("닫기");
    // Added before the popup is shown, so that no tap on the button is missed.
    popup->OnYes.Add(GoToPedlar);
    popup->ShowPanel();
    co_await UntilSeen(popup);
}
