/*
 * Checks small helpers for numbers, lists, enums, colours and texts, and then that gzip packing
 * can be undone and damaged input is refused.
 */
#include "core/util.h"

#include <gtest/gtest.h>

#include "core/dictionary.h"
#include "core/gzip.h"

namespace {
ENUM(Season, winter = -1, spring = 1, summer, autumn)
}

TEST(Util, NumbersRoundAsTold) {
    EXPECT_EQ(Util::Commify(-1234567), "-1,234,567");
    EXPECT_EQ(Util::Percent(200, 15), 30);
    EXPECT_EQ(Util::Percent(-150, 1), -2);
    EXPECT_EQ(Util::Percent(999999999, 1), 10000000);
    EXPECT_EQ(Util::GetValueAsPercent(7, 50), 3);
    EXPECT_EQ(Util::Lerp(0, 10, 0.25f), 3);
    // The step of -2.5 is rounded to -3 before it is added, which gives 7; rounding the sum of 7.5
    // would give 8.
    EXPECT_EQ(Util::Lerp(10, 0, 0.25f), 7);
    EXPECT_EQ(Util::Lerp(0, 10, 1.5f), 15);
    EXPECT_EQ(Util::Lerp(std::int64_t{0}, std::int64_t{90000000000}, 0.5f), 45000000000);
}

TEST(Util, NeighboursGoAroundTheEnd) {
    const std::vector list{3, 5, 9};
    EXPECT_EQ(Util::Next(list, 9), 3);
    EXPECT_EQ(Util::Prev(list, 3), 9);
    // A value that isn't in the list has no neighbour, and the result is a zero, not an error.
    EXPECT_EQ(Util::Next(list, 4), 0);
    EXPECT_EQ(Util::NextEnum(Season::autumn), Season::winter);  // negative values come last
    EXPECT_EQ(Util::NextEnum(Season::winter), Season::spring);
    EXPECT_EQ(Util::PrevEnum(Season::spring), Season::winter);
    EXPECT_EQ(Util::EnumToStringList<Season>(),
              (std::vector<std::string>{"spring", "summer", "autumn", "winter"}));
}

TEST(Util, TextsAndColours) {
    EXPECT_EQ(Util::ColorToHex({0, 255, 32}), "00FF20");
    // The bytes are red, green, blue and a full alpha: 0x00FF20FF is 16720127. A red of 128 or
    // more sets the sign bit, so the next colour, 0xFF3628FF, is negative.
    EXPECT_EQ(Util::ConvertColor32({0, 255, 32}), 16720127);
    EXPECT_EQ(Util::ConvertColor32({255, 54, 40}), -13227777);
    EXPECT_EQ(Util::GetLineCountInString(""), 0);
    EXPECT_EQ(Util::GetLineCountInString("a\n"), 2);
    EXPECT_TRUE(Util::IsMatch("장수 Archer", "^장수 archer$"));
    EXPECT_FALSE(Util::IsMatch("", ".*"));
    EXPECT_FALSE(Util::IsMatch("(", "("));
    EXPECT_TRUE(Util::IsMatch("ab", "a b", true));
    const Dictionary<int, char> letters{{1, 'a'}, {2, 'b'}, {3, 'b'}};
    // Two keys hold 'b', and the first one is found.
    EXPECT_EQ(*Util::GetKey(letters, 'b'), 2);
    EXPECT_EQ(Util::GetKey(letters, 'c'), nullptr);
}

TEST(Gzip, UnpacksWhatItPackedAndNothingElse) {
    std::string text;
    // Gives more than 160,000 digits, far above the limit of 1000 bytes that is tried below.
    for (int i = 0; i < 20000; ++i) text += std::to_string(i * 7919);
    const std::string packed = GzipCompress(text);
    EXPECT_LT(packed.size(), text.size());
    EXPECT_EQ(GzipDecompress(packed), text);
    EXPECT_EQ(GzipDecompress(GzipCompress("")), "");
    EXPECT_THROW(GzipDecompress(packed, 1000), std::runtime_error);
    // A stream that breaks off must throw, not return the part that could be unpacked.
    EXPECT_THROW(GzipDecompress(packed.substr(0, packed.size() / 2)), std::runtime_error);
    EXPECT_THROW(GzipDecompress("plain"), std::runtime_error);
    // No bytes at all are no gzip stream, unlike a packed empty text, which still has a header.
    EXPECT_THROW(GzipDecompress(""), std::runtime_error);
}
