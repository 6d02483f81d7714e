// The world map with 200 towns, each with its marks: how long it takes to open, and to be drawn while the
// camera moves.
#include "data/permanent_data.h"
#include "engine/camera.h"
#include "engine/resources.h"
#include "frames.h"
#include "player/my_user_data.h"
#include "world/map/world_map_camera_controller.h"
#include "world/map/world_map_controller.h"

namespace {

constexpr int townCount = 200;

struct LargeLand {
    LargeLand() {
        std::string towns =
            "name:text\tid:int\tgrade:int\tprefab:text\tstate:int\tcloud:int\tposition_X:int\tposition_Y:int";
        std::string links = "id:int\tedge:int\tlink:ints", known;
        for (int i = 0; i < townCount; ++i) {
            const std::string id = std::to_string(1 + i), grade = std::to_string(i % 5);
            towns += "\nTown " + id + '\t' + id + '\t' + grade + "\tTown_" + grade + "\t4600001\t1\t" +
                     std::to_string(3200 + i % 20 * 300) + '\t' + std::to_string(2200 + i / 20 * 400);
            links += '\n' + id + "\t0\t" + std::to_string(1 + (i + 1) % townCount);
            known += std::string(i ? "," : "") + R"({"user_id":7,"town_id":)" + id +
                     R"(,"food_harvest_date":"2020-01-01 00:00:00","owner":)" + (i % 2 ? "7}" : "0}");
        }
        PermanentData::instance().Reload([&](const std::string& path) -> std::optional<std::string> {
            const std::string name = std::filesystem::path(path).stem();
            return name == "Towns" ? towns : name == "Worldmaps" ? links : app.resources().Read(path);
        });
        MyUserData::instance().Deserialize(
            ParseJson(R"({"user":{"user_id":7},"towns":{"upserted":[)" + known + "]}}"));
    }
    void Open() {
        app.LoadScene("WorldMap");
        app.Frame();
        if (!WorldMapController::instance()->GetTownObj(townCount)) throw std::logic_error("no towns");
    }
    engine::Application app{{.dataFolder = std::filesystem::temp_directory_path(),
                             .contentFolders = {SOURCE_FOLDER "/sample"},
                             .clock = {}}};
};

void WorldMapOpens(benchmark::State& state) {
    LargeLand land;
    land.Open();  // pictures are read once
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
        x = x > 5 ? -5 : x + 0.1f;
        WorldMapCameraController::instance()->object().SetLocalPosition(engine::Vec2{x, 0});
    });
}
BENCHMARK(WorldMapMoves)->Unit(benchmark::kMillisecond)->UseManualTime();

}  // namespace
