// The world map with 200 towns, each with its marks: how long it takes to open, and to be drawn while the
// camera moves; and how soon the lists of towns and of 500 heroes are there.
#include "core/texts/format.h"
#include "data/permanent_data.h"
#include "data/tables/units.h"
#include "engine/drawing/camera.h"
#include "engine/files/resources.h"
#include "frames.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "world/court/panel_change_king.h"
#include "world/map/world_map_camera_controller.h"
#include "world/map/world_map_control_flow.h"
#include "world/map/world_map_controller.h"
#include "world/recon/panel_sham_battle.h"
#include "world/soldiers/panel_soldier_training.h"
#include "world/town/popup_town_info_list.h"

namespace {

constexpr int townCount = 200, heroCount = 500;

struct LargeLand {
    // Towns and their links are written as table text, and the player's towns and heroes as JSON.
    // The tables are loaded first, because the heroes are made from the rows of Unit.
    LargeLand() {
        std::string towns =
            "name:text\tid:int\tgrade:int\tprefab:text\tstate:int\tcloud:int\tposition_X:int\tposition_Y:int";
        std::string links = "id:int\tedge:int\tlink:ints", known;
        for (int i = 0; i < townCount; ++i) {
            const std::string id = std::to_string(1 + i), grade = std::to_string(i % 5);
            // Ten rows of twenty towns: x runs from 3200 to 8900, y from 2200 to 5800. Town 21
            // starts the second row at 3200, 2600. The five grades and their prefabs take turns.
            towns += "\nTown " + id + '\t' + id + '\t' + grade + "\tTown_" + grade + "\t4600001\t1\t" +
                     std::to_string(3200 + i % 20 * 300) + '\t' + std::to_string(2200 + i / 20 * 400);
            // Each town links to the next and the last back to the first, so the roads form one
            // ring: 1 to 2, 200 to 1.
            links += '\n' + id + "\t0\t" + std::to_string(1 + (i + 1) % townCount);
            // Towns with an even id belong to user 7, the player, and the others have owner 0: i =
            // 1 gives town 2 with owner 7.
            known += std::string(i ? "," : "") + R"({"user_id":7,"town_id":)" + id +
                     R"(,"food_harvest_date":"2020-01-01 00:00:00","owner":)" + (i % 2 ? "7}" : "0}");
        }
        PermanentData::instance().Reload([&](const std::string& path) -> std::optional<std::string> {
            // The name without folder and ending decides: two tables are replaced by the texts
            // above, and the rest come from the sample folder.
            const std::string name = std::filesystem::path(path).stem();
            return name == "Towns" ? towns : name == "Worldmaps" ? links : app.resources().Read(path);
        });
        std::string heroes;
        const auto& rows = Rows<Unit>();
        // The kinds of units repeat when there are fewer than 500, while srl stays unique.
        // Experience grows by 50 from hero to hero, up to 24950.
        for (int i = 0; i < heroCount; ++i)
            heroes += Format(R"({0}{{"srl":{1},"unit_id":{2},"exp":{3}}})", i ? "," : "", i + 1,
                             rows.begin()[i % rows.size()].id, i * 50);
        MyUserData::instance().Deserialize(ParseJson(R"({"user":{"user_id":7},"towns":{"upserted":[)" +
                                                     known + R"(]},"units":{"upserted":[)" + heroes + "]}}"));
    }
    void Open() {
        app.LoadScene("WorldMap");
        app.Frame();
        // Looking for the last town proves that the large map was really built; otherwise the
        // benchmark would time a nearly empty scene.
        if (!WorldMapController::instance()->GetTownObj(townCount)) throw std::logic_error("no towns");
    }
    engine::Application app{{.dataFolder = std::filesystem::temp_directory_path(),
                             .contentFolders = {SOURCE_FOLDER "/sample"},
                             .clock = {}}};
};

void WorldMapOpens(benchmark::State& state) {
    LargeLand land;
    land.Open();  // the first opening reads the pictures
    for (auto _ : state) {
        const double before = ThreadSeconds();
        land.Open();
        state.SetIterationTime(ThreadSeconds() - before);
    }
}
BENCHMARK(WorldMapOpens)->Unit(benchmark::kMillisecond)->UseManualTime();

void WorldMapMoves(benchmark::State& state) {
    LargeLand land;
    land.Open();
    WorldMapCameraController::instance()->SetZoomStep(4);
    float x = 0;
    MeasureFrames(state, land.app, [&] {
        // The camera slides by 0.1 until it has passed 5 and then jumps back to -5, so one sweep
        // takes about a hundred frames and the 1000 iterations make about ten.
        x = x > 5 ? -5 : x + 0.1f;
        WorldMapCameraController::instance()->object().SetLocalPosition(engine::Vec2{x, 0});
    });
}
BENCHMARK(WorldMapMoves)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1000);

// The name must be that of the object which show puts on the root, since it is found by it
// afterwards. The time covers show and one frame, in which the new panel is first brought up to
// date.
void Opens(benchmark::State& state, const char* name, void (*show)()) {
    LargeLand land;
    land.Open();
    // Town 2 is one of the player's own, as LargeLand gives him the even ids.
    WorldMapControlFlow::instance().controlTownId = 2;
    for (auto _ : state) {
        const double before = ThreadSeconds();
        show();
        land.app.Frame();
        state.SetIterationTime(ThreadSeconds() - before);
        // Removed at once and after the time is taken, so the next round builds the panel from
        // nothing and the removal is not counted.
        Util::GetUIObjectOnRoot(name)->DestroyNow();
    }
}
BENCHMARK_CAPTURE(Opens, ListOfTowns, "TownInfoList", PopupTownInfoList::Show)
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime();
BENCHMARK_CAPTURE(Opens, CandidatesForMayor, "ChangeLeader", PanelChangeKing::ShowChangeMayor)
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime();
BENCHMARK_CAPTURE(Opens, PracticeBattles, "PanelShamBattle", PanelShamBattle::Show)
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime();
BENCHMARK_CAPTURE(Opens, Soldiers, "UnitForm", PanelSoldierTraining::Show)
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime();

}  // namespace
