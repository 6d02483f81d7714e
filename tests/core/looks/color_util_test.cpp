/*
 * Checks colours read from and written as hex text, where unreadable text gives magenta.
 */
#include "core/looks/color_util.h"

#include <gtest/gtest.h>

TEST(ColorUtil, ReadsColoursAndWhatIsNone) {
    // A # is skipped wherever it stands, and digits after the eighth are ignored, but seven are an
    // error. A blank may lead a pair, so " F" is 15, but can't fill it.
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
    // 0x99 is 153, and 153 / 255 = 0.6.
    EXPECT_EQ(ParseUtil::ParseRGBColor("FF9900FF"), (engine::Color{1, 0.6f, 0, 1}));
}

TEST(ColorUtil, WritesColours) {
    EXPECT_EQ(Util::ColorToHex({0, 255, 32}), "00FF20");
    EXPECT_EQ(Util::ConvertColor32({0, 255, 32}), 16720127);
    // Red fills the top byte and alpha the lowest; a red of 128 or more sets the sign bit.
    EXPECT_EQ(Util::ConvertColor32({255, 54, 40}), -13227777);
}
