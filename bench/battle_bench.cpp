// What the computer's players do: searching the map for every unit, and weighing all that it could do.
#include <benchmark/benchmark.h>

#include "battle/ai/action_search.h"
#include "battle/field/geo_man.h"
#include "battle/field/quick_path_finder_context.h"
#include "battle/units/troop_man.h"
#include "data/permanent_data.h"
#include "data/tables/tiles.h"
#include "data/tables/units.h"
#include "engine/resources.h"
#include "frames.h"

namespace {

// 40 x 40 tiles of all kinds, with 30 units on each side.
struct Battle {
    Battle() : app({std::filesystem::temp_directory_path(), {SOURCE_FOLDER "/sample"}, nullptr}) {
        PermanentData& data = PermanentData::instance();
        data.Reload([&](const std::string& path) { return app.resources().Read(path); });
        std::vector<GeoMan::Cell> cells(40 * 40);
        for (std::size_t i = 0; i < cells.size(); ++i)
            cells[i].terrain = data.tiles.begin()[i * i / 7 % 5].id;
        GeoMan::instance().SetTiles({40, 40}, cells);
        for (int i = 0; i < 60; ++i) {
            auto hero = std::make_shared<UserUnit>();
            hero->SetId(data.units.begin()->id);
            hero->res().Set(EnumData::UnitResType::HP, 100);
            const auto side = i % 2 == 0 ? Zorvik::UnitSide::OWN : Zorvik::UnitSide::ENEMY;
            TroopMan::instance().Add(
                std::make_unique<UnitData>(std::move(hero), side, IntVector2(i * 7 % 40, i * 11 % 40)));
        }
    }
    engine::Application app;
};

void FindPaths(benchmark::State& state) {
    Battle battle;
    QuickPathFinderContext context;
    const auto search = [&] {
        context.Init(*TroopMan::instance().allUnitData()[30], static_cast<int>(state.range(0)));
        context.BuildFindingArea(state.range(0) == 255);
    };
    search();
    CountAllocations(state, search);
}

void ChooseForWholeSide(benchmark::State& state) {
    Battle battle;
    nAI::ActionSearch search;
    const auto choose = [&] {
        for (UnitData* const unit : TroopMan::instance().GetUnitsBySide(Zorvik::UnitSide::ENEMY))
            search.FindBestAction(*unit);
    };
    choose();
    CountAllocations(state, choose);
}
BENCHMARK(ChooseForWholeSide)->Unit(benchmark::kMillisecond);

// A unit's turn, and the way to a goal anywhere on the map.
BENCHMARK(FindPaths)->Arg(6)->Arg(255)->Unit(benchmark::kMicrosecond);

}  // namespace
