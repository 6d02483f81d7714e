/*
 * Takes a battle from the opened scene to its first turn, and handles pauses and the back button
 * afterwards. Begin() settles the boost and announces a new battle, Load() runs Prepare() and
 * catches its errors, and Prepare() sets up script, map, weather and, for a saved battle, its
 * history. Then either the event script runs or StartBattle() is called directly. Whatever fails
 * on the way ends in TellFailure(). The order matters: the map's tiles must be there before
 * picture, camera and history use them.
 */
#include "battle/show/battle_map_controller.h"

#include "battle/field/battle_missions.h"
#include "battle/field/battle_weather.h"
#include "battle/field/geo_man.h"
#include "battle/field/map_loader.h"
#include "battle/flow/battle_clock.h"
#include "battle/flow/control_flow.h"
#include "battle/record/battle_recorder.h"
#include "battle/record/battle_save.h"
#include "battle/show/battle_camera_controller.h"
#include "battle/show/battle_input.h"
#include "battle/show/battle_start_request.h"
#include "battle/show/map_border.h"
#include "battle/show/mini_map.h"
#include "battle/units/unit_data.h"
#include "core/back_button.h"
#include "core/battle/coordinate_system.h"
#include "core/battle/random_generater.h"
#include "core/battle/scene_data_pipe.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/sprites_lib.h"
#include "core/restart.h"
#include "core/texts/localization.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/arena.h"
#include "data/tables/battle_maps.h"
#include "engine/drawing/sprite_renderer.h"
#include "player/missions/common_missions_distribution.h"
#include "player/units/npc_data.h"
#include "player/user_data_set.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"
#include "social/missions/panel_mission_info.h"
#include "ui/overlay.h"
#include "ui/popups/firm_question.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/ui_components.h"

COMPONENT(BattleMapController)

void BattleMapController::Describe(engine::ComponentClass& type) {
    type.Field("mapBorder", &BattleMapController::mapBorder);
    type.Field("picture", &BattleMapController::picture);
    type.Field("world", &BattleMapController::world);
}

void BattleMapController::OnStarted() {
    // Set before the check for recon, so the controller can be found there too, although no battle
    // begins.
    ms_instance = this;
    if (LoadedSceneCheckUtil::isRecon()) return;
    StartRoutine(Begin());
}

// The sides that the computer plays bring neither research nor heroes from an earlier battle. Only the
// arena's enemies are made before the battle is loaded.
static void ForgetComputersSides() {
    for (const NPCData* const side : {OwnAllyData::instance(), EnemyAllyData::instance(),
                                      TheBattle().isArenaMode() ? nullptr : EnemyData::instance()})
        if (side) UserDataSet::instance().Unregister(*side);
}

engine::Routine BattleMapController::Begin() {
    // Must come before Load(), which makes these sides anew; later it would remove the ones just
    // made.
    ForgetComputersSides();
    if (!co_await PayExpBoost()) {
        co_await TellFailure();
        co_return;
    }
    if (BackButtonManager* const back = BackButtonManager::instance()) back->useEndingBanner = false;
    // A resumed battle keeps its play time and isn't announced a second time. The request runs
    // beside the loading, which doesn't wait for the server.
    if (!TheBattle().isLoadedBattle) {
        runningBattle.used.battlePlayTime = 0;
        StartRoutine(SendStartBattleRequest());
    }
    CommonMissionsDistribution::ClearDefeatUnits();
    BattleRecorder::Manager::OnBattleStart();
    co_await Load();
}

bool BattleMapController::ShowMap(int mapId) {
    // The tiles come first, because SetBattleMapTexture() takes the map's dimension from them.
    const bool isThere = MapLoader::instance().Load(mapId);
    SetBattleMapTexture(mapId);
    if (world) world->SetActive(true);
    return isThere;
}

engine::Routine BattleMapController::Load() {
    // Stays false if Prepare() throws. C++ allows no co_await inside a catch block, so the failure
    // is told after it, by way of this flag.
    bool isReady = false;
    try {
        isReady = co_await Prepare();
    } catch (const std::exception& error) {
        engine::LogCurrentException("the battle's map");
        // Only a saved battle keeps the error's text. TellFailure() goes by it: with a text the
        // save counts as broken, without one the game offers a restart.
        if (TheBattle().isLoadedBattle) TheBattle().exceptionWhileLoading = error.what();
    }
    if (!isReady) co_await TellFailure();
}

// Whether the save has no actions, because the player left during the battle's opening. Such a battle begins
// anew, since the missions of its start are still to be judged.
static bool HasNothingHappened() {
    const auto& turns = BattleRecorder::Manager::history.turns;
    const bool hasOpening = !TheBattle().isArenaMode();
    // A single turn without actions is still the opening of an ordinary battle. The arena has no
    // opening, so there the same history counts as a battle under way.
    return turns.empty() || (hasOpening && turns.size() == 1 && turns[0]->actions.empty());
}

