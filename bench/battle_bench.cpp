// Benchmarks of the computer's players: the search of the map for every unit, and the scores of all its
// actions.
#include <benchmark/benchmark.h>

#include "../tests/support/sample_troops.h"
#include "battle/ai/action_search.h"
#include "battle/field/battle_weather.h"
#include "battle/field/geo_man.h"
#include "battle/field/ignition.h"
#include "battle/field/quick_path_finder_context.h"
#include "battle/flow/ai_turns.h"
#include "battle/flow/control_flow.h"
#include "battle/show/damage_numbers.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_figure.h"
#include "core/battle/scene_data_pipe.h"
#include "data/permanent_data.h"
#include "data/tables/tiles.h"
#include "data/tables/units.h"
#include "engine/files/resources.h"
#include "frames.h"

namespace {

// 40 x 40 tiles of all kinds, with 30 units on each side.
struct Field {
    // The order matters: the tables are loaded through the resources of the running application,
    // the map then takes terrain ids from data.tiles, and the heroes take theirs from data.units.
    Field() : app({std::filesystem::temp_directory_path(), {SOURCE_FOLDER "/sample"}, nullptr}) {
        PermanentData& data = PermanentData::instance();
        data.Reload([&](const std::string& path) { return app.resources().Read(path); });
        std::vector<GeoMan::Cell> cells(40 * 40);
        // i * i / 7 % 5 scatters the first five kinds of tile, so the table must hold at least
        // five. Cell 4 gives 16 / 7 = 2, the third kind; cell 10 gives 100 / 7 = 14 and so 4, the
        // fifth.
        for (std::size_t i = 0; i < cells.size(); ++i)
            cells[i].terrain = data.tiles.begin()[i * i / 7 % 5].id;
        GeoMan::instance().SetTiles({40, 40}, cells);
        for (int i = 0; i < 60; ++i) {
            // All kinds of heroes, with the skills that they have learnt already.
            auto hero = std::make_shared<UserUnit>();
            hero->SetId(std::next(data.units.begin(), i % static_cast<int>(data.units.size()))->id);
            hero->SetLevel(40);
            hero->SetStat(true);
            // The sides alternate, and since 40 is even, i * 7 % 40 keeps the parity of i. Own
            // units therefore stand on even columns and enemies on odd ones, mixed together but
            // never on one tile: unit 3 is an enemy at (21, 33).
            const auto side = i % 2 == 0 ? Zorvik::UnitSide::OWN : Zorvik::UnitSide::ENEMY;
            TroopMan::instance().Add(
                std::make_unique<UnitData>(std::move(hero), side, IntVector2(i * 7 % 40, i * 11 % 40)));
        }
    }
    engine::Application app;
};

void FindPaths(benchmark::State& state) {
    Field battle;
    QuickPathFinderContext context;
    // The argument of the benchmark is the range of the search. Only 255 also passes true to
    // BuildFindingArea.
    const auto search = [&] {
        context.Init(*TroopMan::instance().allUnitData()[30], static_cast<int>(state.range(0)));
        context.BuildFindingArea(state.range(0) == 255);
    };
    // One run ahead of the count keeps memory that is asked for only the first time out of the
    // result.
    search();
    CountAllocations(state, search);
}

void ChooseForWholeSide(benchmark::State& state) {
    Field battle;
    nAI::ActionSearch search;
    // One iteration is a whole side: the same search object serves all the enemy's units in turn.
    const auto choose = [&] {
        for (UnitData* const unit : TroopMan::instance().GetUnitsBySide(Zorvik::UnitSide::ENEMY))
            search.FindBestAction(*unit);
    };
    choose();
    CountAllocations(state, choose);
}
BENCHMARK(ChooseForWholeSide)->Unit(benchmark::kMillisecond);

// ---- Whole battles

struct SampleGame : engine::Application {
    SampleGame()
        : Application({.dataFolder = std::filesystem::temp_directory_path(),
                       .contentFolders = {SOURCE_FOLDER "/sample"},
                       .clock = {}}) {
        // The base class is complete when this body runs, so its resources can already be read.
        PermanentData::instance().Reload([this](const std::string& path) { return resources().Read(path); });
    }
};

// The computer against itself on every map of the sample, unseen: turns of a side in a second.
void PlayWholeBattles(benchmark::State& state) {
    int sides = 0, open = 0;
    double seconds = 0;
    for (auto _ : state)
        for (const auto& file : std::filesystem::directory_iterator(SOURCE_FOLDER "/sample/Map")) {
            // The file name without its ending is the id of the map; files whose name isn't a
            // number are passed over.
            const auto mapId = text::Parse<int>(file.path().stem().string());
            if (!mapId) continue;
            SampleGame app;
            SceneDataPipe::instance().battlemapID = *mapId;
            MapLoader::instance().Load(*mapId);
            PlaceSampleTroops();
            ControlFlow& flow = ControlFlow::instance();
            // Added before the flow starts, so that turns that begin during the start are counted
            // as well.
            flow.OnTurnOwnerChanged.Add([&] { ++sides; });
            flow.InitializeTurn();
            flow.BattleStart();
            flow.StartFlow();
            AiTurns::instance().TurnOnAI();
            const TroopMan& troops = TroopMan::instance();
            const auto isOver = [&] {
                return troops.GetAliveUnitCnt(Zorvik::UnitGroup::OWNALLY) == 0 ||
                       troops.GetAliveUnitCnt(Zorvik::UnitGroup::ENEMYALLY) == 0;
            };
            // The clock starts after the map is loaded and the troops are placed, so only the
            // frames of the battle count towards the rate.
            const double start = ThreadSeconds();
            constexpr int mostTurns = 40;
            while (!isOver() && runningBattle.currentTurn < mostTurns) app.Frame();
            seconds += ThreadSeconds() - start;
            // Adds 1 for a battle that the limit of turns has stopped, 0 for one that was won.
            open += !isOver();
            // The state of the battle is global; the next map must not begin with the turn count
            // of this one.
            runningBattle = {};
        }
    // 300 turns of a side in 1.5 seconds of work give 200.
    state.counters["sides per second"] = sides / seconds;
    state.counters["undecided"] = open;
}
BENCHMARK(PlayWholeBattles)->Unit(benchmark::kSecond)->Iterations(1);

// 60 units in the rain, fires among them, and numbers over all heads.
void CrowdedBattle(benchmark::State& state) {
    SampleGame app;
    SceneDataPipe::instance().battlemapID = 4000006;
    app.LoadScene("BattleMap");
    for (int i = 0; i < 10; ++i) app.Frame();
    for (int i = 0; i < 7; ++i) PlaceSampleTroops();
    BattleWeather::instance().SetWeather(Zorvik::Weather::rain);
    const IntVector2 size = GeoMan::instance().dimension();
    // Twelve tiles in a row across the middle: on a map 40 wide, x runs from 14 to 25.
    for (int i = 0; i < 12; ++i)
        Battle::Ignition::Ignite(Battle::Ignition::spreadingFire, {size.x / 2 - 6 + i, size.y / 2});
    int frame = 0;
    MeasureFrames(state, app, [&] {
        // New numbers appear in every 30th frame, and the frame count itself is the number shown.
        // The warm-up frames of MeasureFrames count too.
        if (++frame % 30 != 0) return;
        for (const UnitData* const unit : TroopMan::instance().allUnitData())
            if (unit->figure) DamageNumbers::Show(*unit->figure, frame, EffectHP::DamageType::normal);
    });
}
BENCHMARK(CrowdedBattle)->Unit(benchmark::kMillisecond)->UseManualTime();

// The ways of a unit's turn, and the way to a goal anywhere on the map.
BENCHMARK(FindPaths)->Arg(6)->Arg(255)->Unit(benchmark::kMicrosecond);

}  // namespace
