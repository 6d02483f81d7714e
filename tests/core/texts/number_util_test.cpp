/*
 * Checks how numbers are rounded, grouped and read back from text.
 */
#include "core/texts/number_util.h"

#include <gtest/gtest.h>

// Halves go away from zero in Percent, -1.5 to -2, while GetValueAsPercent cuts 3.5 to 3. Lerp
// from 10 to 0 gives 7, as its step of -2.5 becomes -3.
TEST(NumberUtil, RoundsAsTold) {
    EXPECT_EQ(Util::Commify(-1234567), "-1,234,567");
    EXPECT_EQ(Util::Percent(200, 15), 30);
    EXPECT_EQ(Util::Percent(-150, 1), -2);
    EXPECT_EQ(Util::Percent(999999999, 1), 10000000);
    EXPECT_EQ(Util::GetValueAsPercent(7, 50), 3);
    EXPECT_EQ(Util::Lerp(0, 10, 0.25f), 3);
    EXPECT_EQ(Util::Lerp(10, 0, 0.25f), 7);
    EXPECT_EQ(Util::Lerp(0, 10, 1.5f), 15);
    EXPECT_EQ(Util::Lerp(std::int64_t{0}, std::int64_t{90000000000}, 0.5f), 45000000000);
}

TEST(NumberUtil, ReadsNumbersAsTheyAreShown) {
    EXPECT_EQ(ParseUtil::ParseInt(""), 0);
    EXPECT_EQ(ParseUtil::ParseInt("-12"), -12);
    EXPECT_EQ(ParseUtil::ParseInt("1,234"), 1234);
    for (const char* text : {" 1", "1 ", "12.0", "0x1F", "2147483648", "-", "1-"}) {
        EXPECT_THROW(ParseUtil::ParseInt(text), std::invalid_argument) << text;
    }
}
