/*
 * Checks how numbers, enums and dates are put into texts by format strings in the style of .NET.
 * The table covers one value with one picture at a time, and the second test covers whole formats,
 * including faulty ones, which are left readable instead of throwing.
 */
#include "core/texts/format.h"

#include <gtest/gtest.h>

#include "core/int_vector2.h"

TEST(Format, NumbersFollowTheirPictures) {
    const struct {
        const char* format;
        FormatValue value;
        const char* text;
    } cases[] = {
        {"{0:00}", 5, "05"},
        {"{0:00}", -5, "-05"},
        {"{0:D02}", 7, "07"},
        {"{0:d2}", 123, "123"},
        {"{0:#,##0}", 1234567, "1,234,567"},
        {"{0:#,##0}", -1000, "-1,000"},
        {"{0:#,##0}", 0, "0"},
        {"{0:#,##0}", UINT64_MAX, "18,446,744,073,709,551,615"},
        {"{0:##}", 0, ""},
        {"{0:X8}", 0xBEEF, "0000BEEF"},
        {"{0:x}", -1, "ffffffff"},
        {"{0:F1}", 25.25, "25.3"},
        {"{0:F1}", 99.96f, "100.0"},
        {"{0:F}", -0.001, "0.00"},
        {"{0:0.##}", 1.005, "1.01"},
        {"{0:0.##}", 12.0f, "12"},
        {"{0:0.##}", 0.05, "0.05"},
        {"{0:#0.##}", 0.3f, "0.3"},
        {"{0:#.00}", 0.5, ".50"},
        {"{0:##0.00}", 66.666, "66.67"},
        {"{0:0.}", 9.5, "10"},
        {"{0:#0.#%}", 0.253f, "25.3%"},
        {"{0:+#;-#;0}", 3, "+3"},
        {"{0:+#;-#;0}", -3, "-3"},
        {"{0:+#;-#;0}", 0, "0"},
        {"{0:+0.#;-0.#;0}", -0.04, "0"},
        {"{0}", 1e20, "1E+20"},
        {"{0:D2}", 1.5, "1.5"},
        {"{0:00}", "text", "text"},
    };
    // Halves round away from zero on the decimal digits as written: 1.005 gives 1.01 although the
    // stored double lies slightly below. The sign and the section are chosen after rounding, so
    // -0.001 loses its minus and -0.04 uses the zero section. A picture that doesn't suit the
    // value, such as D2 for 1.5, is ignored.
    for (const auto& [format, value, text] : cases)
        EXPECT_EQ(FormatWith(format, {&value, 1}), text) << format;
}

namespace {
// The enum is printed by the name of its value, so gold appears in the text below.
ENUM(Goods, none, gold)
}

TEST(Format, FaultyFormatsStayReadable) {
    EXPECT_EQ(Format("{0} {1}", Goods::gold, IntVector2(1, 2)), "gold (1, 2)");
    // Inserted text is not searched for places again, so the argument {0} stays as it is. Doubled
    // braces give single ones.
    EXPECT_EQ(Format("{1}/{0} {{x}}", 1, "{0}"), "{0}/1 {x}");
    // Places without an argument, with a faulty index or without an end are copied unchanged.
    EXPECT_EQ(Format("{2} {-1} {a} {", 1, 2), "{2} {-1} {a} {");
    // An empty picture counts as none, and the stray braces after it are kept.
    EXPECT_EQ(Format("{0:} }{}", true), "True }{}");
    EXPECT_EQ(Format("{0:yyyy.MM}", *DateTime::Make(2020, 3, 9)), "2020.03");
}
