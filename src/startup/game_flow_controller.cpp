/*
 * Leads the client from the logo through patch, login, naming, purchases, tutorial and interrupted
 * battles to the world map. The table of nodes says which steps may follow which, and the
 * controller looks a step up there, remembers it as the latest and runs its routine. A routine
 * ends by calling a follower, which runs nested inside it up to its first wait. Some routines call
 * none: they load a scene or wait for the player, and a later call to DoLogic picks the flow up
 * again. Failing steps are offered again as long as no other step has begun.
 */
#include "startup/game_flow_controller.h"

#include "battle/record/battle_save.h"
#include "battle/show/battle_map_controller.h"
#include "commerce/purchase/zorvik_iab_manager.h"
#include "core/battle/random_generater.h"
#include "core/battle/scene_data_pipe.h"
#include "core/build.h"
#include "core/client_const.h"
#include "core/guarded.h"
#include "core/looks/pictures_ahead.h"
#include "core/looks/sounds_lib.h"
#include "core/restart.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/tutorials.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/objects/template_machine.h"
#include "net/attribution_tracking.h"
#include "net/http_request.h"
#include "net/platform.h"
#include "net/plugin_manager.h"
#include "patch/patcher.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "pvp/arena/arena_comeback.h"
#include "pvp/multiplay/interrupted_match.h"
#include "script/event_scenario.h"
#include "script/show/movie_player.h"
#include "startup/login_ui.h"
#include "ui/depth_manager.h"
#include "ui/navigation/tutorial_ui_controller.h"
#include "ui/overlay.h"
#include "ui/popups/firm_question.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_question.h"
#include "world/nation/nation_name.h"

using namespace engine;
using enum GameFlow::NodeType;
using AttributionTracking::EventType;
using GameFlow::NodeType;

namespace {

// One row of the table. Rows with fewer than three followers leave the remaining slots
// zero-initialized, which is why NONE is ruled out before the search.
struct Node {
    NodeType nodeType;
    std::array<NodeType, 3> followers;
    Routine (*DoLogic)(const Node&) = nullptr;  // a step without logic hands over to its first follower

