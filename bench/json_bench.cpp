// The reply to a login: 10,000 records of ten members each.
#include <benchmark/benchmark.h>

#include "core/json.h"

namespace {

// ReadJson fills one of these for each element of the array through Read. The members are numbers
// of several widths, a flag, a text and a date, so each kind of conversion takes part.
struct Record {
    int id = 0, level = 0, exp = 0, grade = 0, state = 0;
    std::int64_t srl = 0;
    std::uint64_t userId = 0;
    bool locked = false;
    std::string name;
    DateTime date;
    void Read(const JsonObject& json) {
        json.Read("srl", srl);
        json.Read("user_id", userId);
        json.Read("item_id", id);
        json.Read("level", level);
        json.Read("exp", exp);
        json.Read("grade", grade);
        json.Read("state", state);
        json.Read("locked", locked);
        json.Read("name", name);
        json.Read("reg_date", date);
    }
};

// Built at the first call and kept, so both benchmarks read the same text.
const std::string& Reply() {
    static const std::string reply = [] {
        JsonWriter writer;
        writer.BeginArray();
        for (int i = 0; i < 10000; ++i) {
            writer.BeginObject();
            // Nine billion doesn't fit in 32 bits, which is why srl is a 64-bit member. The
            // user_id below goes out as text, though Record holds it as a number.
            writer.Write("srl", 9000000000 + i);
            writer.Write("user_id", std::to_string(i));
            for (const char* key : {"item_id", "level", "exp", "grade", "state"}) writer.Write(key, i);
            writer.Write("locked", i % 2 == 0);
            writer.Write("name", "장수");
            writer.Write("reg_date", "2020-03-09 01:02:03");
            writer.EndObject();
        }
        writer.EndArray();
        return writer.text();
    }();
    return reply;
}

void ParseReply(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(ParseJson(Reply()));
}
BENCHMARK(ParseReply)->Unit(benchmark::kMillisecond);

void ReadRecords(benchmark::State& state) {
    // Parsed ahead of the loop, so that only the way from the parsed values to the records is
    // measured.
    const json::value reply = ParseJson(Reply());
    for (auto _ : state) {
        std::vector<Record> records;
        ReadJson(reply, records);
        benchmark::DoNotOptimize(records.data());
    }
}
BENCHMARK(ReadRecords)->Unit(benchmark::kMillisecond);

}  // namespace
