/*
 * Holds the formulas for hitting, great hits, double attacks and raw damage against numbers worked
 * out in the tests. Two equal units stand beside each other, and a test then changes one thing at
 * a time, such as a passive, the ground or the kind of attack, and compares the result with the
 * plain case. The functions are called directly and no blow is dealt, so the units' hit points
 * play no part. Rates are in percent.
 */
#include "battle/rules/attack_rules.h"

#include <gtest/gtest.h>

#include "battle/rules/attack_result.h"
#include "support/sample_battle.h"

using EnumData::AttackType;
using EnumData::Conditions;
using EnumData::spAction;
using Zorvik::UnitSide;
using namespace UnitCommonFunc;

namespace {

// Two equal units of level 10 beside each other, with passives that change nothing but by being there.
struct Duel : SampleBattle {
    using SampleBattle::SampleBattle;
    UnitData& a = Add("a", {2, 2});
    UnitData& b = Add("b", {3, 2}, UnitSide::ENEMY);
    // Refers to both units, so it has to be declared after them.
    Blow blow{a, b};
};

}  // namespace

TEST(AttackRates, GoByAgilityAndMorale) {
    Duel duel({spAction::TURN_AGI_UP});
    EXPECT_FLOAT_EQ(GetAttackSuccessRate(duel.blow), 85);
    EXPECT_FLOAT_EQ(GetCriticalSuccessRate(duel.a, duel.b), 1);
    EXPECT_FLOAT_EQ(GetDoubleAttackRate(duel.a, duel.b, AttackType::normalAttack), 1);

    // A hero of the second kind is better at everything.
    UnitData& strong = duel.Add("strong", {2, 3}, UnitSide::OWN, 2);
    // The luck is divided as a whole number before it is added: a luck of 14 counts as 2.
    const auto agility = [](UnitData& unit) {
        return static_cast<float>(unit.userUnit().agi() + unit.userUnit().luck() / 5);
    };
    const float high = agility(strong), low = agility(duel.a);
    // The formulas below hold for a unit that is quicker than the other but less than twice as
    // quick, so the sample heroes must lie in that range.
    ASSERT_TRUE(high > low && high < 2 * low);
    // With 150 against 100 the quicker unit gets 50 * 10 / 100 + 85 = 90.
    EXPECT_FLOAT_EQ(GetBasicAtkSuccessRate(strong, duel.b), (high - low) * 10 / low + 85);
    // Seen from the slower side the measure is half of the other's agility: 100 against 150 gives
    // 25 * 30 / 75 + 55 = 65. Equal units reach 85 by this formula too, so the two meet without a
    // jump.
    EXPECT_FLOAT_EQ(GetBasicAtkSuccessRate(duel.b, strong), (low - high * 0.5f) * 30 / (high * 0.5f) + 55);
    EXPECT_FLOAT_EQ(GetDoubleAttackRate(strong, duel.b, AttackType::normalAttack),
                    (high - low) * 10 / low + 1);
}

TEST(AttackRates, AreDecidedOutrightBySomeConditionsAndPassives) {
    Duel duel({spAction::NONE_COUNTER_ATK, spAction::DEATHBLOW});
    duel.b.AddUnitCondition(0, ToInt(Conditions::CONFUSE_ID), &duel.a);
    EXPECT_FLOAT_EQ(GetAttackSuccessRate(duel.blow), 100);
    // An empty result means that nothing here decides the rate, and the usual formula applies. A
    // result of 0 is a decision, which is why the line with the passive compares with 0.0f instead
    // of testing for emptiness.
    EXPECT_FALSE(GetAtkSuccessRateByBaseTargetSP(duel.a, AttackType::counterAttack, true));
    duel.Give(duel.a, spAction::NONE_COUNTER_ATK);
    EXPECT_FALSE(GetAtkSuccessRateByBaseTargetSP(duel.a, AttackType::counterAttack, false));
    EXPECT_EQ(GetAtkSuccessRateByBaseTargetSP(duel.a, AttackType::counterAttack, true), 0.0f);
    duel.Give(duel.a, spAction::DEATHBLOW);
    EXPECT_FLOAT_EQ(GetDoubleAttackRate(duel.a, duel.b, AttackType::normalAttack), 0);

    // Two undone actions raise the player's rate by 20, but nine raise it by 30 and not 90. The
    // enemy gets no such bonus, and a rate of 0 stays 0.
    runningBattle.usedUndoActionCountByTurn = 2;
    EXPECT_FLOAT_EQ(GetUndoActionAttackSuccessRate(85, UnitSide::OWN), 20);
    EXPECT_FLOAT_EQ(GetUndoActionAttackSuccessRate(85, UnitSide::ENEMY), 0);
    EXPECT_FLOAT_EQ(GetUndoActionAttackSuccessRate(0, UnitSide::OWN), 0);
    runningBattle.usedUndoActionCountByTurn = 9;
    EXPECT_FLOAT_EQ(GetUndoActionAttackSuccessRate(85, UnitSide::OWN), 30);
}

