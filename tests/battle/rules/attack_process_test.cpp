/*
 * Lets a guard strike a thief and reads the outcome from the units themselves: hit points, magic
 * points, experience, place and life. Each test names the passives it needs when it builds the
 * Fight, hands them to a unit with Give and then calls Attack. An attack changes the units during
 * the calculation, so what one call leaves behind is the start of the next, and the order of the
 * calls within a test matters. Where a test needs a unit near death or alive again, it sets the
 * hit points by hand.
 */
#include "battle/rules/attack_process.h"

#include <gtest/gtest.h>

#include "core/battle/random_generater.h"
#include "support/effects_battle.h"

using EnumData::AttackType;
using EnumData::Conditions;
using EnumData::spAction;
using EnumData::UnitResType;
using UnitSide = Zorvik::UnitSide;

namespace {

// With draws this high an ordinary blow would miss, which is why the tests give the guard
// PHYSICAL_SURELY.
struct Fight : EffectsBattle {
    explicit Fight(std::initializer_list<spAction> passives = {}) : EffectsBattle(passives) {
        // Nothing happens that has a chance of less than 100 percent.
        const int never[] = {99999};
        RandomGenerater::SetRandomList(never);
    }
    // The list is static, so it would otherwise reach into the tests that follow.
    ~Fight() { RandomGenerater::ClearList(); }

    // Calculates a normal attack of the guard on the thief and carries it out at once. The
    // returned process only tells what happened; dropping it undoes nothing.
    std::unique_ptr<AttackProcess> Attack() {
        return UnitCommonFunc::CaculateAttackProcess(guard, thief, AttackType::normalAttack,
                                                     AttackType::normalAttack, false);
    }
    static int Hp(const UnitData& unit) { return unit.userUnit().res()[UnitResType::HP]; }
    static int Mp(const UnitData& unit) { return unit.userUnit().res()[UnitResType::MP]; }
    UnitData& guard = Add("guard", {2, 2});
    UnitData& thief = Add("thief", {2, 3}, UnitSide::ENEMY);
};

}  // namespace

TEST(AttackProcess, StrikesAtOnceAndCanBeUndone) {
    Fight fight({spAction::PHYSICAL_SURELY});
    fight.Give(fight.guard, spAction::PHYSICAL_SURELY);
    const int before = fight.Hp(fight.thief);
    const auto process = fight.Attack();
    ASSERT_EQ(process->attackResults.size(), 1u);
    const ResultPerUnit& result = *process->attackResults[0].GetFirstResultPerUnit(fight.thief);
    EXPECT_TRUE(result.isAttackSucceeded());
    EXPECT_GT(result.rawDamage, 0);
    EXPECT_EQ(fight.Hp(fight.thief), before - result.rawDamage) << "the damage is dealt at once";

    auto& done = BattleRecorder::Manager::history.curTurn()->actions;
    EXPECT_FALSE(done.empty());
    // The actions are undone from the last to the first, so that each finds the state it left
    // behind.
    for (const auto& action : done | std::views::reverse) action->_Revert();
    EXPECT_EQ(fight.Hp(fight.thief), before);
}

TEST(AttackProcess, MagicPointsAndEscortsTakeTheBlow) {
    Fight fight({spAction::PHYSICAL_SURELY, spAction::MP_DEF});
    fight.Give(fight.guard, spAction::PHYSICAL_SURELY);
    fight.Give(fight.thief, spAction::MP_DEF);
    // Magic points pay first, one for each point of damage. With 10 of them a blow of 50 leaves 0
    // MP and takes 40 from the hit points.
    fight.thief.userUnit().res().Set(UnitResType::MP, 10);
    int before = fight.Hp(fight.thief);
    int damage = fight.Attack()->attackResults[0].GetFirstResultPerUnit(fight.thief)->rawDamage;
    EXPECT_EQ(fight.Mp(fight.thief), 0);
    EXPECT_EQ(fight.Hp(fight.thief), before - (damage - 10));

    UnitData& escort = fight.Add("escort", {3, 4}, UnitSide::ENEMY);
    // The escort takes the whole blow and the thief none of it. The thief has no magic points left
    // by now, so they can't be what keeps its hit points unchanged.
    fight.thief.AddUnitCondition(0, ToInt(Conditions::ESCORT_ID), &escort);
    before = fight.Hp(fight.thief);
    const int escortBefore = fight.Hp(escort);
    damage = fight.Attack()->attackResults[0].GetFirstResultPerUnit(fight.thief)->rawDamage;
    EXPECT_EQ(fight.Hp(fight.thief), before);
    EXPECT_EQ(fight.Hp(escort), escortBefore - damage);
}

