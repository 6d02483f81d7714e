/*
 * Loads small tab-separated texts into a Table and a Matrix, groups rows through a Derived value,
 * and checks what can be looked up afterwards. The first line of a text names and types the
 * columns, and the lines after it are rows, which reach Sample through its COLUMNS list. The tests
 * go from single cells through repeated ids and reloads to groups computed from a table, which
 * must notice both a reload and a correction.
 */
#include "data/table.h"

#include <gtest/gtest.h>

#include "data/derived.h"
#include "data/row_type.h"
#include "engine/log.h"

namespace {

struct Sample {
    int id;
    Text name;
    Ints weathers;
    Texts lines;
    int mp;
    COLUMNS(id, name, weathers, lines, mp)
};

std::vector<TableBase*> loadOrder;

std::vector<int> Ids(const Table<Sample>& table) {
    std::vector<int> ids;
    for (const Sample& row : table) ids.push_back(row.id);
    return ids;
}

TEST(Table, ReadsEveryKindOfCell) {
    Table<Sample> table(loadOrder, "Samples");
    // The header's order differs from the struct's and Sample has no member called new, so columns
    // are matched by name and the unknown one is passed over.
    table.Load(
        "mp:int\tid:int\tname:text\tnew:ints\tlines:texts\tweathers:ints\n"
        "-7\t1\tfire \\t\\n\\\\\t1,2\tone|two\\|three||\t3,-4\n"
        "\n"
        "2147483647\t2\t\t\t\t\n"
        "-2147483648\t3\tC:\\\t5");
    const Sample& full = *table[1];
    EXPECT_EQ(full.mp, -7);
    EXPECT_EQ(full.name, "fire \t\n\\");
    // Only a bare bar separates: the escaped one stays in "two|three", and the two bars at the end
    // give two empty texts.
    EXPECT_TRUE(std::ranges::equal(full.lines, std::vector<Text>{"one", "two|three", "", ""}));
    EXPECT_TRUE(std::ranges::equal(full.weathers, std::vector{3, -4}));
    EXPECT_EQ(full.weathers[2], 0) << "the index lies beyond the end";
    const Sample& empty = *table[2];
    EXPECT_EQ(empty.mp, INT_MAX);
    EXPECT_TRUE(empty.name.empty() && empty.weathers.empty() && empty.lines.empty());
    EXPECT_EQ(table[3]->mp, INT_MIN) << "a line may end early";
    // A lone backslash at the end of a cell escapes nothing and stays as it is.
    EXPECT_EQ(table[3]->name, "C:\\");
}

TEST(Table, FirstOfARepeatedIdWinsAndOrderStays) {
    Table<Sample> table(loadOrder, "Samples");
    table.Load("id:int\tmp:int\n5\t1\n7\t2\n5\t3\n-1\t4\n0\t5\n7\t6\n4000000\t7\n");
    EXPECT_EQ(Ids(table), (std::vector{5, 7, -1, 0, 4000000}));
    // Compares addresses, so a lookup by id must give the very row that iteration visits, also for
    // -1 and 4000000.
    for (const Sample& row : table) EXPECT_EQ(table[row.id], &row);
    EXPECT_EQ(table[5]->mp, 1);
    EXPECT_EQ(table[6], nullptr);
    EXPECT_EQ(table.First(&Sample::mp, 4)->id, -1);
    // The value 3 stood only in the second row with id 5, which was dropped, so a search by value
    // can't find it either.
    EXPECT_EQ(table.First(&Sample::mp, 3), nullptr);
}

TEST(Table, ReloadKeepsOldRowsAndFailsWhole) {
    Table<Sample> table(loadOrder, "Samples");
    EXPECT_FALSE(table) << "the table is absent before the first load";
    EXPECT_EQ(table[0], nullptr);

    table.Load("id:int\tname:text\n1\told\n2\tgone");
    const Sample* old = table[1];
    table.Load("id:int\tname:text\n1\tnew");
    EXPECT_EQ(old->name, "old");
    EXPECT_EQ(table[1]->name, "new");
    EXPECT_EQ(table[2], nullptr);

    // The temporary string is gone after this statement, so the name relies on what Keep returns.
    table.Correct(*table[1]).name = table.Keep(std::string("corrected"));
    EXPECT_EQ(table[1]->name, "corrected");
    table.Load("id:int\tname:text\n1\tnew");
    EXPECT_EQ(table[1]->name, "new") << "a reload takes corrections back";
    const Sample* same = table[1];
    table.Load("id:int\tname:text\n1\tnew");
    EXPECT_EQ(table[1], same) << "an unchanged asset costs nothing";

    for (const char* broken : {"id:int\n1\nx", "id:int\n1\t2", "id:int\n99999999999", "id\n1", "id:text\n1",
                               "id:int\tweathers:ints\n1\t2,x", "id:int\n-"})
        EXPECT_THROW(table.Load(broken), AssetError) << broken;
    // The table still answers from its last good load, although "1" was a valid row before the bad
    // "x" in the first text.
    EXPECT_EQ(table[1]->name, "new");

    engine::LogCapture log;
    table.Load(std::nullopt);
    EXPECT_TRUE(table && table.empty());
    EXPECT_TRUE(log.Has("****** [Samples] Table data is missing."));
    EXPECT_EQ(log.Count(engine::LogLevel::error), 1);
}

TEST(Matrix, KeepsAbsentApartFromZero) {
    Matrix costs(loadOrder, "Costs");
    EXPECT_FALSE(costs[1]);
    costs.Load("left:int\tright:int\tvalue:int\n1\t2\t10\n4\t3\t0\n1\t3\t20\n1\t2\t99\n");
    // Four lines give three cells: the second value for 1, 2 is dropped, while the stored 0 at 4,
    // 3 counts.
    EXPECT_EQ(costs.size(), 3);
    EXPECT_EQ(costs[1][2], 10);
    EXPECT_EQ(costs[1][3], 20);
    EXPECT_EQ(costs[4].Find(3), 0);
    for (const auto& [left, right] : {std::pair(4, 2), {1, 4}, {1, 1}, {2, 2}, {0, 2}, {INT_MIN, INT_MAX}}) {
        EXPECT_EQ(costs[left][right], 0);
        EXPECT_EQ(costs[left].Find(right), std::nullopt);
    }
    EXPECT_FALSE(costs[2]);
    EXPECT_TRUE(costs[4]);
    EXPECT_THROW(costs.Load("left:int\tright:int\n-2147483648\t1\n2147483647\t1"), AssetError);
}

TEST(Derived, IsBuiltAnewAfterAChangeOrNotAtAll) {
    // Both are static so that the lambda below can use them without capturing anything.
    static Table<Sample> table(loadOrder, "Samples");
    static bool fails = false;
    table.Load("id:int\tmp:int\n1\t8\n2\t9\n3\t8");
    Derived byMp([] {
        if (fails) throw std::runtime_error("no index");
        return RowGroups(table, &Sample::mp);
    });
    const auto before = (*byMp)[8];
    ASSERT_EQ(before.size(), 2u);
    EXPECT_EQ(before[1]->id, 3);
    EXPECT_TRUE((*byMp)[7].empty());

    table.Correct(*table[1]).mp = 9;
    fails = true;
    EXPECT_THROW(*byMp, std::runtime_error);
    fails = false;
    // A build that threw is tried again at the next use. Row 1 has moved to 9 by now, so row 3
    // alone is left under 8.
    EXPECT_EQ((*byMp)[8].size(), 1u);
    table.Load("id:int\tmp:int\n4\t8");
    EXPECT_EQ((*byMp)[8][0]->id, 4);
    EXPECT_EQ(before[1]->id, 3) << "what was read before stays valid";
}

}  // namespace