    // Nothing happens when the step doesn't list this follower.
    void CallFollowerByNodeType(NodeType follower) const {
        if (follower != NONE && std::ranges::find(followers, follower) != followers.end())
            GameFlowController::instance().DoLogic(follower);
    }
};

Object* FindTitle() { return Stage::Current().Find(ClientConst::titleGameObjectName); }

// ---- From the logo to the login

Routine ShowCI(const Node& node) {
    PluginManager::SendFunnelEvent(1, 1);
    AttributionTracking::Event(EventType::APP_OPEN);
    node.CallFollowerByNodeType(GFProcessPatch);
    co_return;
}

Routine ProcessPatch(const Node& node) {
    // The title's animation ends before the patch begins.
    const Object* const title = FindTitle();
    // Held as a Ref because the title can disappear during the wait; the condition below then ends
    // the wait instead of reading a machine that is gone.
    const Ref machine = title ? title->Get<TemplateMachine>() : nullptr;
    if (machine && machine->Has("isFinish"))
        co_await Until([machine] { return !machine || machine->Get<bool>("isFinish"); });

    // Without a network the flow stops here: no follower is called, and confirming the popup quits
    // the application.
    if (!Platform::instance().HasNetwork()) {
        PanelPopup1BtnConfirm::ShowPopup("Zorvik 패치 다운로드", "네트워크에 연결되어 있지 않습니다.",
                                         {.onConfirm = Util::QuitApplication,
                                          .depthGrade = DepthManager::Grade::Urgent5th,
                                          .ignoreTappingOutside = true});
        co_return;
    }
    // Without a patcher the step simply goes on. If the patcher returns false, the login isn't
    // reached from here.
    if (Patcher* const patcher = Patcher::instance();
        patcher && !co_await patcher->RequestPatchResourceInfo())
        co_return;
    node.CallFollowerByNodeType(GFShowLoginUI);
}

void PlayVoice() {
    const DateTime today = DateTime::Now();
    const bool isChristmas = today.month() == 12 && today.day() == 25;
    const bool isNewYear = today.month() == 1 && today.day() == 1;
    const auto& voices = isChristmas ? ClientConst::VOICE_CHRISTMAS
                         : isNewYear ? ClientConst::VOICE_NEWYEAR
                                     : ClientConst::VOICE_BASE;
    bool isVoice = false;
    SoundManager::PlayVoice(SoundsLib::GetResource(RandomGenerater::Pick(voices), isVoice));
}

// Calls no follower itself: the flow goes on when the login calls DoLogic. The buttons are shown
// before the automatic login is tried, so they are there if it comes to nothing.
Routine ShowLoginUI(const Node&) {
    PlayVoice();
    if (Overlay* const overlay = Overlay::instance()) overlay->Fade(0, 0.5f, Color{0, 0, 0, 1});
    const Object* const title = FindTitle();
    LoginUI* const login = title ? title->GetInChildren<LoginUI>() : nullptr;
    if (login) login->ShowButtons();
    PluginManager::SendFunnelEvent(1, 3);
    AttributionTracking::Event(EventType::DOWNLOAD_COMPLETE);
    if (login) login->TryAutoLogin();
    co_return;
}

// ---- From the login to the world map

bool NeedsConsentForMinors() {
    return Util::GetCountryCode() == EnumData::CountryCode::JPN &&
           !GameFlowController::instance().minorAgreed;
}

Routine OnLogin(const Node& node) {
    // Copied first, because the follower runs nested before the lines below and the flag is needed
    // again after it.
    const bool userCreated = GameFlowController::instance().userCreated;
    // A new player goes to GFShowTerm, which has no logic, nor has GFTermAgreed, so the call runs
    // straight on into CheckIsMinor. A returning player gets there only if consent is needed, and
    // otherwise goes directly to GFCheckNetworkState. The tags below are set once that chain has
    // reached its first wait.
    node.CallFollowerByNodeType(userCreated               ? GFShowTerm
                                : NeedsConsentForMinors() ? GFCheckIsMinor
                                                          : GFCheckNetworkState);
    if (userCreated) {
        for (const char* const tag : {"com.vornel.zorvik.9700019_ready", "com.vornel.zorvik.9700026_ready",
                                      "com.vornel.zorvik.9700012_ready"})
            PluginManager::SetUserTags(tag);
        AttributionTracking::Event(EventType::LOGIN);
    }
    PluginManager::SetCountryTag(Util::GetCountryCode());
    PluginManager::PushInit();
    co_return;
}

Routine CheckIsMinor(const Node& node) {
    // Any answer but yes brings the question back. If the popup can't be created, the flow goes on
    // without an answer.
    while (NeedsConsentForMinors()) {
        const Ref popup = PanelPopup2Buttons::CreateInstance();
        if (!popup) break;
        popup->SetTitle("미성년자 확인");
        popup->SetLabel2("본인은 성인이십니까? 미성년자인 경우 친권자의 동의를 얻으셨습니까?");
        popup->ShowPanel();
        if (!co_await WaitForYes(popup)) continue;
        // Sent without waiting for the reply, so it is the break, not the changed flag, that ends
        // the loop.
        HttpRequest::Send("/user/minorAgreed", {});
        break;
    }
    node.CallFollowerByNodeType(GFSelectClientSizeVer);
}

Routine CheckNetworkState(const Node& node) {
    PicturesAhead::Load("Login", "WorldMap");
    co_await Seconds(3);
    // Neither GFCheckPatchNeeds nor the GFSuggestWIFIConnection after it has logic, so this call
    // leads directly into SetNationName.
    node.CallFollowerByNodeType(GFCheckPatchNeeds);
}

Routine SetNationName(const Node& node) {
    if (!Mine().info->isFirstName()) {
        node.CallFollowerByNodeType(GFCheckBillingPurchases);
        PluginManager::QBGpgsGFSetNationNameLogin();
        co_return;
    }
    // The opening is hidden while the name is being entered. It is a Ref because the object may be
    // gone when the routine resumes.
    const Ref opening = Stage::Current().Find("Opening");
    if (opening) opening->SetActive(false);
    DepthManager::instance().SetOneTimeCustomBgColor({0, 0, 0, 1});
    PluginManager::QBGpgsGFSetNationNameLogin();
    try {
        co_await NationName::Register();
    } catch (...) {
        // The opening is restored on failure too, and the exception is passed on so that Run can
        // offer the step again.
        if (opening) opening->SetActive(true);
        throw;
    }
    if (opening) opening->SetActive(true);
    // Reached only after a registration that went through, so players who already had a name
    // aren't counted here.
    PluginManager::SendFunnelEvent(2, 5);
    AttributionTracking::Event(EventType::NATION_REGISTRATION);
    co_await Seconds(1.6f);
    node.CallFollowerByNodeType(GFCheckBillingPurchases);
}

// Purchases that were paid and not delivered are settled before the player goes on.
Routine CheckBillingPurchases(const Node& node) {
    ZorvikIABManager& store = ZorvikIABManager::instance();
    // The store has to finish its start before isProcessing is asked.
    co_await store.Init();
    if (store.isProcessing()) {
        PanelPopupCenterText::Show("진행 중인 결제를 처리 중입니다.", 1);
        co_await While([] { return ZorvikIABManager::instance().isProcessing(); });
        co_await Seconds(1);
    }
    node.CallFollowerByNodeType(GFCheckTutorial);
}

constexpr int startTutorialId = 4110101;
// The tutorial after the one that the player has finished last; each tutorial's own script stores its id.
const TutorialFlow* NextTutorial() {
    const auto& flows = Rows<TutorialFlow>();
    // The key contains the player's uid, so several accounts on one device keep separate progress.
    const std::string key = "tutorial_" + std::to_string(Mine().info->uid);
    const int finishedId = Application::instance().preferences().GetInt(key);
    // With 0 nothing has been finished, and the row with startTutorialId comes next. A finished
    // lesson whose nextId is 0, or one that isn't in the table, gives null, which callers read as
    // no lesson left.
    if (finishedId == 0) return flows[startTutorialId];
    const TutorialFlow* const finished = flows[finishedId];
    return finished && finished->nextId != 0 ? flows[finished->nextId] : nullptr;
}

Routine CheckTutorial(const Node& node) {
    const auto& flag = (*Mine().saveflags)[ClientConst::ProloguBattleDoneFlag];
    // A missing flag and a value of 0 both count as not played.
    const bool hasPlayed = flag && flag->saveValue >= 1;
    // The device may know of lessons that the server has never heard of.
    if (hasPlayed || TutorialUIController::willSkipTutorialBattle() || !NextTutorial()) {
        // The skip is left out in one case: the flag exists with a value below 1, and the tutorial
        // is passed over for another reason.
        if (hasPlayed || !flag) TutorialUIController::SkipTutorialBattle();
        node.CallFollowerByNodeType(GFCheckRaidAwakenInfoApplied);
    } else {
        TheBattle().myData = nullptr;
        node.CallFollowerByNodeType(GFTutorialRun);
    }
    co_return;
}

Routine ShowMovie(const Node&) {
    // The movie's end comes back through the endMovie step below, which runs GFTutorialRun again.
    ZorvikLoadIndicator::instance().LoadScene("Movie", true, false);
    co_return;
}

Routine TutorialRun(const Node& node) {
    constexpr int story = 0, battle = 1;
    SceneDataPipe& pipe = TheBattle();
    // Looked up anew on each run, so that after a lesson or the movie the same step finds the next
    // lesson by itself.
    const TutorialFlow* const tutorial = NextTutorial();
    // The film follows the first lesson.
    if ((!tutorial || tutorial->id != startTutorialId) && MoviePlayer::IsLeftFromLastTime()) {
        // Awaited directly instead of through DoLogic, so lastGameFlow stays at GFTutorialRun
        // while the movie loads.
        co_await ShowMovie(node);
        co_return;
    }
    if (!tutorial) {
        // With no lesson left, the battle data leaves tutorial mode before the flow goes on.
        // GFCheckNeed2StartFirstBattle has no logic and passes straight on to GFReadyToShowNotice.
        pipe.Prepare({.mode = EnumData::BattleMode::Scenario});
        node.CallFollowerByNodeType(GFCheckNeed2StartFirstBattle);
        co_return;
    }
    // Heroes who were picked in a lesson's story fight in its battle.
    if (!pipe.isTutorialMode()) pipe.Prepare({.mode = EnumData::BattleMode::Tutorial});
    pipe.tutorialId = tutorial->id;
    // A story lesson leaves battlemapID as it was, since it opens "ScenarioMap" and not a battle.
    if (tutorial->type == battle) pipe.battlemapID = tutorial->battleMap;
    if (tutorial->type == battle || tutorial->type == story)
        ZorvikLoadIndicator::instance().LoadScene(tutorial->type == battle ? "BattleMap" : "ScenarioMap",
                                                  false);
}

// Namespace-scope constants like this one exist for their initializers, which register the
// callbacks when the program starts. Together the two close the circle: a tutorial battle leads to
// the movie, the movie to GFTutorialRun, and that to the next lesson.
const bool goesOnAfterTutorialBattle = Steps<ScriptStep>::Fill(
    ScriptStep::endTutorialBattle, [] { GameFlowController::instance().DoLogic(GFShowMovie); });
const bool goesOnAfterMovie = Steps<ScriptStep>::Fill(
    ScriptStep::endMovie, [] { GameFlowController::instance().DoLogic(GFTutorialRun); });

Routine StartFirstBattle(const Node& node) {
    constexpr int firstScenarioId = ClientConst::scenario1stId;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/scenario/SetRecentScenario", {{"scenarioId", firstScenarioId}});
    // The scene is loaded only once the server has accepted the scenario; otherwise the step ends
    // without a follower.
    if (!reply.success()) co_return;
    ZorvikLoadIndicator::instance().LoadScene("ScenarioMap", false);
    node.CallFollowerByNodeType(GFProcessBackgroundPatch);
}

// The damage that a broken-off battle has done to a boss counts, too: the server has kept it. When the
// request fails, the server keeps the damage until the next start.
RoutineOf<bool> ApplySavedDamage(const char* path, RequestArguments which, const char* asks,
                                 const char* done) {
    PanelPopupCenterText::ShowInputIgnored(asks, 1.5f);
    const Reply reply = co_await HttpRequest::SendAndWait(path, std::move(which));
    // The caller learns that nothing was applied and must not credit the damage.
    if (!reply.success()) co_return false;
    PanelPopupCenterText::ShowInputIgnored(done, 1);
    co_await engine::Seconds(1);
    co_return true;
}
Routine ApplyRaidDamage() {
    const Reply saved = co_await HttpRequest::SendAndWait("/raid/getSavedDamage", {});
    const auto raidId = saved.body().Get("raidId", std::uint64_t{0});
    // A raidId of 0 or a deltaHp of 0 means that there is nothing to apply. The fallbacks above
    // give the same values when the fields are missing.
    if (saved.success() && raidId != 0 && saved.body().Get("deltaHp", 0) != 0)
        co_await ApplySavedDamage("/raid/applySavedDamage", {{"raidId", raidId}},
                                  "각성 사신 피해량 정보를 확인하고 있습니다.",
                                  "각성 사신 피해량 정보를 적용하였습니다.");
}
Routine CheckRaidAwakenInfoApplied(const Node& node) {
    // The result of Guarded is ignored on purpose of order: whether or not the damage could be
    // applied, the start continues. Without the guard a failure would reach Run and hold the
    // player at this step.
    co_await Guarded("a raid's saved damage", ApplyRaidDamage());
    node.CallFollowerByNodeType(GFCheckWorldbossInfoApplied);
}
Routine ApplyWorldbossDamage() {
    const Reply saved = co_await HttpRequest::SendAndWait("/worldboss/getSavedDamage", {});
    const std::string season = saved.body().Get("yyyymmdd", "");
    // The fallback of -1 stands for a missing phase, so phase 0 is still a valid one.
    const int phase = saved.body().Get("phase", -1), damage = saved.body().Get("damage", 0);
    // The request is the last operand, so it is sent only if the saved record is complete. With
    // damage 500, phase 2 and an empty season, nothing is sent.
    const bool isApplied =
        saved.success() && damage != 0 && phase != -1 && !season.empty() &&
        co_await ApplySavedDamage("/worldboss/applySavedDamage", {{"yyyymmdd", season}, {"phase", phase}},
                                  "Pelbow의 시련 피해량 정보를 확인하고 있습니다.",
                                  "Pelbow의 시련 피해량 정보를 적용하였습니다.");
    // The player's own achievement count is raised after the server has applied the damage, never
    // before, and by positive amounts only. The missions are checked afterwards so that they see
    // the new count.
    if (isApplied && damage > 0)
        Mine().achievements->OnUpdateAchievement(EnumData::AchievementCheckType::WORLDBOSS_TOTAL_DAMAGE, 0,
                                                 damage);
    if (isApplied) CommonMissionsDistribution::CheckMissions();
}
Routine CheckWorldbossInfoApplied(const Node& node) {
    co_await Guarded("the world boss's saved damage", ApplyWorldbossDamage());
    node.CallFollowerByNodeType(GFCheckSavedGameExist);
}
Routine CheckSavedGameExist(const Node& node) {
    // An interrupted match comes before a saved battle: the save file isn't even looked at while
    // there is one.
    if (InterruptedMatch::IsThere()) {
        node.CallFollowerByNodeType(GFConfirmContinueMultiplay);
        co_return;
    }
    const bool isSaved = BattleRecorder::Manager::ValidateSaveFile();
    // Without a usable save, no battle data is carried on into the world map.
    if (!isSaved) TheBattle().myData = nullptr;
    node.CallFollowerByNodeType(isSaved ? GFConfirmLoadGame : GFCheckNeed2StartFirstBattle);
    co_return;
}

RoutineOf<PopupAnswer> AskToContinue() {
    auto* const popup = PanelPopup2Buttons::CreateInstance<FirmQuestion>();
    if (!popup) co_return PopupAnswer::cancel;
    popup->IgnoreTappingOutSide = true;
    popup->SetTitle("전투 재개");
    popup->SetLabel2("이전에 진행하던 전투를 계속하시겠습니까?");
    popup->SetYes({});
    popup->SetCancel("아니오");
    popup->ShowPanel();
    co_return co_await WaitForAnswer(popup);
}

// An arena run is lost when the player doesn't continue it, so the retreat is confirmed.
RoutineOf<bool> ConfirmArenaRetreat() {
    co_return co_await PopupQuestion::Ask(
        {.title = "무장전 종료",
         .text = "진행 중인 무장전을 포기합니다.\n이후 무장전 입장 시, 보상 지급 화면이 출력됩니다.",
         .yes = "총퇴각"});
}

Routine ConfirmContinueMultiplay(const Node& node) {
    // When Offer returns true, this step calls no follower; false leads on to the world map.
    if (!co_await InterruptedMatch::Offer()) node.CallFollowerByNodeType(GFReadyToShowNotice);
}

// Asks whether the player continues the battle in which the client was left.
Routine ConfirmLoadGame(const Node& node) {
    SceneDataPipe& battle = TheBattle();
    // Emptied first, so that a text found after loading comes from this attempt.
    battle.exceptionWhileLoading.clear();
    const bool isArena = battle.isArenaMode();
    // The question returns in two cases: the player takes back an arena retreat, or the arena's
    // comeback is refused. All other paths leave the loop.
    for (;;) {
        const PopupAnswer answer = co_await AskToContinue();
        if (answer == PopupAnswer::none) co_return;  // the popup went with its scene, and nothing was decided
        if (answer != PopupAnswer::yes) {
            if (isArena && !co_await ConfirmArenaRetreat()) continue;
            break;
        }
        // Other battles count as ready at once. Their data is loaded by LoadBattleSetting in the
        // condition below, which an arena battle skips because it has been loaded here.
        const auto arena = isArena ? co_await ArenaUtil::LoadSavedBattle() : ArenaUtil::Comeback::ready;
        if (arena == ArenaUtil::Comeback::refused) continue;
        if (arena == ArenaUtil::Comeback::ready &&
            (isArena || BattleRecorder::Manager::LoadBattleSetting())) {
            ZorvikLoadIndicator::instance().LoadScene("BattleMap", false);
            co_return;
        }
        // A load that failed with a text is reported and ends the step before the save file is
        // deleted. One that failed without a text falls through to the deletion.
        if (!battle.exceptionWhileLoading.empty()) {
            co_await BattleMapController::TellBrokenSave();
            co_return;
        }
        break;
    }
    // Reached after a no, a confirmed retreat or a load that failed without a text. The saved
    // battle is given up in all three, so the file goes before the battle data is prepared afresh.
    BattleRecorder::Manager::DeleteSaveFile();
    battle.Prepare({});  // the next battle has a serial of its own
    node.CallFollowerByNodeType(GFReadyToShowNotice);
}

Routine ReadyToShowNotice(const Node&) {
    ZorvikLoadIndicator::instance().LoadScene("WorldMap");
    co_return;
}

// Rows are found by their nodeType, so their order is free. The order of followers matters in rows
// without logic, because the first one is taken.
constexpr Node nodes[] = {
    {GFShowCI, {GFProcessPatch}, ShowCI},
    {GFProcessPatch, {GFShowLoginUI}, ProcessPatch},
    {GFShowLoginUI, {GFOnLogin}, ShowLoginUI},
    {GFOnLogin, {GFShowTerm, GFCheckNetworkState, GFCheckIsMinor}, OnLogin},
    {GFShowTerm, {GFTermAgreed}},
    {GFTermAgreed, {GFCheckIsMinor}},
    {GFCheckIsMinor, {GFSelectClientSizeVer}, CheckIsMinor},
    {GFSelectClientSizeVer, {GFCheckNetworkState}},
    {GFCheckNetworkState, {GFCheckPatchNeeds}, CheckNetworkState},
    {GFShowNetworkError, {GFCheckNetworkState}},
    {GFCheckPatchNeeds, {GFSuggestWIFIConnection}},
    {GFSuggestWIFIConnection, {GFSetNationName}},
    {GFSetNationName, {GFCheckBillingPurchases}, SetNationName},
    {GFCheckBillingPurchases, {GFCheckTutorial}, CheckBillingPurchases},
    {GFCheckTutorial, {GFCheckRaidAwakenInfoApplied, GFTutorialRun}, CheckTutorial},
    {GFTutorialRun, {GFCheckNeed2StartFirstBattle}, TutorialRun},
    {GFShowMovie, {GFTutorialRun}, ShowMovie},
    {GFCheckRaidAwakenInfoApplied, {GFCheckWorldbossInfoApplied}, CheckRaidAwakenInfoApplied},
    {GFCheckWorldbossInfoApplied, {GFCheckSavedGameExist}, CheckWorldbossInfoApplied},
    {GFCheckSavedGameExist,
     {GFConfirmLoadGame, GFConfirmContinueMultiplay, GFCheckNeed2StartFirstBattle},
     CheckSavedGameExist},
    {GFConfirmLoadGame, {GFReadyToShowNotice}, ConfirmLoadGame},
    {GFConfirmContinueMultiplay, {GFReadyToShowNotice}, ConfirmContinueMultiplay},
    {GFCheckNeed2StartFirstBattle, {GFReadyToShowNotice}},
    {GFStartFirstBattle, {GFProcessBackgroundPatch}, StartFirstBattle},
    {GFProcessBackgroundPatch, {}},
    {GFShowSaveExpired, {GFReadyToShowNotice}},
    {GFReadyToShowNotice, {}, ReadyToShowNotice},
    {GFShowNotice, {}},
    {GFApplicationQuit, {}},
};

// A step that fails, as on a reply that can't be read, is offered again: nothing else leads on from the
// title.
Routine Run(const Node& node) {
    // The second condition keeps a step from being repeated after it has handed over. If OnLogin
    // fails while setting its tags, GFShowTerm or another follower has already begun, lastGameFlow
    // differs, and the login isn't run twice.
    while (!co_await Guarded("a step of the game's start", node.DoLogic(node)) &&
           GameFlowController::instance().lastGameFlow == node.nodeType)
        co_await WaitForAnswer(PanelPopup1BtnConfirm::ShowUrgentPopup(
            "오류", "서버의 응답을 읽을 수 없습니다.\n확인을 누르면 다시 시도합니다.", {}));
}

}  // namespace

