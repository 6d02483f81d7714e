/*
 * Checks the text helpers: lengths and cuts counted in UTF-16 units over UTF-8 strings, numbers
 * read and printed, and trimming, splitting and comparing beyond ASCII. The helpers keep no state
 * between calls, so each check stands on its own.
 */
#include "engine/drawing/text.h"

#include <gtest/gtest.h>

namespace {
const std::string face = "\U0001F600";
// These are the two surrogates of the face, each written as three bytes of its own. Proper UTF-8
// has no such form, yet a cut through the pair has to put its halves somewhere.
const std::string firstHalf = "\xED\xA0\xBD", secondHalf = "\xED\xB8\x80";
}  // namespace

TEST(Text, CountsAndCutsInUtf16Units) {
    const std::string name = "a한" + face + "b";
    // The face counts as two units and the others as one each: 1 + 1 + 2 + 1 = 5. Position 4 is
    // therefore the "b", and 3 lies in the middle of the face.
    EXPECT_EQ(text::Length(name), 5);
    EXPECT_EQ(text::Substring(name, 1, 3), "한" + face);
    EXPECT_EQ(text::Substring(name, 4), "b");
    EXPECT_EQ(text::Substring(name, 9), "");
    // A cut through a surrogate pair leaves halves, which find each other again.
    EXPECT_EQ(text::Substring(name, 0, 3), "a한" + firstHalf);
    EXPECT_EQ(text::Substring(name, 3), secondHalf + "b");
    EXPECT_EQ(text::Substring(name, 3, 1), secondHalf);
    // The halves join when the first comes directly before the second. In the wrong order they
    // stay two halves and survive the way there and back.
    EXPECT_EQ(text::FromUtf16(text::ToUtf16(firstHalf) + text::ToUtf16(secondHalf)), face);
    EXPECT_EQ(text::FromUtf16(text::ToUtf16(secondHalf + firstHalf)), secondHalf + firstHalf);
}

TEST(Text, MalformedBytesAreReplacedOneByOne) {
    for (const std::string bad : {"\xFF", "\xC0", "\xE3\x81", "\xF8", "\xC1\xBF", "\xF4\x90\x80\x80"}) {
        const std::string text = "a" + bad + "b";
        // Each bad byte counts as one unit, so the length equals the number of bytes. The four
        // bytes of a code point beyond the last valid one give 4 + 2 = 6 with the letters around
        // them.
        EXPECT_EQ(text::Length(text), static_cast<int>(text.size())) << testing::PrintToString(bad);
    }
}

TEST(Text, ParsesWholeTextsOnly) {
    EXPECT_EQ(text::Parse<int>(" +12 "), 12);
    EXPECT_EQ(text::Parse<int>("-2147483648"), INT_MIN);
    EXPECT_EQ(text::Parse<std::uint64_t>("18446744073709551615"), UINT64_MAX);
    EXPECT_EQ(text::Parse<double>(".5"), 0.5);
    EXPECT_EQ(text::Parse<float>("-1.5e2"), -150.f);
    // One sign and spaces around the number are fine, but anything left over makes the whole text
    // invalid. 2147483648 is one more than an int can hold and is refused rather than wrapped
    // round.
    for (const char* bad : {"", " ", "+", "--1", "+-1", "1a", "1.0", "2147483648", "0x1F", "1 2"}) {
        EXPECT_EQ(text::Parse<int>(bad), std::nullopt) << bad;
    }
    for (const char* bad : {"inf", "-nan", "1,5", "."})
        EXPECT_EQ(text::Parse<double>(bad), std::nullopt) << bad;
}

TEST(Text, PrintsFloatsWithTheirSignificantDigits) {
    EXPECT_EQ(text::From(0.96f), "0.96");
    EXPECT_EQ(text::From(-12.48f), "-12.48");
    EXPECT_EQ(text::From(1.f), "1");
    // A float shows seven significant digits, so the eighth is rounded away: 1.2345678 becomes
    // 1.234568, with an exponent.
    EXPECT_EQ(text::From(12345678.f), "1.234568E+07");
    // The sum is slightly more than 0.3 as a double, and the digits that would show it are left
    // out.
    EXPECT_EQ(text::From(0.1 + 0.2), "0.3");
    EXPECT_EQ(text::From(-0.0), "0");
}

TEST(Text, TrimsSplitsAndIgnoresCaseInEveryScript) {
    EXPECT_EQ(text::Trim("\u3000 a b\t\n"), "a b");
    EXPECT_EQ(text::Trim(" \u3000"), "");
    EXPECT_EQ(text::Split("a,,b,", ','), (std::vector<std::string_view>{"a", "", "b", ""}));
    // Split keeps the empty pieces, even the one after the last comma, while SplitFilled drops
    // them.
    EXPECT_EQ(text::SplitFilled("a,,b,", ','), (std::vector<std::string_view>{"a", "b"}));
    EXPECT_EQ(text::Replace("a--b--", "--", "-"), "a-b-");
    EXPECT_TRUE(text::EqualsIgnoreCase("Ünit/Ä1", "üNIT/ä1"));
    EXPECT_FALSE(text::EqualsIgnoreCase("unit", "units"));
    EXPECT_EQ(text::ToUpper("ü한x"), "Ü한X");
}
