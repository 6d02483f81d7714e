// A duel as a story's script has it, over a battle that goes on afterwards.
#include "modes/duel/duel_manager.h"

#include <gtest/gtest.h>

#include "core/looks/kit2d_sprite_animator.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/particle_system.h"
#include "script/commands/battle_settings.h"
#include "script/show/popup_dialog.h"
#include "script/story.h"
#include "support/field_battle.h"
#include "ui/construction.h"

// Tests the duel in two settings: a lone hero on a bare stage, for the mapping of places to cells
// and the number of blows, and a whole duel that a script plays over a running battle. In the
// second, the script sets a variable at each mark, and the test taps the dialogs away until that
// variable is 1, then reads the cells of both fighters. The marks have to be awaited in the order
// in which the script holds them. At the end the battle must have its camera and interface back.
TEST(DuelHero, StandsOnCells) {
    const struct {
        engine::Vec2 place;
        IntVector2 cell;
    } cases[] = {{{2.6947f, -1.1368f}, {13, 12}}, {{-1.3474f, -1.1368f}, {7, 12}}, {{0, 0}, {9, 9}}};
    for (const auto& [place, cell] : cases) {
        EXPECT_EQ(DuelHero::CellAt(place), cell);
        // The x values fit columns about 0.6737 wide around column 9: 4 * 0.6737 = 2.6947 for
        // column 13, and -2 * 0.6737 = -1.3474 for column 7. The origin is checked in one
        // direction only.
        if (place.x != 0) EXPECT_NEAR(DuelHero::PlaceOf(cell.ToVector()).x, place.x, 0.001f);
    }
}

// A double attack strikes twice, and so does a hero whose next blow comes before the last one is over.
TEST(DuelHero, ShowsEachBlow) {
    const SampleData data;
    TestApplication app;
    DuelHero& hero = *app.stage().Create("Hero")->Add<DuelHero>();
    hero.Enter({.unitId = 1100001, .jobType = 1210001}, {}, {9, 9});
    int blows = 0;
    auto& animator = *hero.object().GetInChildren<kit2dSpriteAnimator>();
    animator.AnimationEventTriggered.Add(
        {&hero, [&](kit2dSpriteAnimator&, const kit2dSpriteAnimator::ClipPtr& clip, int frame) {
             // The Hit value of the frame is added, so an event on a frame without a hit leaves
             // the count as it is.
             blows += clip->GetFrame(frame).customTrigger.Hit;
         }});
    using enum EnumData::DuelAction;
    const auto attack = hero.StartRoutine(hero.Act(doubleAttackD, 0));
    EXPECT_TRUE(app.StepUntil([&] { return !attack.IsRunning(); }, 100));
    EXPECT_EQ(blows, 2);
    // The second routine begins after 23 steps, whether or not the first has ended. Two blows on
    // top of the two before make 4; a blow that got lost in the overlap would leave 3.
    for (int times = 0; times < 2; ++times) {
        hero.StartRoutine(hero.Act(attackD, 0));
        app.Step(23);
    }
    EXPECT_EQ(blows, 4);
}

TEST(Duel, IsPlayedOverTheBattle) {
    FieldBattle battle;
    // Kept to compare with at the end, when this same camera has to be the main one again.
    engine::Camera* const map = engine::Camera::Main();
    EventScenario& script = EventScenario::instance();
    const std::string own = "<TargetRange>9</TargetRange><UnitID>1100001</UnitID>",
                      enemy =
                          "<TargetRange>9</TargetRange><ForceFlags>4</ForceFlags><UnitID>1100120</UnitID>",
                      ours = "<IsOurTroop>true</IsOurTroop>";
    // The marks stand where the test wants to look: after the two 406 commands, after the 407 and
    // after the 409.
    script.main.scenes = XmlImporter::Read(
        "<Event>" +
        Cmd(1, Cmd(401, "<TargetUnitInfo1>" + own + "</TargetUnitInfo1><TargetUnitInfo2>" + enemy +
                            "</TargetUnitInfo2><Group1>1</Group1><Group2>12</Group2>") +
                   Cmd(402, ours + "<Dialog>A</Dialog><DualAction>5</DualAction>") + Cmd(403) +
                   Cmd(406, ours) + Cmd(406, ours + "<DualAttack_1>2</DualAttack_1>") + Mark(1) +
                   Cmd(407, ours + "<DualAttack_2>2</DualAttack_2>") + Mark(2) +
                   Cmd(405, "<Dialog>B</Dialog>") + Cmd(408, "<IsEnemyTroop>true</IsEnemyTroop>") + Cmd(409) +
                   Mark(3)) +
        "</Event>");
    script.Run();
    TestApplication& app = battle.app;
    // No step is made since Run, so the duel has to start within that call.
    ASSERT_TRUE(DuelManager::duelStarted());
    EXPECT_FALSE(Util::GetUICamera()->object().IsActive());
    app.Step(60);
    app.SavePicture("duel_card");
    bool sparksFly = false;
    const auto tapUntil = [&](int mark) {
        return app.StepUntil(
            [&] {
                // The search ends once sparks were seen on the layer "Duel". Sparks on another
                // layer leave sparksFly false, and the expectation below fails.
                for (const auto* const sparks : app.stage().FindComponents<engine::ParticleSystem>())
                    if (!sparksFly && sparks->object().name().starts_with("Fx_Hit")) {
                        sparksFly = sparks->sortingLayer() == engine::Name("Duel");
                        app.Step(2);
                        app.SavePicture("duel_sparks");
                    }
                // Dialogs are tapped only while the duel and its interface exist.
                if (DuelManager::duelStarted() && app.stage().Find("DuelUI"))
                    for (PopUpDialog* const words : app.stage().FindComponents<PopUpDialog>())
                        words->object().Send("OnClick");
                return script.GetVariable(mark) == 1;
            },
            3000);
    };
    const auto cellOf = [&](const char* name) { return app.Get(name).Get<DuelHero>()->cell(); };
    ASSERT_TRUE(tapUntil(1));
    EXPECT_EQ(cellOf("DuelHierarchy/Enemy"), IntVector2(4, 12)) << "the enemy is pushed back by three cells";
    app.SavePicture("duel_blow");
    ASSERT_TRUE(tapUntil(2));
    EXPECT_EQ(cellOf("DuelHierarchy/Own"), IntVector2(3, 12)) << "the two have passed each other";
    EXPECT_EQ(cellOf("DuelHierarchy/Enemy"), IntVector2(14, 12));
    EXPECT_TRUE(sparksFly) << "sparks fly over the stage";
    ASSERT_TRUE(tapUntil(3));
    EXPECT_FALSE(DuelManager::hasInstance());
    EXPECT_EQ(engine::Camera::Main(), map);
    EXPECT_TRUE(Util::GetUICamera()->object().IsActive());
}