// Each device of a match knows only its own player's silver.
TEST(AttackProcess, SilverShieldsAlikeOnBothDevicesOfAMatch) {
    Fight fight({spAction::PHYSICAL_SURELY, spAction::COIN_DEF});
    fight.Give(fight.guard, spAction::PHYSICAL_SURELY);
    fight.Give(fight.thief, spAction::COIN_DEF);
    fight.thief.userUnit().res().Set(UnitResType::MP, 10);
    TheBattle().SetBattleMode(EnumData::BattleMode::Competition_Annihilation);
    // The shield must hold with no silver and with plenty. If it asked for the local player's
    // silver, the two devices would work out different hit points for the same blow.
    for (const int silver : {0, 100'000}) {
        fight.Take(R"({"user":{"silver":)" + std::to_string(silver) + "}}");
        const int before = fight.Hp(fight.thief);
        fight.Attack();
        EXPECT_EQ(fight.Hp(fight.thief), before) << silver;
    }
}

TEST(AttackProcess, AKillTeachesMore) {
    Fight fight({spAction::PHYSICAL_SURELY, spAction::NARROW_ESCAPE});
    fight.Give(fight.guard, spAction::PHYSICAL_SURELY);
    fight.Give(fight.thief, spAction::NARROW_ESCAPE, 1);
    // Returns the experience that the guard gains by one attack.
    const auto lesson = [&] {
        const int before = fight.guard.userUnit().exp();
        fight.Attack();
        return fight.guard.userUnit().exp() - before;
    };
    EXPECT_EQ(lesson(), 7);
    // Both rounds start at 1 hit point. In the first the single escape saves the thief, so the
    // lesson is worth the usual 7; in the second it dies, and the guard gains 30.
    for (const int expected : {7, 30}) {
        fight.thief.userUnit().res().Set(UnitResType::HP, 1);
        EXPECT_EQ(lesson(), expected) << "the thief escapes once";
    }
}

TEST(AttackProcess, EscapesAreUsedUpOneAfterTheOther) {
    Fight fight({spAction::PHYSICAL_SURELY, spAction::NARROW_ESCAPE, spAction::NORIVAL_HISTORY});
    fight.Give(fight.guard, spAction::PHYSICAL_SURELY);
    fight.Give(fight.thief, spAction::NARROW_ESCAPE, 1);
    fight.Give(fight.thief, spAction::NORIVAL_HISTORY, 1);
    // Each of the two passives can save the thief once. The second survival proves that the first
    // blow used up only one of them; the third blow finds none left.
    for (const bool survives : {true, true, false}) {
        fight.thief.userUnit().res().Set(UnitResType::HP, 5);
        fight.Attack();
        EXPECT_EQ(fight.thief.isAlive(), survives);
    }
}

TEST(AttackProcess, KnowsWhoSurvivesTheAttack) {
    Fight fight({spAction::PHYSICAL_SURELY, spAction::NARROW_ESCAPE, spAction::CHARGE_ATK});
    fight.Give(fight.guard, spAction::PHYSICAL_SURELY);
    fight.Give(fight.thief, spAction::NARROW_ESCAPE, 1);
    fight.thief.userUnit().res().Set(UnitResType::HP, 5);
    fight.Attack();
    EXPECT_EQ(fight.Hp(fight.thief), 1) << "the thief escapes death once in a battle";

    // The thief needs enough hit points to outlive this blow, so that it can be seen where the
    // charge drives it: from 2, 3 one tile further away from the guard at 2, 2.
    fight.thief.userUnit().res().Set(UnitResType::HP, 900);
    fight.Give(fight.guard, spAction::CHARGE_ATK);
    fight.Attack();
    EXPECT_EQ(fight.thief.gridPos(), IntVector2(2, 4)) << "the charge drives the thief away";

    fight.thief.userUnit().res().Set(UnitResType::HP, 5);
    // The guard follows, since the thief now stands at 2, 4 and would be out of reach.
    fight.guard.SetGridPos({2, 3});
    fight.Attack();
    EXPECT_TRUE(fight.thief.isDead());
    EXPECT_TRUE(fight.Attack()->attackResults.empty()) << "nobody is left to strike";

    fight.guard.AddUnitCondition(0, ToInt(Conditions::CONFUSE_ID), &fight.thief);
    // The thief is given hit points again, so that only the guard's confusion can be the reason
    // for the empty result.
    fight.thief.userUnit().res().Set(UnitResType::HP, 5);
    EXPECT_TRUE(fight.Attack()->attackResults.empty()) << "the confused don't strike";
}

TEST(AttackProcess, TheFallenTakeRevenge) {
    Fight fight({spAction::PHYSICAL_SURELY, spAction::RETRIBUTION, spAction::DAMAGE_SHARE});
    UnitData& beside = fight.Add("beside", {3, 4}, UnitSide::ENEMY);
    fight.Give(fight.guard, spAction::PHYSICAL_SURELY);
    fight.Give(fight.thief, spAction::RETRIBUTION, 20);
    fight.Give(fight.thief, spAction::DAMAGE_SHARE, 50);
    const int full = fight.Hp(fight.guard);
    fight.Attack();
    EXPECT_EQ(fight.Hp(fight.thief), fight.Hp(beside)) << "each of the two takes half of the damage";
    // Revenge waits for the fall: the guard is unhurt as long as the thief lives.
    EXPECT_EQ(fight.Hp(fight.guard), full);
    fight.thief.userUnit().res().Set(UnitResType::HP, 1);
    fight.Attack();
    EXPECT_TRUE(fight.thief.isDead());
    // A strength of 20 means 20 percent of the fallen unit's greatest hit points, a fifth: 200 for
    // a unit of 1000.
    EXPECT_EQ(fight.Hp(fight.guard), full - fight.thief.userUnit().maxRes()[UnitResType::HP] / 5);
}