TEST(AttackDamage, StandsOnLevelAttackAndDefence) {
    Duel duel({spAction::GREATSHOT_DEF, spAction::CONTINUOUS_ATK_DEF});
    const int atk = duel.a.userUnit().atk(), def = duel.b.userUnit().def();
    // An attack of 60 against a defence of 50 gives 10 + 30 + 60 - 50 = 50. However strong the
    // defence is, the damage never falls below 1.
    const auto plain = static_cast<float>(std::max(1, 10 + 30 + atk - def));
    const auto damage = [&] { return GetRawAttackDamage(duel.blow); };
    EXPECT_EQ(damage(), RoundToInt(plain));

    duel.b.SetGridPos({4, 2});
    // Only the column with x = 4 has the other ground, so the defender stands on it while the
    // attacker at x = 2 doesn't. The defence grows by a fifth and is rounded before it is
    // subtracted: 52 becomes 62.
    duel.SetField(std::vector<std::string>(8, "1111211111"));
    EXPECT_EQ(
        damage(),
        RoundToInt(static_cast<float>(std::max(1, 40 + atk - RoundToInt(static_cast<float>(def) * 1.2f)))))
        << "the defender stands in the forest";
    // Back on common ground, or the cases below would be measured against the raised defence.
    duel.b.SetGridPos({3, 2});

    struct Case {
        AttackType type;
        int attackCount;
        float part;
    };
    // A counterattack loses a quarter of its strength again with the attack count: a plain 50
    // becomes 38 at a count of 0, and 28 at 1. A normal attack keeps its full strength at a count
    // of 1.
    for (const Case& each :
         {Case{AttackType::normalAttack, 1, 1}, Case{AttackType::counterAttack, 0, 0.75f},
          Case{AttackType::counterAttack, 1, 0.75f * 0.75f}, Case{AttackType::pincerAttack, 0, 0.7f},
          Case{AttackType::supportAttack, 0, 0.6f}}) {
        Blow blow{.attacker = duel.a, .defender = duel.b, .type = each.type, .attackCount = each.attackCount};
        EXPECT_EQ(GetRawAttackDamage(blow), RoundToInt(plain * each.part)) << EnumName(each.type);
    }

    duel.blow.isCritical = true;
    EXPECT_EQ(damage(), RoundToInt(plain * 1.5f));
    // The passive reduces a great hit to the least damage there is, not merely to that of a common
    // hit.
    duel.Give(duel.b, spAction::GREATSHOT_DEF);
    EXPECT_EQ(damage(), 1);
    duel.blow.type = AttackType::postAttack;
    EXPECT_EQ(damage(), RoundToInt(plain * 1.5f)) << "the passive doesn't help against a further attack";
}

TEST(AttackDamage, CountsResearchTwice) {
    Duel duel({}, {{"Teches", Heroes::Sheet("id:int val:ints\n2500004 5")}});
    const int atk = duel.a.userUnit().atk(), before = GetRawAttackDamage(duel.blow);
    // The table grants 5 at level 1. The unit's attack contains it once and the damage adds it
    // again, so the blow grows by 10.
    duel.Take(R"({"techs":{"upserted":[{"tech_id":2500004,"lev":1}]}})");
    EXPECT_EQ(duel.a.userUnit().atk(), atk + 5) << "what the hero's page shows";
    EXPECT_EQ(GetRawAttackDamage(duel.blow), before + 10);
}

TEST(AttackDamage, SpreadsByOneDraw) {
    Duel duel({}, {{"GameModeRules",
                    Heroes::Sheet(R"(id:int multipleHPBase:int pRawDmg:int randDmg:int multipleDmg:int
0 10000 10000 5 10000)")}});
    const auto damage = [&](int draw) {
        // The second number is a spare: a further draw would take it and show up in randomIdx.
        duel.Draw({draw, 0});
        return GetRawAttackDamage(duel.blow);
    };
    // With a spread of 5 the draws tried here give, in steps of twenty, 0, -1, -2, +1 and +2. The
    // order isn't rising, so 60 adds 1 where 40 takes away 2.
    const int plain = damage(0);
    EXPECT_EQ(damage(20), plain - 1);
    EXPECT_EQ(damage(40), plain - 2);
    EXPECT_EQ(damage(60), plain + 1);
    EXPECT_EQ(damage(80), plain + 2);
    EXPECT_EQ(RandomGenerater::randomIdx(), 1);
    // A simulated blow must not use up a draw, or merely looking at a forecast would change the
    // outcome of the real attack.
    duel.blow.isSimulate = true;
    GetRawAttackDamage(duel.blow);
    EXPECT_EQ(RandomGenerater::randomIdx(), 1);
}