// No popup can be read, and no other scene be loaded, before this one is there.
static engine::Routine EndLoading() {
    ZorvikLoadIndicator& loader = ZorvikLoadIndicator::instance();
    loader.DestroyLoadingUI();
    co_await engine::Until([&loader] { return !loader.isLoading(); });
}

static engine::Routine TellChangedBattle() {
    co_await EndLoading();
    co_await WaitForAnswer(PanelPopup1BtnConfirm::ShowPopup(
        "전투 재개", "업데이트로 이 전투의 내용이 바뀌었습니다.\n추가 비용 없이 처음부터 다시 시작합니다."));
}

engine::RoutineOf<bool> BattleMapController::Prepare() {
    co_await engine::EndOfFrame();
    SceneDataPipe& battle = TheBattle();
    // The text is tested after the history is loaded, and one left from an earlier battle would
    // make a good save look broken.
    battle.exceptionWhileLoading.clear();
    const int mapId = battle.battlemapID;
    const BattleMap* const map = Rows<BattleMap>()[mapId];
    if (!map) throw std::invalid_argument("Does not set current battlemapID.");
    // An arena stage brings its own event script, which replaces the map's. Without a stage the
    // map's script is used.
    const ArenaStage* const stage = battle.isArenaMode() ? Rows<ArenaStage>()[battle.arenaStageId] : nullptr;
    const bool isTold = XmlImporter::Import(stage ? stage->eventScript : map->eventScript);
    // Set back before weather and history are dealt with, so that an earlier battle doesn't shift
    // the draws of this one.
    RandomGenerater::SetRandomIndex(0);

    if (!ShowMap(mapId)) throw std::runtime_error("the battle has no map");
    BattleWeather::instance().InitWeather();
    if (!battle.isLoadedBattle) BattleWeather::instance().SetWeather(Zorvik::Weather::random);

    ControlFlow& turns = Turns();
    turns.InitializeTurnLimitation();
    if (battle.isLoadedBattle) {
        // records speak texts of the event script
        Localization::SetEventScriptName(EventScenario::instance().main.name);
        const UnitData* const lastActor = co_await BattleRecorder::Manager::LoadHistoryAndApply();
        // The history reports some failures through this text instead of throwing. Returning false
        // leads to the same TellFailure() as an exception.
        if (!battle.exceptionWhileLoading.empty()) co_return false;
        // The server hasn't heard of a battle that was cut off as it began.
        if (battle.battleSrl == 0 && battle.isBattleSave()) StartRoutine(SendStartBattleRequest());
        // The exchange clears the flag, so the player is told once and not again at the next
        // battle.
        if (std::exchange(BattleRecorder::Manager::hasContentChanged, false)) co_await TellChangedBattle();
        if (HasNothingHappened()) {
            // From here on the battle counts as new: StartBattle() will fill in the battle's info
            // and have the header written again, which it skips for a resumed one.
            battle.isLoadedBattle = false;
            BattleRecorder::Manager::history.Reset();
            BattleWeather::instance().SetWeather(Zorvik::Weather::random);
        } else {
            ZorvikLoadIndicator::instance().DestroyLoadingUI();
            EventScenario::instance().hasOpened = true;
        }
        BattleClock::instance().SetBattleTimer(false);
        // The view returns to the unit that acted last. The true makes the camera move even if the
        // battle is hurrying; without a last actor it stays.
        if (auto* const camera = BattleCameraController::Main(); camera && lastActor)
            camera->MoveCamera(CoordinateSystem::convertGridPosToWorldPos(lastActor->gridPos()), true);
    }
    // Tests the flag as it is now, after it may have been reset above: an arena save without turns
    // is treated like a new arena battle and skips this call.
    if (!battle.isArenaMode() || battle.isLoadedBattle) turns.InitializeTurn();
    if (isTold)
        EventScenario::instance().Run();  // the event script starts the battle once its opening is over
    else
        StartBattle();
    co_return true;
}

engine::Routine BattleMapController::TellFailure() {
    co_await EndLoading();
    if (!TheBattle().exceptionWhileLoading.empty())
        co_await TellBrokenSave();
    else
        PanelPopupConfirm::ShowUrgentPopup(
            "오류", "전투 초기화 과정에서 오류가 발생했습니다. 게임을 다시 시작합니다.", Util::Restart);
}

