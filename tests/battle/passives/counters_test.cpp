/*
 * Feeds hits and moves to the counters that passives keep, then reads the tallies back from the
 * passives themselves through their int state. The turn owner lives in the global runningBattle,
 * so it has to be set before a hit is counted. The last case goes through the unit's reset at
 * battle start instead of the counters.
 */
#include "battle/passives/counters.h"

#include <gtest/gtest.h>

#include "battle/passives/chain_attack.h"
#include "support/sample_battle.h"

using enum EnumData::spAction;
using Zorvik::UnitSide;

TEST(PassiveCounters, CountHitsInTheRightTurn) {
    SampleBattle battle({REVENGE_ATK, FIGHT_HARD_ATK});
    UnitData& unit = battle.Add("guard", {2, 2});
    SpActionBase& taken = SampleBattle::Give(unit, REVENGE_ATK, 10);
    const SpActionBase& dealt = SampleBattle::Give(unit, FIGHT_HARD_ATK, 10);
    const int atk = unit.userUnit().atk();
    for (const UnitSide turn : {UnitSide::OWN, UnitSide::ALLY, UnitSide::ENEMY}) {
        // Both passives are told of a hit in all three turns, yet REVENGE_ATK ends at 1 and
        // FIGHT_HARD_ATK at 2, so the turn owner decides which hits count.
        runningBattle.currentTurnOwner = turn;
        PassiveCounters::CountHit(unit, REVENGE_ATK);
        PassiveCounters::CountHit(unit, FIGHT_HARD_ATK);
    }
    EXPECT_EQ(taken.IntState("m_hitCount"), 1);
    EXPECT_EQ(dealt.IntState("m_hitCount"), 2);
    EXPECT_GT(unit.userUnit().atk(), atk);
    taken.RestoreIntState("m_hitCount", 0);
    EXPECT_EQ(unit.userUnit().atk(), atk) << "undoing a hit takes its bonus back";
}

TEST(PassiveCounters, RememberTheLastMove) {
    SampleBattle battle({DASH_ATK, DASH_DEF});
    UnitData& unit = battle.Add("guard", {2, 2});
    const SpActionBase& charge = SampleBattle::Give(unit, DASH_ATK, 5);
    const SpActionBase& dodge = SampleBattle::Give(unit, DASH_DEF, 5);
    PassiveCounters::SetMoveSteps(unit, 4);
    EXPECT_EQ(charge.IntState("m_moveStepCnt"), 4);
    // Takes no unit: it clears DASH_ATK from 4 to 0 but must leave the 4 of DASH_DEF.
    PassiveCounters::ForgetMoveSteps();
    EXPECT_EQ(charge.IntState("m_moveStepCnt"), 0);
    EXPECT_EQ(dodge.IntState("m_moveStepCnt"), 4);
}

TEST(PassiveCounters, StartAnewWithEachBattle) {
    SampleBattle battle({SpAction585::ID});
    UnitData& unit = battle.Add("guard", {2, 2});
    SampleBattle::Give(unit, SpAction585::ID, 60);
    unit.Get<SpAction585>()->remainAttackCnt = 0;  // the last battle ended in the middle of a chain
    unit.userUnit().ResetStatesforBattleStart();
    EXPECT_EQ(unit.Get<SpAction585>()->remainAttackCnt, 3);
}
