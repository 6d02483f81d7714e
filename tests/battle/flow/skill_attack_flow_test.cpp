/*
 * Casts skills through the real ControlFlow and looks at who has lost hit points and which
 * conditions remain. Stage sets up a caster, its target and a guard beside the target; Use then
 * runs one skill to its end by stepping the application. Hit points aren't restored between two
 * calls of Use, so each check must look at a unit that was still whole.
 */
#include "battle/flow/skill_attack_flow.h"

#include <gtest/gtest.h>

#include "battle/flow/control_flow.h"
#include "support/effects_battle.h"

using EnumData::Conditions;
using EnumData::Skills;
using EnumData::spAction;
using EnumData::UnitResType;
using Zorvik::UnitSide;

namespace {

// Skills that never fail: one that hurts a single enemy, one that hurts all around it, one that is cast in
// vain, and one that the fire bird has prepared.
struct Stage : EffectsBattle {
    Stage()
        : EffectsBattle(
              {spAction::GUARD}, 1,
              {{"Skills",
                Sheet(
                    R"(id:int skillType:int targetType:int damageType:int skillPower:int accuType:int effectArea:int
2000001 4 0 1 100 6 0
2000002 4 0 1 100 6 1
2000003 56 0 1 100 6 0
2000153 4 0 1 100 6 0)")}}) {
        Draw({99});
        // Members are initialized before the constructor's body runs, so the guard already stands
        // on the field.
        Give(guard, spAction::GUARD);
    }
    void Use(int skillId) {
        bool isOver = false;
        // Added before the skill starts, so that its end can't be missed.
        flow.OnUnitActionCompleted.Add([&] { isOver = true; });
        flow.UseSkill(caster, target, skillId);
        EXPECT_TRUE(app.StepUntil([&] { return isOver; }));
        EXPECT_TRUE(caster.isCompleteAction());
        EXPECT_FALSE(caster.userUnit().inProgressingFlow);
        // The handler refers to the local isOver and must not outlive this call, or the next Use
        // would call it.
        flow.OnUnitActionCompleted.Clear();
    }
    static bool IsHurt(const UnitData& unit) {
        return unit.userUnit().res()[UnitResType::HP] < unit.userUnit().maxRes()[UnitResType::HP];
    }

    ControlFlow& flow = ControlFlow::instance();
    UnitData& caster = Add("caster", {2, 4});
    UnitData& target = Add("target", {4, 4}, UnitSide::ENEMY);
    UnitData& guard = Add("guard", {5, 4}, UnitSide::ENEMY);
};

}  // namespace

TEST(SkillAttackFlow, AGuardTakesASkillThatIsMeantForOneUnit) {
    Stage stage;
    stage.Use(2000001);
    EXPECT_FALSE(stage.IsHurt(stage.target));
    EXPECT_TRUE(stage.IsHurt(stage.guard));
    EXPECT_EQ(stage.caster.lastUsedSkillId, 2000001);
    stage.Use(2000002);
    // The target was whole until now, so its loss comes from this skill, whose effectArea is 1.
    // The guard was hurt before and would prove nothing.
    EXPECT_TRUE(stage.IsHurt(stage.target));
}

TEST(SkillAttackFlow, ASkillMayBeCastInVainAndEndsItsPreparation) {
    Stage stage;
    stage.Use(2000003);
    EXPECT_FALSE(stage.IsHurt(stage.guard));
    stage.caster.AddUnitCondition(0, ToInt(Conditions::BIRD_PUSH_READY_ID), &stage.caster);
    stage.Use(ToInt(Skills::BIRD_FIRE_PUSH));
    EXPECT_FALSE(stage.caster.HasConditions(Conditions::BIRD_PUSH_READY_ID));
}
