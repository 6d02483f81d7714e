// Tests of the signs that effects show over the units of a battle.
#include <gtest/gtest.h>

#include "battle/effects/effect_charge_atk.h"
#include "battle/effects/effect_condition.h"
#include "battle/effects/skill_effect.h"
#include "battle/flow/control_flow.h"
#include "battle/flow/fast_forward.h"
#include "battle/record/battle_recorder.h"
#include "battle/show/magic_effects.h"
#include "battle/show/unit_gauge.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_figure.h"
#include "core/battle/coordinate_system.h"
#include "engine/drawing/text_mesh.h"
#include "support/field_battle.h"

using BattleRecorder::Manager::history;
using EnumData::UnitResType;
using Zorvik::UnitDirection;

namespace {

// Puts a bandit directly to the right of the lord, both facing front, in a battle that has become
// idle. The units are looked up by member initialisers, which run after the FieldBattle base and
// before the constructor's body, so the base must already have brought both units onto the field.
class ShownEffects : public FieldBattle, public testing::Test {
protected:
    ShownEffects() {
        app.StepUntil([] { return runningBattle.controlStatus == ControlStatus::IDLE; }, 1500);
        bandit.SetGridPos(lord.gridPos() + IntVector2(1, 0));
        lord.Turn(UnitDirection::front);
        bandit.Turn(UnitDirection::front);
    }
    static UnitData& Find(int unitId) { return *TroopMan::instance().GetUnitID2Units(unitId).at(0); }
    // The change is made first and the animation only shows it, so the unit's values are already
    // new when the routine starts.
    engine::RoutineHandle Show(const EffectBase::Pointer& effect) {
        effect->Apply();
        return ControlFlow::instance().StartRoutine(effect->Animate());
    }
    // The numbers over units, and "miss".
    std::string Numbers() {
        std::string numbers;
        // Texts with a parent are skipped. Each of the others is followed by a space, so a lone 7
        // reads as "7 ".
        for (const auto* const text : app.stage().FindComponents<engine::TextMesh>())
            if (!text->object().parent()) numbers += text->text() + " ";
        return numbers;
    }

    UnitData &lord = Find(1100001), &bandit = Find(1100201);
};

}  // namespace

TEST_F(ShownEffects, AStruckUnitTurnsToItsAttacker) {
    const auto blow = std::make_shared<EffectHP>(nullptr, lord, bandit, -7);
    const engine::Object& figure = bandit.figure->object();
    // Counted before the blow, because the sparks are recognised as children beyond those the
    // figure already has.
    const int parts = figure.childCount();
    const engine::RoutineHandle show = Show(blow);
    app.Step(2);
    EXPECT_EQ(Numbers(), "7 ");
    EXPECT_EQ(bandit.faceDirection, UnitDirection::left);
    EXPECT_TRUE(app.StepUntil([&] { return figure.childCount() > parts; }, 50)) << "sparks fly";
    EXPECT_TRUE(app.StepUntil([&] { return !show.IsRunning() && figure.childCount() == parts; }, 200));
    {
        const BattleRecorder::Manager::Replay replay;
        // The newest action is undone first, and all of it happens while replay is alive.
        for (const auto& action : replay.history.curTurn()->actions | std::views::reverse) action->_Revert();
    }
    EXPECT_EQ(bandit.faceDirection, UnitDirection::front) << "undoing the blow turns the unit back";
}

// Flames that reach both tiles of a gate are seen on both, and so is what each of them does.
TEST_F(ShownEffects, ALargeUnitIsStruckOnEachOfItsTiles) {
    // The part extends the bandit by one tile to the right, and what strikes it appears on the
    // bandit's figure.
    UnitData& part = TroopMan::instance().Add(std::make_unique<ExtremeUnitData>(bandit, IntVector2(1, 0)));
    constexpr int flames = 2000002;
    const auto strikes =
        std::make_shared<SkillEffectBase>(EnumData::SkillEffect::HP_DOWN, SkillCast{flames, lord, part});
    strikes->AddEffect(std::make_shared<EffectHP>(nullptr, lord, part, -7));
    const engine::RoutineHandle show = Show(strikes);
    app.Step(2);
    EXPECT_EQ(Numbers(), "7 ");
    EXPECT_TRUE(app.StepUntil([&] { return !show.IsRunning(); }, 200));

    const engine::Object& figure = bandit.figure->object();
    const int parts = figure.childCount();
    ControlFlow::instance().StartRoutine(MagicEffects::ShowNormal(flames, &lord, &part));
    // The routine runs up to its first wait as soon as it is started, so the flames are there
    // without a step. The assert also guards Child(parts), which is the child added last; its
    // shift of one tile puts it over the part.
    ASSERT_EQ(figure.childCount(), parts + 1);
    EXPECT_FLOAT_EQ(figure.Child(parts)->localPosition().x, tileSize);
}

