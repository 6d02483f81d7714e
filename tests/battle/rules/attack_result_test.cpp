/*
 * Checks the records that an attack fills: the outcome for each target, the damage summed up by
 * target, and the line of text written for it. Chances are decided at the moment a rate is set, by
 * taking the next number of a prepared list, so the order of the calls decides which number each
 * of them gets.
 */
#include "battle/rules/attack_result.h"

#include <gtest/gtest.h>

#include "support/sample_battle.h"

TEST(AttackResult, ChancesAreDrawnWhenTheyAreGiven) {
    SampleBattle battle;
    UnitData& a = battle.Add("a", {1, 1});
    UnitData& b = battle.Add("b", {2, 1});
    // One number for each chance: 99 is below 100, 37 is below 37.5, 38 is not, 0 is not below a
    // rate of 0, and 50 is below 51. A draw taken anywhere between would shift the rest.
    battle.Draw({99, 37, 38, 0, 50});

    Attack attack(0);
    ResultPerUnit& result = attack.AddResultPerUnit(a, b, 100, true);
    EXPECT_TRUE(result.isAttackSucceeded());
    result.SetAttackSuccessRate(37.5f);
    EXPECT_TRUE(result.isAttackSucceeded()) << "37 is below the rate";
    result.SetAttackSuccessRate(37.5f);
    EXPECT_FALSE(result.isAttackSucceeded()) << "38 is above the rate";
    result.SetCriticalOccurrenceRate(0);
    EXPECT_FALSE(result.isCriticalOccured());
    EXPECT_FALSE(attack.AddResultPerUnit(a, a, false).isAttackSuccessRateUpdated());
    AttackProcess process(a, {&b}, EnumData::AttackType::normalAttack);
    process.SetSecondAtkSuccessRate(51);
    EXPECT_TRUE(process.isSecondAtkSucceeded()) << "nothing else has drawn";
}

TEST(AttackResult, SumsUpDamageOfEachTarget) {
    SampleBattle battle;
    UnitData& a = battle.Add("a", {1, 1});
    UnitData& b = battle.Add("b", {2, 1});
    UnitData& c = battle.Add("c", {3, 1});
    Attack attack(0);
    ResultPerUnit& first = attack.AddResultPerUnit(a, c, true);
    attack.AddResultPerUnit(a, b, true);
    attack.AddResultPerUnit(a, c, false);
    EXPECT_EQ(attack.GetFirstResultPerUnit(), &first);
    attack.AddHPDamage(c, 30);
    attack.AddHPDamage(c, -10);
    attack.AddHPDamage(a, 5);
    EXPECT_EQ(attack.GetTargetDamage(c), 20);
    // Three results were added, but they are kept by target, so the two for c share an entry.
    // Damage noted for a, which is no target, adds none.
    EXPECT_EQ(attack.resultPerUnit.size(), 2u);
    UnitData* const all[] = {&a, &b, &c};
    attack.ClearTargetsDamage(all);
    EXPECT_EQ(attack.GetTargetDamage(c), 0);

    AttackProcess process(a, {&c}, EnumData::AttackType::normalAttack);
    process.attackResults.push_back(attack);
    process.attackResults[0].AddHPDamage(c, 30);
    EXPECT_TRUE(
        process.ToString().ends_with("\n\tattack 0 - dmg(raw): 30, hitRate: 0, hit: False, crit: False"))
        << process.ToString();
}
