#include "battle/show/battle_map_controller.h"

#include "battle/field/battle_missions.h"
#include "battle/field/battle_weather.h"
#include "battle/field/geo_man.h"
#include "battle/field/map_loader.h"
#include "battle/flow/control_flow.h"
#include "battle/record/battle_recorder.h"
#include "battle/record/battle_save.h"
#include "battle/show/battle_camera_controller.h"
#include "battle/show/battle_input.h"
#include "battle/show/map_border.h"
#include "battle/show/sample_troops.h"
#include "core/back_button.h"
#include "core/loaded_scene_check_util.h"
#include "core/random_generater.h"
#include "core/scene_data_pipe.h"
#include "core/sprites_lib.h"
#include "data/permanent_data.h"
#include "data/tables/battle_maps.h"
#include "engine/sprite_renderer.h"
#include "ui/overlay.h"
#include "ui/ui_components.h"

COMPONENT(BattleMapController)

static constexpr float tile = 0.96f;

void BattleMapController::Describe(engine::ComponentClass& type) {
    type.Field("mapBorder", &BattleMapController::mapBorder);
    type.Field("picture", &BattleMapController::picture);
    type.Field("world", &BattleMapController::world);
}

void BattleMapController::OnStarted() {
    SceneDataPipe& battle = SceneDataPipe::instance();
    if (BackButtonManager* const back = BackButtonManager::instance()) back->useEndingBanner = false;
    if (!battle.isLoadedBattle) {
        runningBattle.used.battlePlayTime = 0;
        NOT_BUILT("telling the server that a battle begins");
    }
    BattleRecorder::Manager::OnBattleStart();
    StartRoutine(Load());
}

engine::Routine BattleMapController::Load() {
    co_await engine::EndOfFrame();
    SceneDataPipe& battle = SceneDataPipe::instance();
    const int mapId = battle.battlemapID;
    if (!PermanentData::instance().battleMaps[mapId])
        throw std::invalid_argument("Does not set current battlemapID.");
    RandomGenerater::SetRandomIndex(0);

    MapLoader::instance().Load(mapId);
    BattleWeather::instance().InitWeather();
    if (!battle.isLoadedBattle) BattleWeather::instance().SetWeather(Zorvik::Weather::random);
    SetBattleMapTexture(mapId);
    if (world) world->SetActive(true);

    ControlFlow& turns = ControlFlow::instance();
    turns.InitializeTurnLimitation();
    if (battle.isLoadedBattle) co_await BattleRecorder::Manager::LoadHistoryAndApply();
    PlaceSampleTroops();
    if (!battle.isArenaMode() || battle.isLoadedBattle) turns.InitializeTurn();
    StartBattle();
}

// The picture covers all tiles, whatever its own size.
void BattleMapController::SetBattleMapTexture(int mapId) {
    const engine::Vec2 size = GeoMan::instance().dimension().ToVector() * tile;
    auto* const ground = picture ? picture->Get<engine::SpriteRenderer>() : nullptr;
    if (ground) {
        ground->SetSprite(
            engine::Textures::Current().LoadFrame("", SpritesLib::GetBattleMapSubstancePath(mapId)));
        if (const engine::SpriteFrame& frame = ground->sprite())
            picture->SetLocalScale({size.x * frame.pixelsPerUnit / frame.size().x,
                                    size.y * frame.pixelsPerUnit / frame.size().y});
    }
    if (auto* const camera = BattleCameraController::Main()) camera->SetBattleMapSize(size.x, size.y);
    if (mapBorder) mapBorder->Setup(GeoMan::instance().dimension());
    BattleInput::instance().object().SetPosition(object().position());
    BattleInput::instance().Cover(size);
}

void BattleMapController::StartBattle() {
    StartRoutine(HandOver());
    SceneDataPipe& battle = SceneDataPipe::instance();
    if (battle.isLoadedBattle) return;
    battle.InitBattleInfo();
    using enum EnumData::BattleMissionType;
    for (const auto mission : {EntryCount, NoPocket, NoTreasure, LessCost, ExcludeJob, NoTreasureItemType})
        BattleMissions::instance().RecordMissionStatus(mission, 0, 0);
}

engine::Routine BattleMapController::HandOver() {
    co_await engine::NextFrame();
    ControlFlow::instance().BattleStart();
    ControlFlow::instance().StartFlow();
}

// ---- Interruptions

static void ShowPause() {
    if (Overlay* const overlay = Overlay::instance()) overlay->ShowGamePause();
}

void BattleMapController::OnApplicationPause(bool paused) {
    if (paused && LoadedSceneCheckUtil::isBattleMap() && !runningBattle.isEndBattle)
        ShowPause();
}

void BattleMapController::OnEnabled() {
    if (BackButtonManager* const back = BackButtonManager::instance())
        back->AddBackButtonListener({this, &BattleMapController::OnBackButton});
}
void BattleMapController::OnDisabled() {
    if (BackButtonManager* const back = BackButtonManager::instance())
        back->RemoveBackButtonListener({this, &BattleMapController::OnBackButton});
}
void BattleMapController::OnBackButton() {
    if (runningBattle.isEndBattle) return;
    const UIComponents& screens = UIComponents::instance();
    if (!screens.IsActiveSelf("BtnBattleInfo"))
        ShowPause();
    else if (!screens.IsActiveSelf("MissionInfo"))
        NOT_BUILT("the panel of a battle's missions");
}

void BattleMapController::OnDestroyed() { BattleRecorder::Manager::Delete(); }
