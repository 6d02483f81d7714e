// Game data of the size of a live game: 100,000 rows with 3 million cells in all 228 tables.
#include <benchmark/benchmark.h>

#include <random>

#include "data/permanent_data.h"
#include "data/tables/items.h"

namespace {

// The fixed seed gives the same rolls on each run with the same standard library, so results can
// be compared. The state is shared, so one more roll anywhere changes the cells made after it.
std::mt19937 dice(1);
// Gives 0 to below - 1, both included; below must be at least 1.
int Roll(int below) { return std::uniform_int_distribution(0, below - 1)(dice); }

std::string MakeCell(ColumnType type) {
    static constexpr const char* words[] = {"공격", "수비", "TextureAtlas", "Icon_0", "장수", "의 ", "a", ""};
    std::string cell;
    switch (type) {
        case ColumnType::int_:
            // Two numbers of three are short, 0 to 99; the third has seven digits, 1000000 to
            // 9999999, like an id.
            return std::to_string(Roll(3) ? Roll(100) : 1000000 + Roll(9000000));
        case ColumnType::text:
            for (int i = Roll(5); i > 0; --i) cell += words[Roll(std::size(words))];
            return cell;
        case ColumnType::ints:
            // Zero to four numbers, with a comma after each but the last: a roll of 3 may give
            // "12,7,905", a roll of 0 an empty cell.
            for (int i = Roll(5); i > 0; --i) cell += std::to_string(Roll(10000)) + (i > 1 ? "," : "");
            return cell;
        case ColumnType::texts:
            return "하나|둘|셋";
    }
    return cell;
}

// Assets by path. Wide tables get more rows than narrow ones, as they do in the game.
const std::unordered_map<std::string, std::string>& Assets() {
    // Built once, at the first call, and shared by the benchmarks that follow. Both callers fetch
    // it ahead of their timed loops, so making the text is not measured.
    static const auto assets = [] {
        std::unordered_map<std::string, std::string> result;
        const auto tables = PermanentData::instance().tables();
        // With the power 1.6, a table with twice the columns gets about three times the rows.
        const auto weight = [](const TableBase* table) {
            return std::pow(table->rowType().columns.size(), 1.6);
        };
        double sum = 0;
        for (const TableBase* table : tables) sum += weight(table);
        std::size_t rows = 0, cells = 0, bytes = 0;
        for (const TableBase* table : tables) {
            static constexpr const char* types[] = {":int", ":text", ":ints", ":texts"};
            const auto& columns = table->rowType().columns;
            std::string text;
            // The heading has the form name:type, split by tabs. The list of types is indexed by
            // the value of ColumnType, so its order must follow that enum.
            for (const auto& column : columns)
                text.append(text.empty() ? "" : "\t").append(column.name) +=
                    types[static_cast<int>(column.type)];
            // The table's share of 100,000 rows: one with a hundredth of the whole weight gets
            // 1000. Fractions are cut off, so the sum may fall a little short.
            const int count = static_cast<int>(100000 * weight(table) / sum);
            for (int row = 0; row < count; ++row) {
                for (std::size_t i = 0; i < columns.size(); ++i) {
                    text += i == 0 ? '\n' : '\t';
                    // Keys count up from 2200000 so that no two rows of a table share one, and
                    // "left" is 1 throughout. FindItem and FindTileCost look for just these
                    // numbers.
                    const bool isKey = columns[i].name == "id" || columns[i].name == "right";
                    text += columns[i].name == "left" ? "1"
                            : isKey                   ? std::to_string(2200000 + row)
                                                      : MakeCell(columns[i].type);
                }
            }
            rows += count, cells += count * columns.size(), bytes += text.size();
            result["PermanentData/" + table->name() + ".asset"] = std::move(text);
        }
        std::printf("%zu rows, %zu cells, %zu bytes\n", rows, cells, bytes);
        return result;
    }();
    return assets;
}

void ReloadTables(benchmark::State& state) {
    const auto& assets = Assets();
    bool isChanged = false;
    for (auto _ : state) {
        state.PauseTiming();
        auto copies = assets;  // as if just read from their files, and changed since the last time
        // Every other round gets two empty lines more, so a text differs from the one loaded the
        // round before. Otherwise a reload that compares texts could skip the work.
        isChanged = !isChanged;
        if (isChanged)
            for (auto& [path, text] : copies) text += "\n\n";
        state.ResumeTiming();
        // The copies were made while the clock stood still and are moved out here, so copying is
        // not counted. A path can therefore be read only once in a round.
        PermanentData::instance().Reload([&](const std::string& path) { return std::move(copies.at(path)); });
    }
}
BENCHMARK(ReloadTables)->Unit(benchmark::kMillisecond)->Iterations(20);

// The measure for the tables: the same bytes split into cells by a plain loop.
void SplitPlainly(benchmark::State& state) {
    const auto& assets = Assets();
    // Allocated once, outside the timed loop. It must stay longer than the number of cells in
    // Assets(), for the loop writes without checking.
    std::vector<std::string_view> cells(4'000'000);
    for (auto _ : state) {
        std::size_t count = 0;
        for (const auto& [path, text] : assets) {
            const char* first = text.data();
            for (const char* at = first; at != text.data() + text.size(); ++at) {
                if (*at != '\t' && *at != '\n') continue;
                cells[count++] = {first, static_cast<std::size_t>(at - first)};
                first = at + 1;
            }
        }
        benchmark::DoNotOptimize(count);
    }
}
BENCHMARK(SplitPlainly)->Unit(benchmark::kMillisecond)->Iterations(20);

void FindItem(benchmark::State& state) {
    const auto& items = Rows<Item>();
    int id = 0;
    for (auto _ : state) {
        const Item* item = items[2200000 + id];
        // The next id depends on the row just found, so the processor cannot run the searches side
        // by side. The mask keeps id within 0 to 1023: from 3, an odd tier leads to 3 * 5 + 1 =
        // 16. A missing row counts as odd.
        id = (id * 5 + (item ? item->tier & 1 : 1)) & 1023;
    }
    benchmark::DoNotOptimize(id);
}
BENCHMARK(FindItem);

void FindTileCost(benchmark::State& state) {
    // The first key is resolved once, ahead of the loop, so only the search by the second is
    // measured. As in FindItem, each result decides the next key, here among 16.
    const auto line = PermanentData::instance().tileJobCosts[1];
    int tile = 0;
    for (auto _ : state) tile = (tile * 5 + (line[2200000 + tile] & 1)) & 15;
    benchmark::DoNotOptimize(tile);
}
BENCHMARK(FindTileCost);

}  // namespace
