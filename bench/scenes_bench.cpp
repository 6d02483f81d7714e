// The scenes in which players spend their time, with all that a lord of long standing sees there. The guild
// war's land is measured in guild_war_bench.
#include "../tests/support/sample_troops.h"
#include "core/battle/scene_data_pipe.h"
#include "core/zorvik_load_indicator.h"
#include "data/permanent_data.h"
#include "data/tables/battle_maps.h"
#include "engine/files/resources.h"
#include "engine/files/settings.h"
#include "frames.h"
#include "net/http_request.h"
#include "net/server_setting.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"
#include "server/game_server.h"
#include "world/map/world_map_controller.h"

namespace {

// The folder is emptied before it is made again, so a new game finds nothing of what an earlier
// one kept there. All LordsGames share this one path, so two must not live at the same time.
std::filesystem::path NewFolder() {
    const auto folder = std::filesystem::temp_directory_path() / "client_bench";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    return folder;
}

// The order in the constructor matters: the tables are loaded before the server is made, the
// server must exist before its address can be set, and the login comes last. The server is an
// optional so that it can wait for the tables instead of being built ahead of the constructor's
// body.
struct LordsGame : engine::Application {
    LordsGame() : Application({NewFolder(), {SOURCE_FOLDER "/sample"}, nullptr}) {
        PermanentData::instance().Reload([this](const std::string& path) { return resources().Read(path); });
        server.emplace(resources(), dataFolder());
        settings().Set("GAME_SERVER_HOST_URL", server->url());
        ServerSetting::Reset();  // other benches have servers of their own
        ::setenv("CLIENT_BEGINNING", "lord", 1);
        HttpRequest::Send("/user/login", {{"authID", std::string("20007")}});
        while (!HttpRequest::instance().HasSession()) Frame();
    }
    // The hundred frames run before the caller starts to measure, which keeps the loading and the
    // first moments of a scene out of the result.
    void Enter(const char* scene) {
        LoadScene(scene);
        for (int i = 0; i < 100; ++i) Frame();
    }
    std::optional<GameServer> server;
};

void Title(benchmark::State& state) {
    LordsGame game;
    game.Enter("Login");
    MeasureFrames(state, game);
}
void Hall(benchmark::State& state) {
    LordsGame game;
    game.Enter("WorldMap");
    // Hall and Map load the same scene and differ only in this mode. The test comes first because
    // SwitchMode is needed only when the scene has opened in the other one.
    if (!WorldMapController::instance()->isLobbyOn()) WorldMapController::instance()->SwitchMode();
    MeasureFrames(state, game);
}
void Map(benchmark::State& state) {
    LordsGame game;
    game.Enter("WorldMap");
    if (WorldMapController::instance()->isLobbyOn()) WorldMapController::instance()->SwitchMode();
    MeasureFrames(state, game);
}
void BattleThatWaits(benchmark::State& state) {
    constexpr int largestMap = 4000005;
    LordsGame game;
    // The map is chosen before the scene is entered, and the troops are placed after it, when
    // there is a battlefield to stand on.
    TheBattle().battlemapID = largestMap;
    game.Enter("BattleMap");
    PlaceSampleTroops();
    MeasureFrames(state, game);
}
// The lord's heroes set out for the first battle of the story.
void March() {
    // The scene data is shared through TheBattle(), so what is set here is what the next battle
    // scene finds. Prepare comes first, and the scenario, the script's spawn data and the picked
    // heroes are added to what it leaves.
    SceneDataPipe& battle = TheBattle();
    battle.Prepare({.mode = EnumData::BattleMode::Scenario, .battlemapID = 4000001});
    battle.scenarioId = 4110001;
    EventScenes script;
    XmlImporter::Import(Rows<BattleMap>()[battle.battlemapID]->eventScript, script);
    EventScenario::ExtractSpawInfo(script, 0);
    for (const auto& hero : *Mine().units) battle.PickUnit(hero->srl, hero->id, true);
}
// The longest frame on the way into a scene: for that time the picture stands still.
void WayIntoScene(benchmark::State& state, const char* scene) {
    LordsGame game;
    ZorvikLoadIndicator& way = ZorvikLoadIndicator::instance();
    const auto go = [&](const char* to) {
        double longest = 0;
        way.LoadScene(to, false);
        // Loading goes on inside the frames, so they must be run by hand until it ends. Only the
        // worst one counts: frames of 4, 90 and 7 ms give 90.
        while (way.isLoading()) {
            const double start = ThreadSeconds();
            game.Frame();
            game.graphics().Draw();
            longest = std::max(longest, ThreadSeconds() - start);
            // Present comes after the clock is read, so handing the picture to the screen is not
            // part of the frame's time.
            game.graphics().Present();
        }
        return longest;
    };
    // The way back to the world map and the preparation of the battle are repeated for each round
    // but not counted: only the second go gives the result.
    const auto goAnew = [&] {
        go("WorldMap");
        March();
        return go(scene);
    };
    game.graphics().SetVSyncCount(0);
    for (int i = 0; i < 2; ++i) goAnew();  // the device learns what the way needs
    for (auto _ : state) state.SetIterationTime(goAnew());
}
BENCHMARK(Title)->Unit(benchmark::kMillisecond)->UseManualTime();
BENCHMARK(Hall)->Unit(benchmark::kMillisecond)->UseManualTime();
BENCHMARK(Map)->Unit(benchmark::kMillisecond)->UseManualTime();
BENCHMARK(BattleThatWaits)->Unit(benchmark::kMillisecond)->UseManualTime();
BENCHMARK_CAPTURE(WayIntoScene, Map, "WorldMap")
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(5);
BENCHMARK_CAPTURE(WayIntoScene, Battle, "BattleMap")
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(5);

}  // namespace