void GameFlowController::DoLogic(NodeType nodeType) {
    const auto node = std::ranges::find(nodes, nodeType, &Node::nodeType);
    if (node == std::end(nodes))
        throw std::logic_error("GF NodeType " + EnumName(nodeType) + "is not implemented.");
    // Set before the step runs, because followers called inside it set the value again, and theirs
    // must be the one that remains.
    lastGameFlow = nodeType;
    m_steps[nodeType].Stop();
    // A step with neither logic nor followers, like GFProcessBackgroundPatch, has NONE in front,
    // so the flow rests there.
    if (!node->DoLogic) return node->CallFollowerByNodeType(node->followers.front());
    const RoutineHandle step = StartRoutine(Run(*node));
    // A step that finished without waiting isn't stored, as there would be nothing left to stop.
    if (step.IsRunning()) m_steps[nodeType] = step;
}

void GameFlowController::OnCreated() {
    Application::instance().sceneLoaded.Add({this, &GameFlowController::OnSceneLoaded});
}
// Loading the world map closes the flow by setting the value directly, without running a step. On
// later visits lastGameFlow is no longer GFReadyToShowNotice, and nothing changes.
void GameFlowController::OnSceneLoaded(const std::string& scene) {
    // The notice is the last step.
    if (scene == "WorldMap" && lastGameFlow == GFReadyToShowNotice) lastGameFlow = GFShowNotice;
}
