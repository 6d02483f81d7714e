/*
 * Checks helpers that step to the neighbour of a list element or enum value, going round at both
 * ends, and that find a key by its value.
 */
#include "core/list_util.h"

#include <gtest/gtest.h>

#include "core/dictionary.h"

namespace {
ENUM(Season, winter = -1, spring = 1, summer, autumn)
}

TEST(ListUtil, NeighboursGoAroundTheEnd) {
    const std::vector list{3, 5, 9};
    EXPECT_EQ(Util::Next(list, 9), 3);
    EXPECT_EQ(Util::Prev(list, 3), 9);
    // 4 isn't in the list, so the result is a plain 0.
    EXPECT_EQ(Util::Next(list, 4), 0);
    EXPECT_EQ(Util::NextEnum(Season::autumn), Season::winter);  // negative values come last
    EXPECT_EQ(Util::NextEnum(Season::winter), Season::spring);
    EXPECT_EQ(Util::PrevEnum(Season::spring), Season::winter);
    EXPECT_EQ(Util::EnumToStringList<Season>(),
              (std::vector<std::string>{"spring", "summer", "autumn", "winter"}));
}

TEST(ListUtil, FindsTheFirstKeyOfAValue) {
    const Dictionary<int, char> letters{{1, 'a'}, {2, 'b'}, {3, 'b'}};
    // The key comes as a pointer, so that a value nobody holds can give null.
    EXPECT_EQ(*Util::GetKey(letters, 'b'), 2);
    EXPECT_EQ(Util::GetKey(letters, 'c'), nullptr);
}
