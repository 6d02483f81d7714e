// The reply to a login: 5 MB with 45,000 items.
#include "core/json.h"
#include "core/texts/format.h"
#include "data/permanent_data.h"
#include "data/tables/items.h"
#include "data/tables/units.h"
#include "engine/application.h"
#include "engine/files/resources.h"
#include "engine/files/settings.h"
#include "engine/web/local_server.h"
#include "engine/web/web.h"
#include "frames.h"
#include "net/http_request.h"
#include "net/server_setting.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "player/user_data_set.h"

namespace {

constexpr int itemCount = 45000;

// Needs the table of items, so a Client must exist before the first call. The text is built once
// and shared by the benchmarks that follow.
const std::string& Reply() {
    static const std::string reply = [] {
        const auto& rows = Rows<Item>();
        JsonWriter writer;
        writer.BeginObject();
        writer.Write("user", ParseJson(R"({"user_id":7,"exp":5000})"));
        writer.Key("items");
        writer.BeginObject();
        writer.Key("upserted");
        writer.BeginArray();
        for (int i = 0; i < itemCount; ++i) {
            writer.BeginObject();
            // Each item has a serial of its own, so none replaces another and the checks can
            // expect exactly itemCount of them. The kinds of items repeat when the table is used
            // up.
            writer.Write("srl", 9000000000 + i);
            writer.Write("user_id", 1234567890123);
            writer.Write("item_id", rows.begin()[i % rows.size()].id);
            writer.Write("exp", i % 500);
            writer.Write("amount", 1 + i % 99);
            writer.Write("locked", i % 2);
            writer.Write("upd_date", "2020-03-09 01:02:03");
            writer.EndObject();
        }
        writer.EndArray();
        writer.EndObject();
        writer.EndObject();
        return writer.text();
    }();
    return reply;
}

struct Client {
    Client() : app({std::filesystem::temp_directory_path(), {SOURCE_FOLDER "/sample"}, nullptr}) {
        PermanentData::instance().Reload([&](const std::string& path) { return app.resources().Read(path); });
    }
    engine::Application app;
};

void ParseLogin(benchmark::State& state) {
    // Not used by name, but it loads the tables that Reply reads.
    const Client client;
    for (auto _ : state) {
        const json::value reply = ParseJson(Reply());
        benchmark::DoNotOptimize(&reply);
    }
    // Lets the benchmark also report how many bytes are parsed in a second.
    state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * Reply().size()));
}

void MergeLogin(benchmark::State& state) {
    const Client client;
    const json::value reply = ParseJson(Reply());
    for (auto _ : state) {
        MyUserData::instance().Deserialize(reply);
        if (MyUserData::instance().items->size() != itemCount) state.SkipWithError("items are missing");
        state.PauseTiming();
        // The player is dropped outside the measured time, so that each round merges into nothing,
        // as a login does, and not into the items of the round before.
        UserDataSet::instance().DestroyMyUserData();
        state.ResumeTiming();
    }
}

// A login's whole way from the server. What counts is the longest frame: another thread deciphers and parses.
void ReceiveLogin(benchmark::State& state) {
    Client client;
    const PacketCipher cipher(client.app.settings());
    // The two braces at the end close the packet and the whole body around the player's data.
    const std::string body = R"({"success":true,"packet":{"myData":)" + Reply() + "}}";
    // Enciphered once with the client's own settings, so the client can decipher it and the server
    // has no work beyond sending.
    const std::string packet = cipher.Encipher(body, {}, true).value();
    const engine::LocalServer server([&](const auto&) { return engine::ServerResponse{.body = packet}; });
    // The address must be in the settings before ServerSetting is reset, so that the request goes
    // to the local server.
    client.app.settings().Set("GAME_SERVER_HOST_URL", server.url());
    ServerSetting::Reset();
    double longestFrame = 0;
    for (auto _ : state) {
        HttpRequest::instance().ExpireSession();
        bool isDone = false;
        HttpRequest::Send("/user/login", {}, [&](const auto& reply) { isDone = reply.success(); });
        // While isDone is false nothing is subtracted, so the loop runs until the login has
        // succeeded. Then after falls from 3 to 0, one for each frame, counting the frame that
        // brought the reply.
        for (int after = 3; after > 0; after -= isDone) {  // one of the next frames frees the reply
            // Only the work of this thread counts: neither the wait for the answer nor what other
            // threads do makes a frame longer.
            const double start = ThreadSeconds();
            client.app.Frame();
            longestFrame = std::max(longestFrame, (ThreadSeconds() - start) * 1000);
            client.app.web().WaitForAnswer(0.01);
        }
        if (MyUserData::instance().items->size() != itemCount) state.SkipWithError("items are missing");
        UserDataSet::instance().DestroyMyUserData();
    }
    state.counters["longest frame (ms)"] = longestFrame;
}

