/*
 * Checks line counts, where a final newline opens another line, and pattern matching, where a
 * malformed pattern simply doesn't match.
 */
#include "core/texts/text_util.h"

#include <gtest/gtest.h>

TEST(TextUtil, CountsLinesAndFindsPatterns) {
    EXPECT_EQ(Util::GetLineCountInString(""), 0);
    EXPECT_EQ(Util::GetLineCountInString("a\n"), 2);
    EXPECT_TRUE(Util::IsMatch("장수 Archer", "^장수 archer$"));
    EXPECT_FALSE(Util::IsMatch("", ".*"));
    EXPECT_FALSE(Util::IsMatch("(", "("));
    EXPECT_TRUE(Util::IsMatch("ab", "a b", true));
}
