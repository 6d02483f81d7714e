/*
 * Compares numbered ranges and areas with small pictures, and the lists of tiles made from them
 * with written-out coordinates. Shapes hold offsets from a centre, while the grid functions return
 * tiles of the map and drop those beyond its edge. The order of the tiles is checked along with
 * their choice.
 */
#include "battle/rules/range_shape.h"

#include <gtest/gtest.h>

#include "support/sample_battle.h"

namespace {

using namespace UnitMetaData;

// Draws the shape row by row, with a space after each row and the centre in the middle. The edge
// should be odd: 5 runs from -2 to 2, as the division drops the half.
std::string Picture(const RangeShape& shape, int edge) {
    std::string picture;
    for (int y = -edge / 2; y <= edge / 2; ++y) {
        for (int x = -edge / 2; x <= edge / 2; ++x) picture += shape.Contains({x, y}) ? '#' : '.';
        picture += ' ';
    }
    return picture;
}

TEST(RangeShape, IsNumbered) {
    SampleBattle battle;
    const auto attack = [](int type) { return Picture(GetAttackAreaShape(type), 5); };
    const auto effect = [](int type, IntVector2 attacker = {}) {
        return Picture(GetEffectAreaShape(type, attacker, {3, 3}), 5);
    };
    EXPECT_EQ(attack(3), "..#.. .#.#. #.#.# .#.#. ..#.. ");
    EXPECT_EQ(attack(19), "#.#.# ..... #.#.# ..... #.#.# ");
    EXPECT_EQ(attack(26), "#...# .###. .###. .###. #...# ");
    // A number without a shape of its own leaves just the centre.
    EXPECT_EQ(attack(99), "..... ..... ..#.. ..... ..... ");
    EXPECT_EQ(Picture(GetExpansionAttackAreaShape(2), 5), ".###. #.... #...# #...# .###. ");
    EXPECT_EQ(Picture(GetExpansionAttackAreaShape(18), 7),
              ".....#. #.#.#.# .#.#.#. ..#.#.. .#.#.#. #.#.#.# .#...#. ");
    EXPECT_EQ(effect(11), "..... ##### .###. ..#.. ..... ");
    EXPECT_EQ(effect(28), "..... ....# ...## ....# ..... ") << "the edges of the area don't count";
    // From 1, 3 to 3, 3 the attack goes sideways, so the area stands upright. For the slanting
    // attack in the next line it lies flat.
    EXPECT_EQ(effect(10, {1, 3}), "..... ..#.. ..#.. ..#.. ..... ") << "the area lies across the attack";
    EXPECT_EQ(effect(10, {2, 2}), "..... ..... .###. ..... ..... ");

    EXPECT_EQ(Picture(GetAttackAreaShape(1, true), 7), Picture(GetAttackAreaShape(7), 7));
    EXPECT_TRUE(GetAttackAreaShape(10, false, true).Contains({1, 0}));
    // A width of 21 and a height of 17 reach 10 tiles to either side and 8 up or down from the
    // centre.
    EXPECT_EQ(GetAttackAreaShape(37).dimension(), IntVector2(21, 17))
        << "the range leads from any tile to any other";
    EXPECT_FALSE(GetAttackAreaShape(37).Contains({1, 1}));
}

using Grids = std::vector<IntVector2>;

TEST(RangeShape, LinesGoOnFromTheTarget) {
    SampleBattle battle;
    const auto line = [](IntVector2 attacker, IntVector2 target) {
        return GetEffectAreaGrid(7, attacker, target);
    };
    EXPECT_EQ(line({1, 1}, {2, 1}), (Grids{{2, 1}, {3, 1}, {4, 1}}));
    // A line that goes one down for two across takes its halves to the even row.
    EXPECT_EQ(line({1, 1}, {3, 2}), (Grids{{3, 2}, {4, 2}, {5, 3}}));
    // The middle tile would lie at 4.5 and goes to 4, just as 2.5 went to 2 in the line before.
    EXPECT_EQ(line({1, 3}, {3, 4}), (Grids{{3, 4}, {4, 4}, {5, 5}}));
    // An attacker on the target's own tile gives no direction, so the line is no longer than that
    // tile.
    EXPECT_EQ(line({4, 4}, {4, 4}), (Grids{{4, 4}}));
    // The last argument puts the line's start on the attacker's tile instead of the target's, with
    // the length still 3.
    EXPECT_EQ(GetDirectionalGrids(3, {1, 1}, {2, 1}, true), (Grids{{1, 1}, {2, 1}, {3, 1}}));
    EXPECT_EQ(GetDirectionalGrids(3, {1, 1}, {1, 0}, false), (Grids{{1, 0}})) << "the line ends with the map";
}

TEST(EffectAreaGrid, GoesAroundTheTarget) {
    SampleBattle battle;
    // The centre comes first, then the straight neighbours clockwise from above, then the slanting
    // ones clockwise from the upper right. In the corner of the map the missing tiles are left out
    // and the rest keep this order.
    const Grids around{{5, 4}, {5, 3}, {6, 4}, {5, 5}, {4, 4}, {6, 3}, {6, 5}, {4, 5}, {4, 3}};
    EXPECT_EQ(GetEffectAreaGrid(2, {}, {5, 4}), around);
    EXPECT_EQ(GetEffectAreaGrid(2, {}, {0, 0}), (Grids{{0, 0}, {1, 0}, {0, 1}, {1, 1}}));
    const Grids wide = GetEffectAreaGrid(18, {}, {5, 4});
    // These eight places hold the tiles one step one way and two the other, again clockwise from
    // above.
    EXPECT_EQ(Grids(wide.begin() + 13, wide.begin() + 21),
              (Grids{{6, 2}, {7, 3}, {7, 5}, {6, 6}, {4, 6}, {3, 5}, {3, 3}, {4, 2}}));
    EXPECT_EQ(GetEffectAreaGrid(9, {}, {5, 4})[1], IntVector2(1, 0)) << "the whole map row by row";
    // With the flag set the same tiles are ordered outwards from the target, so the second is its
    // upper neighbour.
    EXPECT_EQ(GetEffectAreaGrid(9, {}, {5, 4}, true)[1], IntVector2(5, 3));
    // Heading right from 5, 4, the two tiles are those below and above it. Heading up and to the
    // right, they are the ones above and to the right.
    EXPECT_EQ(GetWheelsEffectGrid({5, 4}, {7, 4}), (std::array<IntVector2, 2>{{{5, 5}, {5, 3}}}));
    EXPECT_EQ(GetWheelsEffectGrid({5, 4}, {7, 2}), (std::array<IntVector2, 2>{{{5, 3}, {6, 4}}}));
}

TEST(RangeShape, PushesToWhereTheUnitCanStand) {
    SampleBattle battle;
    UnitData& archer = battle.Add("archer", {2, 2});
    UnitData& thief = battle.Add("thief", {3, 2}, Zorvik::UnitSide::ENEMY);
    EXPECT_EQ(GetPushAndPullDestGridPos(archer, thief, false), IntVector2(4, 2));
    // When the way is blocked, the answer is the tile on which the unit already stands, so a
    // caller always gets a place.
    EXPECT_EQ(GetPushAndPullDestGridPos(archer, thief, true), IntVector2(3, 2))
        << "the attacker stands there";
    battle.Add("guard", {4, 2});
    EXPECT_EQ(GetPushAndPullDestGridPos(archer, thief, false), IntVector2(3, 2));
}

}  // namespace