TEST_F(ShownEffects, AUnitThatIsOnlyDrivenAwayShowsNoMiss) {
    const IntVector2 to = bandit.gridPos() + IntVector2(1, 0);
    const engine::RoutineHandle show =
        Show(std::make_shared<EffectChargeAtk>(nullptr, lord, bandit, to, 0, false));
    app.Step(2);
    // Two steps are enough for everything: the unit is on its new tile, neither a number nor
    // "miss" is seen, and the routine has ended.
    EXPECT_EQ(bandit.gridPos(), to);
    EXPECT_EQ(Numbers(), "");
    EXPECT_FALSE(show.IsRunning());
}

TEST_F(ShownEffects, AHealIsOverWithItsNumber) {
    lord.userUnit().res().Set(UnitResType::HP, 5);
    const engine::RoutineHandle show = Show(std::make_shared<EffectHP>(nullptr, lord, lord, 20));
    app.Step(10);
    EXPECT_TRUE(show.IsRunning());
    app.SavePicture("effect_heal");
    // The next check follows without another step, so the routine may not end before its number is
    // gone.
    EXPECT_TRUE(app.StepUntil([&] { return !show.IsRunning(); }, 100));
    EXPECT_EQ(Numbers(), "");
}

// Several blows are shown when all of them have happened; the bar runs through them as through one.
TEST_F(ShownEffects, TheBarRunsFromWhereItStood) {
    const auto share = [this] { return bandit.userUnit().GetResPercentage(UnitResType::HP); };
    const float before = share();
    const std::array blows{std::make_shared<EffectHP>(nullptr, lord, bandit, -7),
                           std::make_shared<EffectHP>(nullptr, lord, bandit, -5)};
    // Both blows are applied before either is shown, so HP is already 12 lower when the gauge
    // hears of the first. It still has to start from the share before both blows and end at the
    // present one.
    for (const auto& blow : blows) blow->Apply();
    auto* const gauge = bandit.figure->object().GetInChildren<UnitGauge>(true);
    for (const auto& blow : blows) gauge->ShowChange(*blow);
    EXPECT_FLOAT_EQ(gauge->Shown(UnitResType::HP), before);
    app.Step(60);
    EXPECT_FLOAT_EQ(gauge->Shown(UnitResType::HP), share());
}

TEST_F(ShownEffects, ConditionsFlashUpWhileTheBattleHurries) {
    const engine::Object& figure = lord.figure->object();
    const int before = figure.childCount();
    // Applies the condition without calling Animate, so a sign that appears here does not come
    // from the effect's own animation.
    const auto give = [&](EnumData::Conditions condition) {
        std::make_shared<EffectCondition>(lord, lord, condition)->Apply();
        app.Step();
    };
    give(EnumData::Conditions::ATK_UP);
    EXPECT_EQ(figure.childCount(), before) << "the condition appears with the effect that brings it";
    // With these two fields set animations are skipped, as the assert confirms, and applying a
    // condition then has to bring up its sign by itself.
    runningBattle.isFastforwardOn = true;
    runningBattle.currentTurnOwner = Zorvik::UnitSide::ENEMY;
    ASSERT_TRUE(FastForward::skipAnimate());
    give(EnumData::Conditions::DEF_DOWN);
    EXPECT_GT(figure.childCount(), before);
    app.Step(10);
    app.SavePicture("effect_condition");
    EXPECT_TRUE(app.StepUntil([&] { return figure.childCount() == before; }, 200));
}