engine::Routine BattleMapController::TellBrokenSave() {
    auto* const popup = PanelPopup2Buttons::CreateInstance<FirmQuestion>();
    if (!popup) co_return;
    popup->DepthGrade = DepthManager::Grade::Urgent5th;
    popup->SetTitle("전투 정보 손상");
    popup->SetLabel1(
        "정보가 손상되어 진행 중이던 전투를 계속할 수 없습니다.\n게임을 재시작합니다.\n"
        "문제 해결을 위해 관련 정보를 개발팀에 전달하시겠습니까?\n"
        "전투 이외의 어떤 정보도 서버로 전송되지 않습니다.");
    popup->SetYes("전송");
    popup->SetCancel("재시작");
    popup->ShowPanel();
    if (co_await WaitForYes(popup)) {
        co_await BattleRecorder::Manager::SendSaveFileToServer();
    } else {
        // Deleted before the restart, or the restarted game would come upon the same broken save
        // again.
        BattleRecorder::Manager::DeleteSaveFile();
        Util::Restart();
    }
}

// The map's picture covers all tiles, whatever its own size.
void BattleMapController::SetBattleMapTexture(int mapId) {
    const engine::Vec2 size = GeoMan::instance().dimension().ToVector() * tileSize;
    auto* const ground = picture ? picture->Get<engine::SpriteRenderer>() : nullptr;
    if (ground) {
        ground->SetSprite(
            engine::Textures::Current().LoadFrame("", SpritesLib::GetBattleMapSubstancePath(mapId)));
        // Width and height are scaled separately. On a map 20 units wide, a picture of 1000 pixels
        // at 100 per unit measures 10 units, so its scale is 20 * 100 / 1000 = 2.
        if (const engine::SpriteFrame& frame = ground->sprite())
            picture->SetLocalScale({size.x * frame.pixelsPerUnit / frame.size().x,
                                    size.y * frame.pixelsPerUnit / frame.size().y});
    }
    if (auto* const camera = BattleCameraController::Main()) camera->SetBattleMapSize(size.x, size.y);
    if (mapBorder) mapBorder->Setup(GeoMan::instance().dimension());
    if (MiniMap* const overview = MiniMap::instance()) overview->Init(GeoMan::instance().dimension());
    // The input object moves to the map's place, so that the box which Cover() sizes lies over the
    // picture.
    BattleInput::instance().object().SetPosition(object().position());
    BattleInput::instance().Cover(size);
}

void BattleMapController::StartBattle() {
    // the event script may have closed the loading screen already
    ZorvikLoadIndicator::instance().DestroyLoadingUI();
    // HandOver() waits for the next frame before it does anything, so the info and mission records
    // below are ready when the first turn starts. A resumed battle needs only this and returns.
    StartRoutine(HandOver());
    SceneDataPipe& battle = TheBattle();
    if (battle.isLoadedBattle) return;
    battle.InitBattleInfo();
    // a header that was written before doesn't know the battle's start
    BattleRecorder::Manager::isHeaderWritten = false;
    using enum EnumData::BattleMissionType;
    // Recorded with 0 right away, so that these missions have a status even if nothing in the
    // battle ever touches them.
    for (const auto mission : {EntryCount, NoPocket, NoTreasure, LessCost, ExcludeJob, NoTreasureItemType})
        BattleMissions::instance().RecordMissionStatus(mission, 0, 0);
}

engine::Routine BattleMapController::HandOver() {
    co_await engine::NextFrame();
    GiveExpBoost();
    Turns().BattleStart();
    Turns().StartFlow();
}

// ---- Interruptions

static void ShowPause() {
    if (Overlay* const overlay = Overlay::instance()) overlay->ShowGamePause();
}

void BattleMapController::OnApplicationPause(bool paused) {
    // Acts when the game goes to the background, not when it returns, so the player comes back to
    // a paused battle.
    if (paused && LoadedSceneCheckUtil::isBattleMap() && !runningBattle.isEndBattle) ShowPause();
}

void BattleMapController::OnEnabled() {
    if (BackButtonManager* const back = BackButtonManager::instance();
        back && !LoadedSceneCheckUtil::isRecon())
        back->AddBackButtonListener({this, &BattleMapController::OnBackButton});
}
void BattleMapController::OnDisabled() {
    if (BackButtonManager* const back = BackButtonManager::instance())
        back->RemoveBackButtonListener({this, &BattleMapController::OnBackButton});
}
// Without the battle info button on screen, back opens the pause; with it, back opens the mission
// panel. If that panel is already open, nothing happens here.
void BattleMapController::OnBackButton() {
    if (runningBattle.isEndBattle) return;
    const UIComponents& screens = UIComponents::instance();
    if (!screens.IsActiveSelf("BtnBattleInfo"))
        ShowPause();
    else if (!screens.IsActiveSelf("MissionInfo"))
        PanelMissionInfo::Show();
}

void BattleMapController::OnDestroyed() { BattleRecorder::Manager::Delete(); }
