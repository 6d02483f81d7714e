/*
 * Checks the price of fast forward and the turns in which it works.
 */
#include "battle/flow/fast_forward.h"

#include "battle/flow/turns_battle.h"

using Zorvik::UnitSide;

TEST(FastForward, HurriesForAPrice) {
    TurnsBattle battle;
    for (int x = 0; x < 7; ++x) battle.Add("enemy", {x, 3}, UnitSide::ENEMY);
    runningBattle.originalTurnLimitation = 30;
    runningBattle.currentTurn = 10;
    // Seven enemies and 30 - 10 = 20 turns to go make 28.
    EXPECT_EQ(FastForward::GetFastForwardCost(), 28);
    runningBattle.used.fastforwardPaid = true;
    runningBattle.currentTurnOwner = UnitSide::ENEMY;
    FastForward::instance().ToggleFastForward();
    EXPECT_TRUE(runningBattle.fastforward());
    runningBattle.currentTurnOwner = UnitSide::OWN;
    EXPECT_FALSE(runningBattle.fastforward()) << "the player's own turn isn't hurried";
    // The switch was still on in the player's turn, where it just had no effect, so this turns it
    // off.
    FastForward::instance().ToggleFastForward();
    EXPECT_FALSE(runningBattle.isFastforwardOn);
}
