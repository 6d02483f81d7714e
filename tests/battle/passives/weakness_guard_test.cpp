/*
 * Follows a guard of several layers through a battle: it is set up at the beginning, worn down by
 * skills it is weak against, broken, and raised again with one layer more.
 */
#include <gtest/gtest.h>

#include "battle/passives/turn_start.h"
#include "support/effects_battle.h"

using EnumData::Conditions;
using EnumData::spAction;

// At first earth and wind break through the guard.
TEST(WeaknessGuard, BreaksAndComesBackStronger) {
    EffectsBattle battle({spAction::GUARD_WEAKNESS});
    UnitData& boss = battle.Add("boss", {2, 2});
    UnitData& hero = battle.Add("hero", {2, 3}, Zorvik::UnitSide::ENEMY);
    const auto guard = [&] {
        return boss.userUnit().GetConditionStack(ToInt(Conditions::GUARD_WEAKNESS_ACTIVE));
    };
    SpActionBase& passive = SampleBattle::Give(boss, spAction::GUARD_WEAKNESS, 1);
    SampleBattle::Draw({0});
    TurnStartPassives::BeginBattle(boss);
    EXPECT_EQ(guard(), 3);
    EXPECT_TRUE(passive.OnDo().empty()) << "the guard still stands";

    // Asks for the damage first, which marks the passive as applied only if the skill gets
    // through. Just then does the post effect take off a layer, and the mark is cleared so that
    // the next strike starts without it.
    const auto strike = [&](int skillId) {
        const float damage = boss.OnGetCalculatedFloatBySkillID(spAction::GUARD_WEAKNESS, skillId, 100);
        if (boss.GetAppliedPassives(spAction::GUARD_WEAKNESS).empty()) return damage;
        Attack attack{0};
        ResultPerUnit& result = attack.AddResultPerUnit(hero, boss, true, skillId);
        passive.OnApplyPostEffect(result, &attack, 0);
        EffectsBattle::Carry(attack, boss);
        boss.ClearAppliedPassives();
        return damage;
    };
    enum { fire = 91, wind = 95 };
    // With the last argument true the damage is only looked up. A mark left here would make the
    // fire strike below cost a layer.
    EXPECT_FLOAT_EQ(boss.OnGetCalculatedFloatBySkillID(spAction::GUARD_WEAKNESS, wind, 100, true), 150);
    // Fire is halved and leaves all three layers standing, while wind does half as much again and
    // removes one each time.
    EXPECT_FLOAT_EQ(strike(fire), 50);
    EXPECT_EQ(guard(), 3);
    EXPECT_FLOAT_EQ(strike(wind), 150);
    strike(wind);
    EXPECT_EQ(guard(), 1);
    strike(wind);
    EXPECT_EQ(guard(), 0);
    EXPECT_TRUE(boss.HasConditions(Conditions::GUARD_WEAKNESS_BROKEN));
    // Once the guard is broken even fire does double damage.
    EXPECT_FLOAT_EQ(strike(fire), 200);

    // The broken state has to go before OnDo raises the guard again, now with four layers instead
    // of three.
    boss.RemoveAllUnitCondition();
    for (const auto& step : passive.OnDo()) step.effect->Apply();
    EXPECT_EQ(guard(), 4);
}
