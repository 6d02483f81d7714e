// A guild war of 4,200 tiles with 120 corps and 10,000 visions; and its field with 150 corps in sight.
#include "data/permanent_data.h"
#include "engine/drawing/camera.h"
#include "engine/files/resources.h"
#include "frames.h"
#include "guildwar/render/battle_field_tile_map.h"
#include "guildwar/store/buffer_writer.h"
#include "guildwar/store/map_data.h"

using namespace GuildWar;

namespace {

constexpr int columns = 70, rows = 60, armies = 120, guilds = 6;

// Tile i lies in column i % 70 and row i / 70, so tile 71 is at (1, 1). All 4200 have the id 1.
GuildWarMapData Land() {
    GuildWarMapData map{columns, rows, {}, {}};
    for (int i = 0; i < columns * rows; ++i) map.Tiles.push_back({{i % columns, i / columns}, 1});
    return map;
}
// The same index always gets the same id and guild, so a second call with another shift describes
// the same corps one or more columns further on. Corps 10 stands at (0, 30) with shift 0 and at
// (1, 30) with shift 1.
std::vector<Corps> Armies(int count, int shift) {
    std::vector<Corps> corps(static_cast<std::size_t>(count));
    for (int i = 0; i < count; ++i) {
        corps[i].mutate_corps_id(i + 1);
        corps[i].mutate_guild_id(i % guilds + 1);
        corps[i].mutate_pos_x(static_cast<std::int16_t>((i * 7 + shift) % columns));
        corps[i].mutate_pos_y(static_cast<std::int16_t>(i * 3 % rows));
    }
    return corps;
}
// Six visions in a row share a tile, one for each guild. Vision 3000 belongs to guild 1 on tile
// 500, which is (10, 7). No pair of guild and tile comes twice within the first 6 * 4200 = 25,200.
std::vector<Vision> Visions(int first, int count) {
    std::vector<Vision> visions;
    for (int i = first; i < first + count; ++i) {
        const int tile = i / guilds % (columns * rows);
        visions.emplace_back(i % guilds + 1, tile % columns, tile / columns, 1);
    }
    return visions;
}
std::string Snapshot() {
    std::vector<GuildWar::Guild> all;
    for (int i = 1; i <= guilds; ++i) all.emplace_back(i, 0, 0, 0, 1, 0, i - 1, 0, 0);
    GuildWar::World world;
    world.mutate_play_end(1'000'000);
    return BufferWriter()
        .Add(&dataBuilder::add_world, world)
        .Add(&dataBuilder::add_guild, all)
        .Add(&dataBuilder::add_corps, Armies(armies, 0))
        .Add(&dataBuilder::add_vision, Visions(0, 10000))
        .Finish({"land"});
}

// Reads, links and tells a whole guild war.
void GuildWarSnapshot(benchmark::State& state) {
    const GuildWarMapData land = Land();
    // The bytes are built once, outside the loop, so that writing them isn't measured.
    const std::string bytes = Snapshot();
    for (auto _ : state) {
        // Each round needs empty tables, and neither making nor freeing them belongs to the time.
        state.PauseTiming();
        auto tables = std::make_unique<DataTables>(land, UserKey(1, 1));
        tables->clientVisionData.SetClientVisionGuildId(1);
        state.ResumeTiming();
        tables->ApplySnapshot(*ReadBuffer(bytes));
        tables->Tell();
        state.PauseTiming();
        // All 10,000 visions have a pair of guild and tile of their own, so a smaller table means
        // that some were lost and the time would be worthless.
        if (tables->visionDataTables.size() != 10000) state.SkipWithError("visions are missing");
        tables.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(GuildWarSnapshot)->Unit(benchmark::kMillisecond);

// A step of the guild war in which 50 corps move, 50 visions come and 50 go.
void GuildWarStep(benchmark::State& state) {
    DataTables tables(Land(), UserKey(1, 1));
    tables.clientVisionData.SetClientVisionGuildId(1);
    const std::string snapshot = Snapshot();
    tables.ApplySnapshot(*ReadBuffer(snapshot));
    tables.Tell();
    std::string steps[2];
    // The two steps undo each other, so they can alternate for as long as the benchmark runs. Step
    // 1 shifts the corps by a column, removes visions 3000 to 3049 and brings 6000 to 6049; step 0
    // does the reverse.
    for (int i = 0; i < 2; ++i) {
        std::vector<VisionKey> gone;
        for (const Vision& vision : Visions(i ? 3000 : 6000, 50)) gone.push_back(KeyOf<VisionKey>(vision));
        steps[i] = BufferWriter()
                       .Add(&dataBuilder::add_corps, Armies(50, i))
                       .Add(&dataBuilder::add_vision_deleted, gone)
                       .Add(&dataBuilder::add_vision, Visions(i ? 6000 : 3000, 50))
                       .Finish();
    }
    int turn = 0;
    for (auto _ : state) {
        // turn becomes 1 first. That matters, because the snapshot already has the corps where
        // step 0 puts them. The visions which the very first step brings are there already; from
        // the second step on, 50 really come and 50 go.
        tables.ApplyStep(*ReadBuffer(steps[turn ^= 1]));
        tables.Tell();
    }
}
BENCHMARK(GuildWarStep)->Unit(benchmark::kMillisecond);

// A frame of the guild war's field: the corps stand around the middle, and a third of them moves each half
// second.
void GuildWarFieldFrame(benchmark::State& state) {
    constexpr int crowd = 150, across = 15, shieldBearers = 15200001;
    engine::Application app{{.dataFolder = std::filesystem::temp_directory_path(),
                             .contentFolders = {SOURCE_FOLDER "/sample"},
                             .clock = {}}};
    PermanentData::instance().Reload([&](const std::string& path) { return app.resources().Read(path); });
    const auto map = GuildWarMapData::Load("GuildWar_3");
    DataTables tables(*map, UserKey(1, 1));
    // Lines the corps up 15 to a row from (10, 8) on, so 150 of them fill ten rows. Only every
    // third takes the shift: corps 45 moves from (10, 11) to (11, 11), while corps 46 stays.
    const auto corpsAt = [](int i, int shift) {
        Corps corps;
        corps.mutate_corps_id(i + 1);
        corps.mutate_guild_id(static_cast<std::uint64_t>(i % guilds + 1));
        corps.mutate_pos_x(static_cast<std::int16_t>(10 + i % across + (i % 3 == 0 ? shift : 0)));
        corps.mutate_pos_y(static_cast<std::int16_t>(8 + i / across));
        corps.mutate_military_power(4000 + i);
        return corps;
    };
    std::vector<Corps> all;
    std::vector<CorpsInformation> infos;
    std::vector<Vision> visions;
    for (int i = 0; i < crowd; ++i) {
        all.push_back(corpsAt(i, 0));
        infos.emplace_back().mutate_corps_id(i + 1);
        // Four job ids in turn, from 15200001 to 15200004.
        infos.back().mutate_job_id(shieldBearers + i % 4);
        infos.back().mutate_max_military_power(5000);
    }
    // Guild 1, whose view is set below, sees every tile of the map, so no corps is left out for
    // want of vision.
    for (const auto& [at, id] : map->Tiles)
        visions.emplace_back(1, static_cast<std::int16_t>(at.x), static_cast<std::int16_t>(at.y), 1);
    GuildWar::World world;
    world.mutate_play_end(1'000'000);
    world.mutate_town_grade(2);
    const std::string snapshot = BufferWriter()
                                     .Add(&dataBuilder::add_world, world)
                                     .Add(&dataBuilder::add_corps, all)
                                     .Add(&dataBuilder::add_corps_information, infos)
                                     .Add(&dataBuilder::add_vision, visions)
                                     .Finish({"Somebody"});
    tables.ApplySnapshot(*ReadBuffer(snapshot));
    tables.Tell();
    tables.clientVisionData.SetClientVisionGuildId(1);

    app.LoadScene("GuildWar");
    app.Frame();
    auto& field = *app.stage().Find("BattleField/TileMap")->Get<GuildWarBattleFieldTileMap>();
    field.RenderingDataInit(tables, "GuildWar_3");
    engine::Camera::Main()->SetSize(4.4f);
    int frame = 0;
    MeasureFrames(state, app, [&] {
        // The tables get a clock of their own, 16 further in each frame, so the movement is the
        // same however fast the machine is. 30 frames make 480, the half second between two moves.
        tables.UpdateTimeStamp(++frame * 16);
        if (frame % 30 == 0) {
            std::vector<Corps> moved;
            // Walks over the same indexes that corpsAt shifts, 50 corps in all. In frame 30 the
            // shift is 1, in frame 60 it is 0 again, so they step to and fro.
            for (int i = 0; i < crowd; i += 3) moved.push_back(corpsAt(i, frame / 30 % 2));
            const std::string step = BufferWriter().Add(&dataBuilder::add_corps, moved).Finish();
            tables.ApplyStep(*ReadBuffer(step));
            tables.Tell();
        }
        field.UpdateDatas();
    });
    // A field with corps out of sight would look cheaper than it is, so the result only counts if
    // all 150 were in the camera's view at the end.
    int seen = 0;
    for (const CorpsData& corps : tables.corpsDataTables) seen += corps.isInCameraSight();
    if (seen < crowd) state.SkipWithError("they aren't in sight");
}
BENCHMARK(GuildWarFieldFrame)->Unit(benchmark::kMillisecond)->UseManualTime();

}  // namespace
