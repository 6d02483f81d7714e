/*
 * Plays single attacks and moves through ControlFlow and checks who strikes whom. A Fight listens
 * to changes of points, writes each loss of HP into its course as "a>b ", and steps the app until
 * the action is over; the tests compare that text. Positions, passives and HP given beforehand
 * decide who joins in. The flow is one shared instance, so listeners have to be taken off again.
 */
#include "battle/flow/attack_flow.h"

#include <gtest/gtest.h>

#include "battle/effects/effect_integer.h"
#include "battle/flow/control_flow.h"
#include "battle/record/unit_records.h"
#include "support/sample_battle.h"

using EnumData::AttackType;
using EnumData::spAction;
using EnumData::UnitResType;
using Zorvik::UnitSide;

namespace {

// Blows always land, and none is a great one. `course` tells who has taken points from whom, in that order.
struct Fight : SampleBattle {
    explicit Fight(std::initializer_list<spAction> passives = {}) : SampleBattle(passives) {
        Draw({50});
        EffectPointsBase::onPointsChanged.Add([this](const EffectPointsBase& effect, bool) {
            if (effect.resType() == UnitResType::HP && effect.toValue() < effect.fromValue())
                course += effect.triggerUnitData()->nickName + ">" + effect.targetUnitData()->nickName + " ";
        });
    }
    // The event is static while its listener points to this Fight: left in place, it would be
    // called after the Fight is gone.
    ~Fight() { EffectPointsBase::onPointsChanged.Clear(); }
    // Starts the attack, steps the app until a completed action is told, and checks that the
    // attacker is done. A unit whose action is complete can be sent again, which lets a test play
    // several attacks in a row. The listener refers to a local flag, so it has to be cleared
    // before the return.
    std::string Attack(UnitData& attacker, UnitData& target, bool isPincer = false) {
        course.clear();
        bool isOver = false;
        flow.OnUnitActionCompleted.Add([&] { isOver = true; });
        flow.Attack(attacker, target, AttackType::normalAttack, isPincer);
        EXPECT_TRUE(app.StepUntil([&] { return isOver; }));
        EXPECT_TRUE(attacker.isCompleteAction());
        flow.OnUnitActionCompleted.Clear();
        return course;
    }
    static void SetHp(UnitData& unit, int hp) { unit.userUnit().res().Set(UnitResType::HP, hp); }

    ControlFlow& flow = ControlFlow::instance();
    std::string course;
};

}  // namespace

TEST(AttackFlow, TheTargetStrikesBack) {
    Fight battle({spAction::COUNTER_ATK});
    UnitData& a = battle.Add("a", {3, 4});
    UnitData& b = battle.Add("b", {4, 4}, UnitSide::ENEMY);
    battle.Add("far", {8, 4}, UnitSide::ENEMY);
    EXPECT_EQ(battle.Attack(a, b), "a>b b>a ");
    battle.Give(a, spAction::COUNTER_ATK);
    EXPECT_EQ(battle.Attack(a, b), "a>b b>a a>b ") << "a counters the counter attack";
    battle.SetHp(b, 1);
    // b falls to the first blow, so neither counter follows.
    EXPECT_EQ(battle.Attack(a, b), "a>b ");
}

TEST(AttackFlow, AnErrorCostsNoMoreThanTheAction) {
    engine::LogCapture log;
    Fight battle;
    UnitData& a = battle.Add("a", {3, 4});
    battle.Add("enemy", {8, 4}, UnitSide::ENEMY);
    battle.flow.UseSkill(a, a, 404);  // nobody knows this skill
    EXPECT_TRUE(battle.app.StepUntil([&] { return a.isCompleteAction(); }));
    // The action counts as done and the flow's mark is off the unit although the skill failed, so
    // the unit isn't left hanging in a flow.
    EXPECT_FALSE(a.userUnit().inProgressingFlow);
    EXPECT_TRUE(log.Has("what a unit was told to do"));
}

TEST(AttackFlow, PartnersAndGuardsJoinIn) {
    Fight battle({spAction::SUPPORT_ATK, spAction::FIRST_ATK, spAction::GUARD});
    UnitData& a = battle.Add("a", {3, 4});
    UnitData& b = battle.Add("b", {4, 4}, UnitSide::ENEMY);
    UnitData& c = battle.Add("c", {5, 4});
    EXPECT_EQ(battle.Attack(a, b, true), "a>b b>a c>b b>c ") << "a pincer attack";
    battle.Give(c, spAction::SUPPORT_ATK);
    EXPECT_EQ(battle.Attack(a, b), "a>b b>a c>b b>c ");
    c.SetCompleteAction(true, EnumData::UnitActionChangeReason::turnComplete);
    EXPECT_EQ(battle.Attack(a, b), "a>b b>a ") << "c has acted already";

    battle.Give(b, spAction::FIRST_ATK);
    EXPECT_EQ(battle.Attack(a, b, true), "b>a a>b ") << "a unit that is struck first gets no help";
    UnitData& guard = battle.Add("guard", {4, 3}, UnitSide::ENEMY);
    battle.Give(guard, spAction::GUARD, 50);
    // The guard at 4, 3 touches a only by a corner. b was given FIRST_ATK before, yet no b>a comes
    // ahead of this blow.
    EXPECT_EQ(battle.Attack(a, b), "a>guard ") << "the guard can't reach a to strike back";
    EXPECT_FALSE(guard.Get(spAction::GUARD)->isAtWork);
}

TEST(AttackFlow, GoesOnAfterAKill) {
    using enum EnumData::spAction;
    const std::pair<spAction, int> cases[] = {
        {REQUEST_ATK, 2},
        {INFINITE_REQUEST_ATK, 3},
        {SCATTER_ATK, 2},
        {FIGHT_HARD_ATK, 3},
    };
    for (const auto& [passive, kills] : cases) {
        Fight battle({passive});
        UnitData& a = battle.Add("a", {3, 4});
        UnitData& x = battle.Add("x", {2, 4}, UnitSide::ENEMY);
        battle.SetHp(x, 1);
        battle.SetHp(battle.Add("y", {4, 4}, UnitSide::ENEMY), 1);
        battle.SetHp(battle.Add("z", {3, 5}, UnitSide::ENEMY), 1);
        battle.Give(a, passive);
        // A blow leaves one > in the text, and with 1 HP left it kills. Three enemies stand around
        // a, so 3 means that nobody is left, while 2 means one more blow after the first.
        EXPECT_EQ(std::ranges::count(battle.Attack(a, x), '>'), kills) << EnumName(passive);
    }
}

TEST(AttackFlow, UnitsGoWhereTheyAreTold) {
    Fight battle;
    UnitData& a = battle.Add("a", {3, 4});
    battle.Add("b", {3, 1}, UnitSide::ENEMY);
    const auto move = [&](IntVector2 to) {
        const auto routine = battle.flow.StartRoutine(battle.flow.Move(&a, to));
        // The routine ends for a refused move as well, so the position has to tell whether the
        // unit has gone.
        EXPECT_TRUE(battle.app.StepUntil([&] { return !routine.IsRunning(); }));
        return a.gridPos();
    };
    EXPECT_EQ(move({3, 1}), IntVector2(3, 4)) << "another unit stands at 3, 1";
    EXPECT_FALSE(a.isCompleteMove());
    EXPECT_EQ(move({5, 4}), IntVector2(5, 4));
    EXPECT_TRUE(a.isCompleteMove());
    EXPECT_EQ(runningBattle.controlStatus, ControlStatus::MOVED);
    BattleRecorder::Manager::CancelMovement();
    EXPECT_EQ(a.gridPos(), IntVector2(3, 4));
}
