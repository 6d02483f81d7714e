/*
 * Checks that rows are read with a byte order mark, empty lines, quotes and either kind of line
 * ending.
 */
#include "core/texts/csv.h"

#include <gtest/gtest.h>

TEST(CsvReader, ReadsWhatSpreadsheetsWrite) {
    CsvReader reader(
        "\xEF\xBB\xBFKEY,Korean\r\n"
        "\r\n"
        "plain,line\\nbreak\n"
        "\"a,\"\"b\"\" \\\"c\\\"\",\"first\n\nthird\\nfourth\",last\n"
        "empty,,\n"
        "\"open");
    using Cells = std::vector<std::string>;
    // The same vector serves for all rows and is replaced on each read: the last row has one cell
    // after one with three.
    Cells cells;
    for (const Cells& expected :
         {Cells{"KEY", "Korean"}, Cells{"plain", "line\nbreak"},
          Cells{"a,\"b\" \"c\"", "first\n\nthird\nfourth", "last"}, Cells{"empty", "", ""}, Cells{"open"}}) {
        ASSERT_TRUE(reader.Read(cells));
        EXPECT_EQ(cells, expected);
    }
    EXPECT_FALSE(reader.Read(cells));
}