// Every reply after the login changes a few records.
void MergeGain(benchmark::State& state) {
    const Client client;
    MyUserData::instance().Deserialize(ParseJson(Reply()));
    // Serial 9000000007 is item 7 of the login, which came with an amount of 8. The merge
    // therefore changes a record among 45,000 and adds none.
    const json::value reply = ParseJson(R"({"items":{"upserted":[{"srl":9000000007,"amount":100}]}})");
    for (auto _ : state) MyUserData::instance().Deserialize(reply);
}

// 500 heroes in full gear: as a login brings them, and as a list sorts them after something has changed.
struct Heroes : Client {
    // The base class has loaded the tables by now, which Rows<Unit> needs. The text is put
    // together by hand: a comma precedes every hero but the first, and doubled braces stand for
    // single ones in the format.
    Heroes() {
        const auto& rows = Rows<Unit>();
        std::string text = R"({"user":{"user_id":7},"units":{"upserted":[)";
        for (int i = 0; i < 500; ++i)
            text += (i ? "," : "") +
                    Format(R"({{"srl":{0},"user_id":7,"unit_id":{1},"exp":90000,"weapon":3010014,)"
                           R"("passive1":2300001,"passive2":2300002,"passive3":2300003}})",
                           i + 1, rows.begin()[i % rows.size()].id);
        reply = ParseJson(text + "]}}");
    }
    json::value reply;
};
void MergeHeroes(benchmark::State& state) {
    const Heroes client;
    for (auto _ : state) {
        MyUserData::instance().Deserialize(client.reply);
        // The serials run from 1 to 500, so fewer heroes mean that the merge has lost some.
        if (MyUserData::instance().units->size() != 500) state.SkipWithError("heroes are missing");
        state.PauseTiming();
        UserDataSet::instance().DestroyMyUserData();
        state.ResumeTiming();
    }
}
void ComputeStats(benchmark::State& state) {
    const Heroes client;
    MyUserData::instance().Deserialize(client.reply);
    for (auto _ : state)
        for (const auto& unit : *MyUserData::instance().units) {
            // Without this the stats of an earlier round could be used again, and there would be
            // nothing to compute.
            unit->InvalidateStat();
            benchmark::DoNotOptimize(unit->combatPower());
        }
}
// The counterpart of ComputeStats: nothing is invalidated between the rounds, so this is the price
// of asking for a stat that hasn't changed.
void ReadStats(benchmark::State& state) {
    const Heroes client;
    MyUserData::instance().Deserialize(client.reply);
    for (auto _ : state)
        for (const auto& unit : *MyUserData::instance().units) benchmark::DoNotOptimize(unit->def());
}

BENCHMARK(ParseLogin)->Unit(benchmark::kMillisecond);
BENCHMARK(MergeLogin)->Unit(benchmark::kMillisecond);
// Real time, because much of a login is spent waiting for the server and for the other thread.
BENCHMARK(ReceiveLogin)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(MergeGain)->Unit(benchmark::kMillisecond);
BENCHMARK(MergeHeroes)->Unit(benchmark::kMillisecond);
BENCHMARK(ComputeStats)->Unit(benchmark::kMicrosecond);
BENCHMARK(ReadStats)->Unit(benchmark::kMicrosecond);

}  // namespace
