// A guild war of 4,200 tiles with 120 corps and 10,000 visions.
#include <benchmark/benchmark.h>

#include "guildwar/entities/data_tables.h"
#include "guildwar/store/buffer_writer.h"
#include "guildwar/store/map_data.h"

using namespace GuildWar;

namespace {

constexpr int columns = 70, rows = 60, armies = 120, guilds = 6;

GuildWarMapData Land() {
    GuildWarMapData map{columns, rows, {}, {}};
    for (int i = 0; i < columns * rows; ++i) map.Tiles.push_back({{i % columns, i / columns}, 1});
    return map;
}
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
std::vector<Vision> Visions(int first, int count) {
    std::vector<Vision> visions;
    for (int i = first; i < first + count; ++i) {
        const int tile = i / guilds % (columns * rows);
        visions.emplace_back(i % guilds + 1, tile % columns, tile / columns, 1);
    }
    return visions;
}
std::string Snapshot() {
    std::vector<Guild> all;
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

// Reads, links and tells all of it.
void GuildWarSnapshot(benchmark::State& state) {
    const GuildWarMapData land = Land();
    const std::string bytes = Snapshot();
    for (auto _ : state) {
        state.PauseTiming();
        auto tables = std::make_unique<DataTables>(land, UserKey(1, 1));
        tables->clientVisionData.SetClientVisionGuildId(1);
        state.ResumeTiming();
        tables->ApplySnapshot(*ReadBuffer(bytes));
        tables->Tell();
        state.PauseTiming();
        if (tables->visionDataTables.size() != 10000) state.SkipWithError("visions are missing");
        tables.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(GuildWarSnapshot)->Unit(benchmark::kMillisecond);

// 50 corps move, 50 visions come and 50 go.
void GuildWarStep(benchmark::State& state) {
    DataTables tables(Land(), UserKey(1, 1));
    tables.clientVisionData.SetClientVisionGuildId(1);
    const std::string snapshot = Snapshot();
    tables.ApplySnapshot(*ReadBuffer(snapshot));
    tables.Tell();
    std::string steps[2];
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
        tables.ApplyStep(*ReadBuffer(steps[turn ^= 1]));
        tables.Tell();
    }
}
BENCHMARK(GuildWarStep)->Unit(benchmark::kMillisecond);

}  // namespace
