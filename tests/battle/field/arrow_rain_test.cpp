/*
 * Plays six turns of an arrow rain whose areas grow from both edges, and notes in a text who is
 * hit and when the area changes. Afterwards it checks the damage, the point that is left to a weak
 * unit, and the end of the rain with the battle.
 */
#include "battle/field/arrow_rain.h"

#include <gtest/gtest.h>

#include "battle/flow/control_flow.h"
#include "battle/flow/unit_turn_order.h"
#include "support/sample_battle.h"

using Battle::ArrowRain;
using EnumData::UnitResType;

TEST(ArrowRain, ClosesIn) {
    SampleBattle battle;
    UnitData& left = battle.Add("a", {0, 1});
    UnitData& middle = battle.Add("b", {1, 1});
    UnitData& right = battle.Add("c", {9, 7}, Zorvik::UnitSide::ENEMY);
    UnitTurns().unitTurnOrder = {&right, &left, &middle};
    ArrowRain& rain = ArrowRain::instance();
    EXPECT_TRUE(rain.finished());
    rain.SetArrowRain({3, 6}, {{0, 0, 1, 8}, {0, 0, 2, 8}}, {{9, 0, 1, 8}, {8, 0, 2, 8}}, {10}, {});

    // The units that are hit, turn by turn.
    std::string hits;
    for (int turn = 1; turn <= 6; ++turn) {
        runningBattle.currentTurn = turn - 1;
        hits += '/';
        if (rain.IsArrowRainTurn())
            for (const std::size_t side : {0, 1})
                for (const ArrowRain::Hit& hit : rain.Strike(side)) hits += hit.unit.nickName;
        if (rain.Advance()) hits += '!';
        EXPECT_TRUE(rain.IsTurnChanged());
        rain.SkipTurn(turn - 1);
        EXPECT_FALSE(rain.IsTurnChanged());
    }
    // Nothing falls on turns 1 and 2. On turns 3 to 5 the outer columns are hit, and from turn 6
    // the wider area reaches b as well.
    EXPECT_EQ(hits, "///ac/ac/ac!/abc");
    const int most = left.userUnit().maxRes()[UnitResType::HP];
    // Four hits, on turns 3 to 6, each a tenth rounded down.
    EXPECT_EQ(left.userUnit().res()[UnitResType::HP], most - 4 * (most / 10));
    EXPECT_TRUE(left.HasConditions(EnumData::Conditions::DEADLY_WOUND));

    middle.userUnit().res().Set(UnitResType::HP, 5);
    runningBattle.currentTurn = 6;
    rain.DoOnlyDamage();
    EXPECT_EQ(middle.userUnit().res()[UnitResType::HP], 1) << "no unit dies of the arrows";
    ControlFlow::instance().OnBattleEnd.Raise();
    EXPECT_TRUE(rain.finished());
    EXPECT_TRUE(rain.Strike(0).empty());
}
