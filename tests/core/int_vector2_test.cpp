/*
 * Pins down how integer vectors and rectangles are cut from floats, compared, hashed, printed and
 * read from XML.
 */
#include "core/int_vector2.h"

#include <gtest/gtest.h>

#include <pugixml.hpp>

TEST(IntVector2, FloatsRoundDownWhereVectorsAreCut) {
    EXPECT_EQ(IntVector2(3, -4) * 0.5f, IntVector2(1, -2));
    // -1.5 goes down to -2, not towards zero.
    EXPECT_EQ(0.5f * IntVector2(-3, 3), IntVector2(-2, 1));
    EXPECT_EQ(IntVector2(5, -5) / 2.f, IntVector2(2, -3));
    // Conversion cuts towards zero instead: -1.7 gives -1, and -0.9 below gives 0.
    EXPECT_EQ(IntVector2(engine::Vec2{-1.7f, 1.7f}), IntVector2(-1, 1));
    EXPECT_TRUE(IntRect(engine::Rect{0.9f, -0.9f, 2.5f, 3.99f}).Equals({0, 0, 2, 3}));
    // (3, 4) has length 5, so 0.6 and 0.8 both round to 1; (2, 1) gives 0.89 and 0.45, hence (1,
    // 0).
    const struct {
        IntVector2 vector, step;
    } cases[] = {{{3, 4}, {1, 1}}, {{2, 1}, {1, 0}}, {{0, -5}, {0, -1}}, {{0, 0}, {0, 0}}};
    for (const auto& [vector, step] : cases) EXPECT_EQ(vector.Normalized(), step) << vector.ToString();
}

TEST(IntVector2, EqualityHashAndText) {
    EXPECT_EQ(IntVector2(1, 1).GetHashCode(), IntVector2(2, 2).GetHashCode());
    EXPECT_NE(std::hash<IntVector2>()({1, 1}), std::hash<IntVector2>()({2, 2}));
    // The operator ignores width and height; Equals compares all four numbers.
    EXPECT_TRUE(IntRect(1, 2, 3, 4) == IntRect(1, 2, 9, 9));
    EXPECT_FALSE(IntRect(1, 2, 3, 4).Equals({1, 2, 9, 9}));
    EXPECT_EQ(IntVector2(3, -4).ToString(), "(3, -4)");
    EXPECT_EQ(IntRect(0, -1, 10, 20).ToString(), "(0, -1, 10, 20)");
}

TEST(IntVector2, ReadsAttributesOfScripts) {
    pugi::xml_document document;
    document.load_string(R"(<a X="7"/><b X="a"/><c Width="3"/>)");
    IntVector2 position(1, 2);
    position.ImportFromXml(document.child("a"));
    EXPECT_EQ(position, IntVector2(7, 2));
    // Text that isn't a number is read as 0, while the absent Y keeps its 2.
    position.ImportFromXml(document.child("b"));
    EXPECT_EQ(position, IntVector2(0, 2));
    IntRect rect(1, 2, 0, 4);
    rect.ImportFromXml(document.child("c"));
    EXPECT_TRUE(rect.Equals({1, 2, 3, 4}));
}
