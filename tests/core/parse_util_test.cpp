/*
 * Checks which texts are read as numbers and colours, and that a faulty integer throws while a
 * faulty colour turns into magenta.
 */
#include "core/parse_util.h"

#include <gtest/gtest.h>

TEST(ParseUtil, IntegersAsTheyAreShown) {
    EXPECT_EQ(ParseUtil::ParseInt(""), 0);
    EXPECT_EQ(ParseUtil::ParseInt("-12"), -12);
    EXPECT_EQ(ParseUtil::ParseInt("1,234"), 1234);
    // Besides blanks, fractions, hexadecimal digits and misplaced signs this holds 2147483648, one
    // more than a 32-bit integer can take.
    for (const char* text : {" 1", "1 ", "12.0", "0x1F", "2147483648", "-", "1-"}) {
        EXPECT_THROW(ParseUtil::ParseInt(text), std::invalid_argument) << text;
    }
}

TEST(ParseUtil, ColoursAndWhatIsNone) {
    // A # is dropped wherever it stands, and digits after the eighth are ignored. A blank before a
    // digit is passed over, so " F" is 15, but a pair of two blanks is no number. Seven digits or
    // three are refused.
    const struct {
        const char* text;
        engine::Rgba color;
    } cases[] = {
        {"FF8000", {255, 128, 0}}, {"#ff8000", {255, 128, 0}},  {"FF800080", {255, 128, 0, 128}},
        {"F#F0000", {255, 0, 0}},  {"FF0000FF99", {255, 0, 0}}, {" F0000", {15, 0, 0}},
        {"", {255, 0, 255}},       {"#FFF", {255, 0, 255}},     {"#FF80008", {255, 0, 255}},
        {"GG0000", {255, 0, 255}}, {"FF  00", {255, 0, 255}},
    };
    for (const auto& [text, color] : cases) EXPECT_EQ(ParseUtil::ParseRGBColor32(text), color) << text;
    // Each part is divided by 255: 99 is 153, which gives 0.6.
    EXPECT_EQ(ParseUtil::ParseRGBColor("FF9900FF"), (engine::Color{1, 0.6f, 0, 1}));
}
