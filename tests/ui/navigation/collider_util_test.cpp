/*
 * Checks that a screen is cut into pieces that cover everything but the open areas, without
 * overlapping.
 */
#include "ui/navigation/collider_util.h"

#include <gtest/gtest.h>

using engine::Rect;

TEST(ColliderUtil, CoversAllButTheOpenAreas) {
    const Rect screen{0, 0, 100, 60};
    // Two areas overlap, one sticks out of the screen and one lies wholly outside.
    const std::vector<Rect> open{{10, 10, 20, 20}, {20, 20, 30, 30}, {90, 40, 40, 40}, {200, 0, 5, 5}};
    const auto pieces = ColliderUtil::DivideAreaWithRectangle(screen, open);
    // Samples cell centres, away from ambiguous edges.
    for (float x = 0.5f; x < 100; ++x)
        for (float y = 0.5f; y < 60; ++y) {
            const auto covers = [&](const Rect& area) { return area.Contains({x, y}); };
            EXPECT_EQ(std::ranges::count_if(pieces, covers), std::ranges::any_of(open, covers) ? 0 : 1)
                << x << ',' << y;
        }
}
