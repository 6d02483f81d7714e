/*
 * Checks where a moving strike would put caster and target, and whether it can be made, for four
 * skills on a small field.
 */
#include "battle/skills/moving_strikes.h"

#include <gtest/gtest.h>

#include "support/sample_battle.h"

using EnumData::Skills;

TEST(MovingStrikes, NeedRoomForTheMovedUnit) {
    SampleBattle battle;
    // Tile 3 at (5, 2) bars whoever would land on it.
    battle.SetField({"1111111", "1111111", "1111131"});
    UnitData& caster = battle.Add("caster", {2, 1});
    UnitData& target = battle.Add("target", {3, 1}, Zorvik::UnitSide::ENEMY);
    // The landing tile is given even when it is barred: a push from (5, 1) names (5, 2), and a
    // rush names (2, -1), off the map. A target that stands two tiles away or diagonally is not
    // pushed at all. RAKE_STRIKE draws its target from (5, 1) to the caster's old tile while the
    // caster backs to (1, 1).
    const struct {
        Skills skill;
        IntVector2 caster, target, casterTo, targetTo;
        bool isAvailable;
    } cases[] = {
        {Skills::PUSH_STRIKE, {2, 1}, {3, 1}, {2, 1}, {4, 1}, true},
        {Skills::PUSH_STRIKE, {2, 1}, {4, 1}, {2, 1}, {4, 1}, false},
        {Skills::PUSH_STRIKE, {2, 1}, {3, 2}, {2, 1}, {3, 2}, false},
        {Skills::PUSH_STRIKE, {5, 0}, {5, 1}, {5, 0}, {5, 2}, false},
        {Skills::RUSH_STRIKE, {2, 1}, {2, 0}, {2, 0}, {2, -1}, false},
        {Skills::RUSH_STRIKE, {2, 1}, {1, 1}, {1, 1}, {0, 1}, true},
        {Skills::RAKE_STRIKE, {2, 1}, {5, 1}, {1, 1}, {2, 1}, true},
        {Skills::PENETRATION_STRIKE, {2, 1}, {3, 1}, {4, 1}, {3, 1}, true},
        {Skills::PENETRATION_STRIKE, {5, 0}, {5, 1}, {5, 2}, {5, 1}, false},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(EnumName(each.skill) + each.caster.ToString() + each.target.ToString());
        caster.SetGridPos(each.caster);
        target.SetGridPos(each.target);
        const MovingStrike strike = GetMovingStrike(ToInt(each.skill), caster, target);
        EXPECT_EQ(strike.casterTo, each.casterTo);
        EXPECT_EQ(strike.targetTo, each.targetTo);
        EXPECT_EQ(strike.isAvailable, each.isAvailable);
    }

    target.isExUnit = true;
    caster.SetGridPos({2, 1});
    target.SetGridPos({3, 1});
    // The same tiles let the first case push the target to (4, 1); only isExUnit differs.
    EXPECT_EQ(GetMovingStrike(ToInt(Skills::PUSH_STRIKE), caster, target).targetTo, IntVector2(3, 1));
    const MovingStrike through = GetMovingStrike(ToInt(Skills::PENETRATION_STRIKE), caster, target);
    EXPECT_EQ(through.casterTo, IntVector2(4, 1));
    EXPECT_FALSE(through.isAvailable);
}
