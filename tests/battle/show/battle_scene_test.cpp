// Tests of a battle on the sample's first map, as a player sees it.
#include <gtest/gtest.h>

#include "battle/ai/action_search.h"
#include "battle/field/map_loader.h"
#include "battle/flow/ai_turns.h"
#include "battle/flow/control_flow.h"
#include "battle/rules/units_on_grid.h"
#include "battle/show/battle_camera_controller.h"
#include "battle/show/battle_input.h"
#include "battle/show/selection_display.h"
#include "battle/show/unit_animation_event_handler.h"
#include "battle/show/unit_view.h"
#include "battle/time_controller.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_figure.h"
#include "core/battle/coordinate_system.h"
#include "core/battle/random_generater.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/kit2d_sprite_animator.h"
#include "core/zorvik_load_indicator.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/text_mesh.h"
#include "engine/objects/template.h"
#include "engine/objects/tween.h"
#include "engine/widgets/label.h"
#include "player/goods/user_subscriptions.h"
#include "player/units/npc_data.h"
#include "script/event_scenario.h"
#include "script/story_view.h"
#include "script/xml_importer.h"
#include "social/missions/panel_mission_info.h"
#include "support/field_battle.h"
#include "ui/construction.h"
#include "ui/input_state.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/ui_components.h"

using Zorvik::UnitSide;

namespace {

// Adds to a battle fixture the waiting, tapping and looking up that the tests share. The base is a
// template parameter, so the same helpers serve FieldBattle, where the map is ready to play, and
// KnownPlayer, with which a test loads the map itself. The using-declaration is needed because
// unqualified names aren't looked up in a base that depends on a template parameter.
template <class Battle>
struct Scene : Battle {
    using Battle::app;
    // The numbers given to SetRandomList belong to no scene, since they are set through static
    // calls. Clearing them here keeps a fixed roll of one test from deciding the blows of the next
    // one.
    ~Scene() { RandomGenerater::ClearList(); }
    // Steps the game until the wanted status, user mode and the end of loading hold in the same
    // frame. The status alone isn't enough, as it can already be right while the player can't give
    // orders yet. The result is false if that doesn't happen within the given number of frames.
    bool WaitFor(ControlStatus status, int frames = 1500) {
        return app.StepUntil(
            [&] {
                return runningBattle.controlStatus == status && runningBattle.isUserMode() &&
                       !ZorvikLoadIndicator::instance().isLoading();
            },
            frames);
    }
    // Goes from tile to world to screen through the camera as it stands at this moment, so the tap
    // still hits the tile after the camera has moved. What lies over the tile on the screen can
    // catch the tap instead, which CoveredTarget makes use of.
    void TapTile(IntVector2 gridPos) {
        app.Tap(engine::Camera::Main()->WorldToScreen(CoordinateSystem::convertGridPosToWorldPos(gridPos)));
    }
    // Takes the first unit with this id and passes over further ones. The reference leads to the
    // live unit, so tests can change it and see later changes through it.
    static UnitData& Find(int unitId) { return *TroopMan::instance().GetUnitID2Units(unitId).at(0); }
};
using BattleScene = Scene<FieldBattle>;

// The bandit, whom the guard can reach, stands where a button comes when the guard is selected.
struct CoveredTarget : BattleScene {
    // Learns where the confirming button stands by selecting the guard once, cancels that, and
    // then shifts the camera until the bandit's tile lies at the same place on the screen. With
    // rowsBelow above 0 the bandit first moves into the guard's column, that many rows further in
    // y; with 0 it stays where the map put it.
    explicit CoveredTarget(int rowsBelow = 0) {
        EXPECT_TRUE(WaitFor(ControlStatus::IDLE));
        if (rowsBelow > 0) bandit.SetGridPos(guard.gridPos() + IntVector2(0, rowsBelow));
        TapTile(guard.gridPos());
        app.Step(20);
        const std::string buttons = "UI Root/BattleHud/Buttons/";
        const engine::Vec2 button = app.PlaceOf(app.Get(buttons + "BtnConfirm"));
        app.Tap(buttons + "BtnCancel");
        app.Step(5);
        const engine::Camera& camera = *engine::Camera::Main();
        const engine::Vec2 place = CoordinateSystem::convertGridPosToWorldPos(bandit.gridPos());
        // The camera moves by the distance from the world point under the button to the bandit.
        // With the camera at (0, 0), the button over (4, -3) and the bandit at (6, 1), it goes to
        // (2, 4), and the button's place then shows (6, 1). The check below allows for a
        // difference of less than 20 on the screen.
        BattleCameraController::Main()->MoveCamera(CameraPlace() + place - camera.ScreenToWorld(button));
        EXPECT_LT((camera.WorldToScreen(place) - button).Length(), 20);
    }
    static engine::Vec2 CameraPlace() { return engine::Camera::Main()->object().position().xy(); }
    // These are set before the body of the constructor runs, though they stand below it, so both
    // units have to exist as soon as the base is built, even before the battle is idle.
    UnitData &guard = Find(1100004), &bandit = Find(1100201);
};

}  // namespace

// Plays one unit's action from selection to strike with taps alone. The steps build on each other:
// a changed order would leave the guard on another tile or in another status than the next tap
// expects.
TEST(BattleScene, IsPlayedByTaps) {
    BattleScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    scene.app.Step(10);
    scene.app.SavePicture("battle_idle");

    UnitData& guard = scene.Find(1100004);
    const IntVector2 home = guard.gridPos();
    scene.app.Tap("UI Root/BattleHud/Buttons/BtnTroopInfo");
    scene.app.Step(20);
    EXPECT_TRUE(UIComponents::instance().IsActiveSelf("OwnTroopPanel"));
    scene.TapTile(home);
    EXPECT_FALSE(UIComponents::instance().IsActiveSelf("OwnTroopPanel")) << "it would cover the orders";
    EXPECT_TRUE(UIComponents::instance().IsActiveInHierarchy("BtnCancel"));
    EXPECT_EQ(runningBattle.controlStatus, ControlStatus::SELECT_UNIT);
    scene.app.Step(20);
    scene.app.SavePicture("battle_selected");

    // Walking takes time, so the test waits for MOVED here. The position is compared with the
    // remembered home, since the guard's own position changes along the way.
    scene.TapTile(home + IntVector2(0, -2));
    EXPECT_TRUE(scene.WaitFor(ControlStatus::MOVED));
    EXPECT_EQ(guard.gridPos(), home + IntVector2(0, -2));
    scene.app.Step(5);
    scene.app.SavePicture("battle_moved");

    // After a move, this tap on another tile takes the move back instead of starting a new one:
    // the guard stands at home again and is still selected, ready for the attack below.
    scene.TapTile(home + IntVector2(-3, 0));  // the guard goes back
    EXPECT_EQ(runningBattle.controlStatus, ControlStatus::SELECT_UNIT);
    EXPECT_EQ(guard.gridPos(), home);

    RandomGenerater::SetRandomList(std::array{50000});  // a plain hit
    const UnitData& bandit = scene.Find(1100201);
    // Full health is 1 here, not 100, so a value below 1 means that the bandit was hurt.
    const auto hp = [&bandit] { return bandit.userUnit().GetResPercentage(EnumData::UnitResType::HP); };
    // Without this mark the tap below would be no order to attack, and the checks after it would
    // fail for a reason that is hard to see. Hence the test stops here.
    ASSERT_EQ(SelectionDisplay::instance().marks().StatusOf(bandit.gridPos()),
              EnumData::TileStatus::AvailableToAttack);
    guard.userUnit().AddSpAction(2200044, 10, SpActionBase::Origin::Cheat);
    const auto sign = [&guard] { return guard.figure->object().Find("Fx_Passive_044"); };
    scene.TapTile(bandit.gridPos());
    EXPECT_TRUE(scene.app.StepUntil([&] { return sign() != nullptr; }, 200))
        << "the passive shows its own effect";
    scene.app.Step(15);
    scene.app.SavePicture("battle_passive");
    // Both must hold in the same frame: the blow has cost health, and the effect of the passive
    // has gone from the guard's figure.
    EXPECT_TRUE(scene.app.StepUntil([&] { return hp() < 1 && !sign(); }, 200));
    scene.app.Step(30);
    scene.app.SavePicture("battle_strike");
    EXPECT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    EXPECT_TRUE(guard.isCompleteAction());
    scene.app.SavePicture("battle_struck");
}

// The bandit starts under the place of the confirming button. When the guard is selected again,
// the camera has to shift, or the tap on the bandit's tile would hit the button. MOVING shows that
// the tap was taken as an order against the bandit.
TEST(BattleScene, TargetsComeOutFromUnderTheButtons) {
    CoveredTarget scene;
    scene.TapTile(scene.guard.gridPos());
    scene.app.Step(30);
    scene.app.SavePicture("battle_uncovered");
    scene.TapTile(scene.bandit.gridPos());
    EXPECT_EQ(runningBattle.controlStatus, ControlStatus::MOVING);
}

// With five rows between guard and bandit, clearing the target of the buttons takes the camera far
// towards the bandit. The limit of 0.95 makes sure that this doesn't push the guard out over the
// upper edge of the view.
TEST(BattleScene, WhoeverAimsFarStaysInView) {
    CoveredTarget scene(5);
    scene.TapTile(scene.guard.gridPos());
    scene.app.Step(30);
    scene.app.SavePicture("battle_uncovered_far");
    const engine::Vec2 guard = CoordinateSystem::convertGridPosToWorldPos(scene.guard.gridPos());
    EXPECT_LT(engine::Camera::Main()->WorldToViewport(guard).y, 0.95f);
    scene.TapTile(scene.bandit.gridPos());
    EXPECT_EQ(runningBattle.controlStatus, ControlStatus::MOVING);
}

// Selecting the guard would normally shift the camera, as the bandit lies under a button. Here a
// script whose command 510 sets ForbidBattleCamMove is put in place before the tap. This test
// doesn't call Run itself: the lesson has to come up in the course of play once the guard is
// tapped.
TEST(BattleScene, TheCameraStaysWhereLessonsAndKeysWantIt) {
    CoveredTarget scene;
    const engine::Vec2 before = scene.CameraPlace();
    EventScenario::instance().main.scenes = XmlImporter::Read(
        "<Event><Cmd ID='1'><Cmd ID='430'/><Cmd ID='510'><TargetUnitInfo><TargetRange>9</TargetRange>"
        "<UnitID>1100004</UnitID></TargetUnitInfo><Waiting>true</Waiting><ForbidBattleCamMove>true"
        "</ForbidBattleCamMove><Dialog>Strike!</Dialog><Direct>0</Direct></Cmd><Cmd "
        "ID='433'/></Cmd></Event>");
    scene.TapTile(scene.guard.gridPos());
    scene.app.Step(30);
    scene.app.SavePicture("battle_lesson");
    EXPECT_TRUE(runningScript.isTutorial);
    EXPECT_EQ(scene.CameraPlace(), before) << "the text isn't a button";

    // A tap in the middle ends the lesson. The guard is still selected and the bandit still
    // covered, so the shift that was held back has to follow without another order.
    scene.app.Tap(engine::Vec2{640, 360});
    EXPECT_TRUE(scene.app.StepUntil([&] { return scene.CameraPlace() != before; }, 50))
        << "the lesson is over";
    // The place is read right after the call and must be the same 30 frames later. If the game
    // went on pulling the camera to where the selection wants it, the two would differ.
    BattleCameraController::Main()->KeepClear(before - engine::Vec2{9, 0});
    const engine::Vec2 wanted = scene.CameraPlace();
    scene.app.Step(30);
    EXPECT_EQ(scene.CameraPlace(), wanted);
}

// The attack is ordered directly through ControlFlow, for which the guard must be the controlling
// unit first. Checking for DOSOMETHING after the keys proves that the strike was still going on
// while they were pressed; otherwise a camera at rest would say little.
TEST(BattleScene, KeysDontLeadTheCameraAwayFromAStrike) {
    BattleScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    UnitData &guard = scene.Find(1100004), &bandit = scene.Find(1100201);
    ControlFlow::instance().SetControllingUnit(&guard);
    ControlFlow::instance().Attack(guard, bandit, EnumData::AttackType::normalAttack, false);
    scene.app.Step(3);
    const auto place = [] { return engine::Camera::Main()->object().position().xy(); };
    const engine::Vec2 before = place();
    for (int i = 0; i < 12; ++i) scene.app.PressKey(engine::Key::RightArrow);
    EXPECT_EQ(runningBattle.controlStatus, ControlStatus::DOSOMETHING);
    EXPECT_EQ(place(), before) << "fingers can't do so either";
}

TEST(BattleScene, ALargeUnitIsStruckWhereverItIsTapped) {
    BattleScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    scene.app.Step(10);
    UnitData& bandit = scene.Find(1100201);
    const IntVector2 part(0, 1);
    // The second tile of the bandit must be empty beforehand, or the tap would be ambiguous
    // between the added part and a unit that already stood there.
    ASSERT_FALSE(UnitCommonFunc::ExistsUnitData(bandit.gridPos() + part, Zorvik::UnitGroup::ALL));
    // TroopMan becomes the owner of the added part. It refers to the bandit and stands one tile
    // off in y, so the tap on it has to cost the bandit itself health, which the end of the test
    // checks.
    TroopMan::instance().Add(std::make_unique<ExtremeUnitData>(bandit, part));
    scene.TapTile(scene.Find(1100004).gridPos());
    scene.app.Step(20);
    RandomGenerater::SetRandomList(std::array{50000});  // a plain hit
    scene.TapTile(bandit.gridPos() + part);
    EXPECT_TRUE(scene.app.StepUntil(
        [&] { return bandit.userUnit().GetResPercentage(EnumData::UnitResType::HP) < 1; }, 400));
}

// Where the player leads all sides, as in matches, units of other sides can be looked at until it is their
// turn.
TEST(BattleScene, MovesOnlyTheUnitWhoseTurnItIs) {
    BattleScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    runningBattle.isAllControlMode = true;
    const UnitData& bandit = scene.Find(1100201);
    const IntVector2 home = bandit.gridPos();
    scene.TapTile(home);
    scene.app.Step(20);
    const auto& marks = SelectionDisplay::instance().marks();
    // Looks at the four neighbours for a tile the unit may walk to. The last suitable one wins: if
    // both (-1, 0) and (1, 0) are open, it is the right one. If none is, free remains home, and
    // the check below stops the test, since a tap on home would prove nothing.
    IntVector2 free = home;
    for (const IntVector2 step : {IntVector2(-1, 0), IntVector2(0, 1), IntVector2(0, -1), IntVector2(1, 0)})
        if (marks.StatusOf(home + step) == EnumData::TileStatus::AvailableToMove) free = home + step;
    ASSERT_NE(free, home);
    scene.TapTile(free);
    // Sixty frames leave time for a walk that mustn't happen. The bandit is still selected
    // afterwards, so it can be looked at further.
    scene.app.Step(60);
    EXPECT_EQ(bandit.gridPos(), home);
    EXPECT_EQ(runningBattle.controlStatus, ControlStatus::SELECT_UNIT);
}

TEST(BattleScene, AimsOnlyWhereItWorks) {
    BattleScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    UnitData &lord = scene.Find(1100001), &guard = scene.Find(1100004);
    // The guard is placed right beside the lord, so that distance can't be the reason why the
    // first tap is refused.
    guard.SetGridPos(lord.gridPos() + IntVector2(0, -1));
    auto& hp = guard.userUnit().res();
    constexpr int firstAid = 2000040;
    lord.userUnit().AddEventSkill(firstAid);
    ControlFlow& turns = ControlFlow::instance();
    // The unit and the skill are set before the status, because the aiming that begins with
    // ARTIFICE depends on both.
    turns.SetControllingUnit(&lord);
    turns.SetControlSkillId(firstAid);
    turns.SetControlStatus(ControlStatus::ARTIFICE);
    scene.app.Step(2);
    scene.TapTile(guard.gridPos());
    scene.app.Step(2);
    EXPECT_EQ(runningBattle.controlStatus, ControlStatus::ARTIFICE)
        << "the guard needs no first aid, and aiming goes on";
    hp.Set(EnumData::UnitResType::HP, 10);
    // The skill id is the same as before, so the event is raised by hand to have the aiming worked
    // out again with the guard's lower health. Without it the second tap would rest on marks made
    // for a guard in full health.
    turns.OnControlSKillIdChanged.Raise();
    scene.app.Step(2);
    scene.TapTile(guard.gridPos());
    // The variable hp refers to the guard's own resources, so this reads the health of the present
    // frame and ends as soon as it exceeds the 10 set above.
    EXPECT_TRUE(scene.app.StepUntil([&] { return hp[EnumData::UnitResType::HP] > 10; }, 300));
    EXPECT_TRUE(scene.WaitFor(ControlStatus::IDLE));
}

TEST(BattleScene, ForbiddenAttacksAreExplained) {
    BattleScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    UnitData &guard = scene.Find(1100004), &bandit = scene.Find(1100201);
    // The guard stands next to the bandit and has the status that follows a move. Thus neither
    // reach nor the order of play can be what prevents the attack, but the condition added below.
    guard.SetGridPos(bandit.gridPos() + IntVector2(-1, 0));
    guard.AddUnitCondition(0, ToInt(EnumData::Conditions::NOATK_ID), &bandit);
    ControlFlow::instance().SetControllingUnit(&guard);
    ControlFlow::instance().SetControlStatus(ControlStatus::MOVED);
    scene.app.Step(2);
    scene.TapTile(bandit.gridPos());
    scene.app.Step(5);
    scene.app.SavePicture("battle_forbidden");
    EXPECT_EQ(runningBattle.controlStatus, ControlStatus::MOVED) << "the guard can still do something else";
    EXPECT_NE(scene.app.Get("UI Root").Find("LabelInfoMsg"), nullptr);
}

// The first tap shows whom the skill reaches, another one moves its area, and a second one on the same target
// casts it.
TEST(BattleScene, SkillsThatStrikeAnAreaShowItFirst) {
    BattleScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    UnitData &lord = scene.Find(1100001), &bandit = scene.Find(1100201), &other = scene.Find(1100120);
    // Seen from the lord, the bandit is at (3, 0) and the other one at (2, 1), three steps away
    // each and diagonal to one another. Both can thus be aimed at, and the aim can be moved
    // between them.
    bandit.SetGridPos(lord.gridPos() + IntVector2(3, 0));
    other.SetGridPos(bandit.gridPos() + IntVector2(-1, 1));
    constexpr int flames = 2000002;
    lord.userUnit().AddEventSkill(flames);
    ControlFlow& turns = ControlFlow::instance();
    turns.SetControllingUnit(&lord);
    turns.SetControlSkillId(flames);
    // The aiming starts from QUICK_ARTIFICE instead of ARTIFICE, so that the cancelling further
    // down can show that this very status is restored and not a fixed one.
    turns.SetControlStatus(ControlStatus::QUICK_ARTIFICE);
    scene.app.Step(10);
    scene.app.SavePicture("battle_aim");
    // Gives the game three frames to deal with the tap and returns the status after them, so a
    // check can tell whether the tap aimed or cast.
    const auto tap = [&](const UnitData& unit) {
        scene.TapTile(unit.gridPos());
        scene.app.Step(3);
        return runningBattle.controlStatus.value();
    };
    EXPECT_EQ(tap(bandit), ControlStatus::MULTI_TARGET_ART);
    EXPECT_EQ(turns.targetUnitData, &bandit);
    scene.app.Step(10);
    scene.app.SavePicture("battle_aim_area");
    // While the skill is aimed, the key H must bring up the tip, but not the keys in the action
    // guide, since that place is taken by the hint for the next tap.
    scene.app.PressKey(engine::Key::H);
    scene.app.Step(2);
    EXPECT_NE(scene.app.stage().Find("UI Root/KeyTip"), nullptr);
    EXPECT_EQ(scene.app.stage().Find("UI Root/BattleHud/Buttons/ActionGuide/Keys"), nullptr)
        << "what the next tap does stands there";
    EXPECT_EQ(tap(other), ControlStatus::MULTI_TARGET_ART);
    EXPECT_EQ(turns.targetUnitData, &other);
    // Puts the aim back on the bandit first. Otherwise the target would already be the other unit,
    // and the next tap couldn't show that it changed anything.
    tap(bandit);
    // This part stands at (2, 3) from the lord, five steps away, while the unit it belongs to is
    // only three away. A tap on the far part has to count as a tap on the unit, so the target
    // becomes the other one and not the part.
    const UnitData& outOfReach =
        TroopMan::instance().Add(std::make_unique<ExtremeUnitData>(other, IntVector2(0, 2)));
    EXPECT_EQ(tap(outOfReach), ControlStatus::MULTI_TARGET_ART) << "a large unit can be tapped anywhere";
    EXPECT_EQ(turns.targetUnitData, &other);
    turns.OnCancelAction();
    EXPECT_EQ(runningBattle.controlStatus, ControlStatus::QUICK_ARTIFICE)
        << "the status before the aiming comes back";
    scene.app.Step(2);
    RandomGenerater::SetRandomList(std::array{0});  // nobody escapes the skill
    // Cancelling has dropped the target, so casting takes two taps again: this one aims, and the
    // next one, on the same unit, casts.
    tap(bandit);
    EXPECT_EQ(tap(bandit), ControlStatus::DOSOMETHING);
    EXPECT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    EXPECT_LT(lord.userUnit().GetResPercentage(EnumData::UnitResType::MP), 1);  // a miss costs MP, too
}

// Conditions are shown three at a time, in the order in which they came; the fourth has the second page for
// itself.
TEST(BattleScene, ConditionsStandBesideTheirUnits) {
    BattleScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    UnitData& lord = scene.Find(1100001);
    // Four of these five ids are shown among the debuffs and 2100012 among the buffs. That gives
    // the debuffs two pages, three marks and then one, while the buffs need a single page.
    for (const int id : {2100001, 2100002, 2100003, 2100004, 2100012}) lord.AddUnitCondition(0, id, &lord);
    lord.figure->ShowConditions(true);
    scene.app.Step();
    // Lists the places beside the figure where a sprite is seen, by their names and in their
    // order. A place without a sprite is left out, and one that showed two sprites would come
    // twice, so the comparisons also notice marks lying on top of each other.
    const auto seen = [&](const char* side) {
        std::vector<std::string> places;
        const engine::Object* const holder =
            lord.figure->object().Find(std::string("ConditionMarker/") + side);
        for (int i = 0; i < holder->childCount(); ++i)
            for (const auto* const mark : holder->Child(i)->GetAllInChildren<engine::SpriteRenderer>())
                if (mark->sprite()) places.push_back(holder->Child(i)->name());
        return places;
    };
    using Places = std::vector<std::string>;
    EXPECT_EQ(seen("Debuffs"), Places({"1", "2", "3"}));
    EXPECT_EQ(seen("Buffs"), Places({"1"}));
    scene.app.Step(5);
    scene.app.SavePicture("battle_conditions");
    // When the page turns, the fourth condition stands alone at the first place. Its removal below
    // leaves three, which fit on one page again.
    EXPECT_TRUE(scene.app.StepUntil([&] { return seen("Debuffs") == Places{"1"}; }, 90));
    lord.RemoveUnitCondition(2100004);
    lord.figure->ShowConditions(true);
    scene.app.Step();
    EXPECT_EQ(seen("Debuffs"), Places({"1", "2", "3"}));

    // All five conditions of a kind are one mark.
    for (int id = 2100011; id <= 2100015; ++id) lord.AddUnitCondition(0, id, &lord);
    // The loop has added the ids 2100011 to 2100015, of which 2100012 was there already. The buffs
    // still fill one place only, so conditions of one kind are merged before places are given out.
    lord.figure->ShowConditions(true);
    scene.app.Step();
    EXPECT_EQ(seen("Buffs"), Places{"1"});
}

TEST(BattleScene, ShowsSkillsCriticalBlowsAndDeaths) {
    BattleScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    UnitData &archer = scene.Find(1100006), &lord = scene.Find(1100001), &bandit = scene.Find(1100201);
    // Looks for the object in each frame instead of after a fixed time, because such effects come
    // some frames after the order and don't stay.
    const auto calls = [&](const char* line) {
        return scene.app.StepUntil([&] { return scene.app.stage().Find(line) != nullptr; }, 200);
    };
    ControlFlow& turns = ControlFlow::instance();
    turns.SetControllingUnit(&archer);
    turns.UseSkill(archer, bandit, 2000137);
    EXPECT_TRUE(calls("UI Root/Battle_FaceFx"));
    scene.app.Step(20);
    scene.app.SavePicture("battle_skill");
    EXPECT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    EXPECT_LT(bandit.userUnit().GetResPercentage(EnumData::UnitResType::HP), 1);

    // With one point left, the next blow is deadly whatever its strength, and the fixed rolls make
    // it a critical one. So a single attack shows both the effect of the critical blow and the
    // death.
    bandit.userUnit().res().Set(EnumData::UnitResType::HP, 1);
    RandomGenerater::SetRandomList(std::array{0});  // everything succeeds
    turns.SetControllingUnit(&lord);
    turns.Attack(lord, bandit, EnumData::AttackType::normalAttack, false);
    EXPECT_TRUE(calls("UI Root/Battle_FaceFx_Melee"));
    scene.app.Step(20);
    scene.app.SavePicture("battle_critical");
    EXPECT_TRUE(scene.app.StepUntil([&] { return !bandit.figure->object().IsActive(); }, 600));
    EXPECT_TRUE(scene.WaitFor(ControlStatus::IDLE));
}

// The rules drive a unit away at once. It is seen to leave when all that strikes it has landed.
TEST(BattleScene, WhoeverASkillDrivesAwayLeavesAfterIt) {
    BattleScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    constexpr int wrath = 2000065;  // strikes several times
    UnitData &lord = scene.Find(1100001), &bandit = scene.Find(1100201);
    // Both tiles are remembered before the strike, since the bandit's own position changes with
    // the first hit.
    const IntVector2 from = bandit.gridPos(), to = UnitCommonFunc::SearchEmptyGrid(bandit);
    // Tells on which tile the figure is seen, in contrast to gridPos, which is where the rules
    // have the unit. The test is about the time during which the two differ.
    const auto shownAt = [&] {
        return CoordinateSystem::convertWorldPosToGridPos(bandit.figure->object().position().xy());
    };
    // Stands in for a skill that drives its target away: as soon as a resource of the bandit
    // changes, the rules have it on the new tile. Later hits set the same tile again, which
    // changes nothing more.
    bandit.userUnit().resChangeCallback.Add([&](UserUnit&, EnumData::UnitResType) { bandit.SetGridPos(to); });
    RandomGenerater::SetRandomList(std::array{50000});
    ControlFlow& turns = ControlFlow::instance();
    turns.SetControllingUnit(&lord);
    turns.UseSkill(lord, bandit, wrath);
    // After ten frames the rules have already moved the bandit while its figure is still where it
    // was struck. The figure may catch up only once the strikes are over, which the last check
    // sees.
    scene.app.Step(10);
    EXPECT_EQ(bandit.gridPos(), to);
    EXPECT_EQ(shownAt(), from);
    EXPECT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    EXPECT_EQ(shownAt(), to);
}

TEST(BattleScene, CreaturesComeOutBesideTheirBuilding) {
    BattleScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    constexpr int creature = 1100205;
    UnitData& den = scene.Find(1100201);
    // The building must be marked as a spawner and know what comes out before the search runs,
    // because the search is to find the spawning skill on its own. The building then uses that
    // skill on itself.
    den.aiOrders.isSpawner = true;
    den.spawnInfo = {.pos = den.gridPos(),
                     .creatureId = creature,
                     .creatureLevel = 5,
                     .spawnAmount = 1,
                     .spawnDirection = Zorvik::UnitDirection::front};
    nAI::ActionSearch search;
    search.FindBestAction(den);
    ASSERT_TRUE(search.bestAction());
    ControlFlow& turns = ControlFlow::instance();
    turns.SetControllingUnit(&den);
    turns.UseSkill(den, den, search.bestAction()->skillID);
    scene.app.Step(3);
    const UnitData& comer = scene.Find(creature);
    // The figure has to stand on the newcomer's own tile after a few frames already, rather than
    // on that of the building.
    EXPECT_EQ(CoordinateSystem::convertWorldPosToGridPos(comer.figure->object().position().xy()),
              comer.gridPos());
}

// Clips can strike several times, but the blow costs its points once.
TEST(BattleScene, AFurtherHitOfAClipIsFeltButNotCountedAgain) {
    BattleScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    RandomGenerater::SetRandomList(std::array{50000});  // a plain hit
    UnitData &guard = scene.Find(1100004), &bandit = scene.Find(1100201);
    auto& attacker = *guard.figure->object().Get<kit2dSpriteAnimator>();
    int reels = 0, hits = 0;
    std::size_t numbers = 0;
    // Counts the finished clips whose names begin with "Damage", one for each time the bandit
    // reels. The clip can be null, which adds 0.
    bandit.figure->object().Get<kit2dSpriteAnimator>()->AnimationCompleted.Add(
        [&](kit2dSpriteAnimator&, const kit2dSpriteAnimator::ClipPtr& clip) {
            reels += clip && clip->name.starts_with("Damage");
        });
    // Makes a clip with one hit strike twice: at the first hit the listener raises the same event
    // again. That call reaches this listener too and brings hits to 2, so it raises nothing
    // further. Without the comparison with 1 it would call itself without end.
    attacker.AnimationEventTriggered.Add(
        [&](kit2dSpriteAnimator&, const kit2dSpriteAnimator::ClipPtr& clip, int frame) {
            if (clip->GetFrame(frame).customTrigger.Hit && ++hits == 1)
                attacker.AnimationEventTriggered.Raise(attacker, clip, frame);
        });
    ControlFlow& turns = ControlFlow::instance();
    turns.SetControllingUnit(&guard);
    turns.Attack(guard, bandit, EnumData::AttackType::normalAttack, false);
    // The condition also measures: it keeps the largest number of texts seen in a frame, as they
    // come and go while the blow is shown. Two hits must make the bandit reel twice, yet show one
    // number.
    scene.app.StepUntil(
        [&] {
            numbers = std::max(numbers, scene.app.stage().FindComponents<engine::TextMesh>().size());
            return guard.isCompleteAction();
        },
        900);
    EXPECT_EQ(hits, 2);
    EXPECT_EQ(reels, 2);
    EXPECT_EQ(numbers, 1U);
}

TEST(BattleScene, GoesOnWhenEverybodyHasActed) {
    BattleScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    RandomGenerater::SetRandomList(std::array{50000});
    // Takes copies of the positions, so the list made now can be compared with the one after the
    // enemies' turn.
    const auto placesOfEnemies = [] {
        std::vector<IntVector2> places;
        for (const UnitData* const enemy : TroopMan::instance().GetUnitsBySide(UnitSide::ENEMY))
            places.push_back(enemy->gridPos());
        return places;
    };
    const auto before = placesOfEnemies();
    for (const int unitId : {1100001, 1100004, 1100006, 1100014}) {
        const UnitData& unit = scene.Find(unitId);
        scene.TapTile(unit.gridPos());
        ASSERT_EQ(runningBattle.controlStatus, ControlStatus::SELECT_UNIT);
        const auto& marks = SelectionDisplay::instance().marks();
        // Picks a neighbouring tile that is marked for walking; as in the search of the test
        // above, the last suitable one wins.
        IntVector2 free = unit.gridPos();
        for (const IntVector2 step :
             {IntVector2(-1, 0), IntVector2(0, 1), IntVector2(0, -1), IntVector2(1, 0)})
            if (marks.StatusOf(unit.gridPos() + step) == EnumData::TileStatus::AvailableToMove)
                free = unit.gridPos() + step;
        scene.TapTile(free);
        ASSERT_TRUE(scene.WaitFor(ControlStatus::MOVED));
        // The position is read again after the walk, so this tap hits the tile the unit has just
        // reached. Tapping the unit itself there ends its action without an attack.
        scene.TapTile(unit.gridPos());  // the unit stays there
        ASSERT_TRUE(scene.app.StepUntil([&] { return unit.isCompleteAction(); }));
        scene.app.Step(60);
    }
    // No button ends the turn here. The counter has to reach 1 by itself once the four units have
    // acted and the enemies are done.
    EXPECT_TRUE(scene.app.StepUntil([] { return runningBattle.currentTurn == 1; }, 3000));
    EXPECT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    EXPECT_NE(placesOfEnemies(), before);  // the computer had its turn
    scene.app.SavePicture("battle_next_turn");
}

// Nobody acts before the banner has told whose turn it is, and everybody acts once.
TEST(BattleScene, TheComputerTakesOverWhenTheTurnHasBegun) {
    BattleScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    ControlFlow& turns = ControlFlow::instance();
    const ControlFlow::Units heroes = TroopMan::instance().GetUnitsBySide(UnitSide::OWN);
    // Reports the heroes as done in one go, which ends the player's turn without any taps.
    turns.StartRoutine(turns.UnitActionCompleted(heroes, ControlFlow::Reason::turnComplete));
    const auto isOurTurn = [] { return runningBattle.currentTurnOwner == UnitSide::OWN; };
    // The enemies' turn lies in between, so the counter is checked together with the owner. The
    // game then stands at the very start of the player's next turn, where the button for ending it
    // isn't shown yet.
    ASSERT_TRUE(scene.app.StepUntil([&] { return runningBattle.currentTurn == 1 && isOurTurn(); }, 3000));
    scene.app.Step(5);
    EXPECT_FALSE(UIComponents::instance().IsActiveSelf("BtnEndTurn"));
    // The computer is switched on while the turn is still being announced. Five frames later no
    // unit may be in control, as it has to wait for the turn to open.
    AiTurns::instance().TurnOnAI();
    scene.app.Step(5);
    EXPECT_FALSE(turns.controllingUnit());
    std::ptrdiff_t actions = 0;
    // Adds 1 for an action completed in the player's turn and 0 for one in another turn, so the
    // enemies' actions don't disturb the sum.
    turns.OnUnitActionCompleted.Add([&] { actions += isOurTurn(); });
    EXPECT_TRUE(scene.app.StepUntil([&] { return !isOurTurn() || runningBattle.isEndBattle; }, 6000));
    // The heroes were listed before the turn, but whether they live is asked now. With four heroes
    // of whom one has fallen, three actions are expected.
    EXPECT_EQ(actions, std::ranges::count_if(heroes, &UnitData::isAlive));
}

TEST(BattleScene, ShowsUnitsThatVanishAndReappear) {
    BattleScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    UnitData& unit = scene.Find(1100004);
    const auto* const sprite = unit.figure->object().Get<engine::SpriteRenderer>();
    const IntVector2 there = unit.gridPos() + IntVector2(0, -2);
    ControlFlow& turns = ControlFlow::instance();
    const engine::RoutineHandle move = turns.StartRoutine(turns.Teleport(&unit, there, 0));
    // The unit must first fade almost completely and be opaque again when the routine has ended,
    // at the new place. Comparing y is enough there, since the jump goes along y alone.
    EXPECT_TRUE(scene.app.StepUntil([&] { return sprite->color.a < 0.1f; }, 50));
    EXPECT_TRUE(scene.app.StepUntil([&] { return !move.IsRunning(); }, 50));
    EXPECT_EQ(sprite->color.a, 1);
    const engine::Vec2 place = CoordinateSystem::convertGridPosToWorldPos(there);
    EXPECT_NEAR(unit.figure->object().position().y, place.y, 0.01f);
}

TEST(BattleScene, RevivedUnitsAreShownWhole) {
    BattleScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    UnitData& lord = scene.Find(1100001);
    // Notes the name and alpha of each sprite in the figure. Comparing whole lists finds a part
    // that is missing, added, moved in the order or left half transparent after the revival.
    const auto look = [&lord] {
        std::vector<std::pair<std::string, float>> parts;  // the sprites of the figure, with their alpha
        for (const auto* const sprite : lord.figure->object().GetAllInChildren<engine::SpriteRenderer>())
            parts.emplace_back(sprite->object().name(), sprite->color.a);
        return parts;
    };
    const auto before = look();
    EXPECT_GT(before.size(), 2U) << "the figure has more parts, like a shadow and a flag";
    ControlFlow& turns = ControlFlow::instance();
    const engine::RoutineHandle death = turns.StartRoutine(turns.Die(&lord, true, false));
    EXPECT_TRUE(scene.app.StepUntil([&] { return !death.IsRunning(); }, 900));
    EXPECT_FALSE(lord.figure->object().IsActive());
    // Dying has switched the figure off. Activating the unit, not the figure, must bring it back,
    // and the 30 frames give it time to become opaque.
    lord.SetActive(true);
    scene.app.Step(30);
    EXPECT_EQ(look(), before);
}

TEST(BattleScene, AScriptLeadsTheStory) {
    // This story begins before the battle, so the test starts from a known player instead of a
    // loaded map. The player's unit, the chosen party and the map id must be in place before the
    // scene loads, because the battle is built from them.
    Scene<KnownPlayer> scene;
    scene.Take(R"({"user":{"user_id":7},"units":{"upserted":[{"srl":1,"user_id":7,"unit_id":1100001}]}})");
    SceneDataPipe::instance().PickUnit(1, 1100001, true, 0);
    SceneDataPipe::instance().battlemapID = 4000001;
    scene.app.LoadScene("BattleMap");
    for (const char* const window : {"UI Root/PopUpDialogWindowRight", "UI Root/PopUpDialogWindowLeft"}) {
        ASSERT_TRUE(scene.app.StepUntil([&] { return scene.app.stage().Find(window) != nullptr; }));
        const auto& words =
            *scene.app.Get(window + std::string("/Window/Words/LabelDialog")).Get<engine::Label>();
        scene.app.Step(30);
        // A copy is needed, as words refers to the live label, whose text the tap below changes.
        const std::string begun = words.text();
        scene.app.Tap(window);
        EXPECT_GT(words.text().size(), begun.size()) << "the first tap completes the text";
        scene.app.Step(30);
        // Skips the eight characters of "UI Root/", so the first picture is called
        // story_PopUpDialogWindowRight.
        scene.app.SavePicture(std::string("story_") + (window + 8));
        scene.app.Tap(window);
        EXPECT_TRUE(scene.app.StepUntil([&] { return !scene.app.stage().Find(window); }, 20));
    }
    ASSERT_TRUE(
        scene.app.StepUntil([&] { return scene.app.stage().Find("UI Root/MissionInfo") != nullptr; }));
    scene.app.Step(30);
    scene.app.SavePicture("story_conditions");
    scene.app.Tap("UI Root/MissionInfo");
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE, 3000));
    EXPECT_EQ(TroopMan::instance().GetUnitsBySide(UnitSide::OWN).size(), 1u);
    EXPECT_EQ(TroopMan::instance().GetUnitsBySide(UnitSide::ENEMY).size(), 4u);
    scene.app.Step(10);
    scene.app.SavePicture("battle_story");

    // A player who reads the missions again finds the battle paused or running as it was.
    runningScript.winCondition = "적장 퇴각\n적 전멸";
    // Opening the panel pauses the battle in both rounds, but closing it must restore what was
    // there before: running in the first round, paused in the second. The Resume at the end lets
    // the game run again for what follows.
    for (const bool wasPaused : {false, true}) {
        TimeController& time = TimeController::instance();
        if (wasPaused) time.Pause();
        scene.app.Tap("BtnBattleInfo");
        EXPECT_EQ(PanelMissionInfo::Show(), PanelMissionInfo::Show()) << "the panel exists once";
        scene.app.Step(30);
        EXPECT_TRUE(time.paused());
        scene.app.SavePicture("battle_missions");
        EXPECT_EQ(scene.app.Get("UI Root/MissionInfo/Terms/WinTitle").Get<engine::Label>()->text(),
                  "승리 조건 (하나만 달성하면 승리)");
        scene.app.Tap("UI Root/MissionInfo/Win");
        EXPECT_FALSE(scene.app.stage().Find("UI Root/MissionInfo"));
        EXPECT_EQ(time.paused(), wasPaused);
        time.Resume();
    }
    // The tap of a player who comes back from another application closes the pause screen, too.
    Util::InstantiateOn(scene.app.templates().Load("Prefabs/GUIPrefabs/Overlay"), nullptr);
    scene.app.Step(2);
    scene.app.stage().Tell(&engine::Component::OnApplicationPause, true);
    ASSERT_TRUE(TimeController::instance().paused());
    // The panel is opened over a game that is paused already. Closing it would by itself leave the
    // game paused, so the last check passes only if the same tap also ends the pause.
    PanelMissionInfo::Show();
    scene.app.Step(40);
    scene.app.Tap("UI Root/MissionInfo/Win");
    scene.app.Step();
    EXPECT_FALSE(TimeController::instance().paused());

    // The leader's health is set directly, outside of any blow. Reporting an own unit's action as
    // completed makes the battle go on and find out that it is won.
    TroopMan::instance().GetLeaderUnit(UnitSide::ENEMY)->userUnit().res().Set(EnumData::UnitResType::HP, 0);
    ControlFlow::instance().UnitActionCompleted(*TroopMan::instance().GetLeaderUnit(UnitSide::OWN));
    EXPECT_TRUE(scene.app.StepUntil([] { return runningBattle.isEndBattle; }, 1000)) << "the battle is won";
}

TEST(BattleScene, EnemiesBringNoResearchFromTheBattleBefore) {
    BattleScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    // A weak pointer watches the old data without keeping it alive. It expires once nothing holds
    // them any more, so the test fails if the new battle still hangs on to the former enemy.
    const std::weak_ptr<UserData> former = EnemyData::instance()->weak_from_this();
    ZorvikLoadIndicator::instance().LoadScene("BattleMap", false);
    EXPECT_TRUE(scene.app.StepUntil([&former] { return former.expired(); }));
}

TEST(BattleScene, ABattleThatCantBeLoadedRestartsTheGame) {
    // Declared before the player, so the capture is already there when the game starts and is
    // destroyed after it.
    engine::LogCapture log;
    KnownPlayer player;
    SceneDataPipe::instance().battlemapID = 1;
    ZorvikLoadIndicator::instance().LoadScene("BattleMap", false);
    const auto notice = [&] { return player.app.stage().FindComponent<PanelPopup2Buttons>(); };
    ASSERT_TRUE(player.app.StepUntil([&] { return notice() != nullptr; }));
    // The loading screen must have gone, or the notice couldn't be answered. Its one button then
    // has to lead to the scene "Restart".
    EXPECT_FALSE(player.app.stage().Find("LoadingHierarchy"));
    player.app.Step(30);
    player.app.Tap(*notice()->Part("1btn/btn"));
    EXPECT_TRUE(player.app.StepUntil([&] { return player.app.activeScene() == "Restart"; }));
    EXPECT_TRUE(log.Has("Does not set current battlemapID."));
}

TEST(BattleScene, StoriesAskAndTellThePlayer) {
    BattleScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    StoryView& view = *EventScenario::instance().view;
    int answer = -1;
    // The view and the answer are parameters, not captures, on purpose: the lambda is a temporary
    // that is gone after this statement, while the routine goes on over many frames. Captures
    // would then be read from a destroyed object, whereas parameters live in the routine itself.
    view.StartRoutine([](StoryView& view, int& answer) -> engine::Routine {
        answer = co_await view.Ask({.faceId = 1400001,
                                    .text = "어느 길로 가시겠습니까?",
                                    .choices = {"산길", "강길", "큰길"},
                                    .before = 0});
    }(view, answer));
    scene.app.Step(20);
    scene.app.SavePicture("story_choice");
    // The choices count from 0, so the second of the three gives the answer 1. The -1 set at the
    // start can't be mistaken for a choice.
    scene.app.Tap(*scene.app.Get("UI Root/PopUpSelectWindow/Choices").Child(1));
    EXPECT_TRUE(scene.app.StepUntil([&] { return answer == 1; }, 20));

    // Runs one of the view's shows, checks that its object is there after 30 frames and that it
    // has gone when the routine ends. The picture is named after what follows the last slash, as
    // in story_Battle_title, so the path must contain a slash.
    const auto shows = [&](engine::Routine show, const char* object) {
        const engine::RoutineHandle handle = view.StartRoutine(std::move(show));
        scene.app.Step(30);
        EXPECT_TRUE(scene.app.stage().Find(object)) << object;
        scene.app.SavePicture(std::string("story_") + (std::strrchr(object, '/') + 1));
        EXPECT_TRUE(scene.app.StepUntil([&] { return !handle.IsRunning(); }, 500)) << object;
        EXPECT_FALSE(scene.app.stage().Find(object)) << object;
    };
    shows(view.ShowTitle({.accident = "깃발을 들다", .place = "단하 들판", .time = "(연도미상)"}),
          "UI Root/Battle_title");
    shows(view.ShowBattleStart(), "UI Root/Battle_start");
    // Nothing taps the window of the joining unit in this test, so the script has to be in
    // automatic mode for the show to end by itself.
    runningScript.isAutoProcess = runningScript.isRunning = true;
    shows(view.ShowJoining(1100006, EnumData::UnitJoining::JOIN), "UI Root/UnitExplain");
}

// Whatever a unit shows when a script moves it, the rest of the script isn't held up.
TEST(BattleScene, ScriptsMoveActingUnits) {
    BattleScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    const UnitData& guard = scene.Find(1100004);
    const IntVector2 home = guard.gridPos();
    const std::string who = "<TargetRange>9</TargetRange><UnitID>1100004</UnitID>",
                      pose = "<Cmd ID='313'><TargetUnitInfo>" + who +
                             "</TargetUnitInfo><Action>6</Action></Cmd>",
                      blow = "<Cmd ID='508'><TargetUnitInfo1>" + who +
                             "</TargetUnitInfo1><BattleAction>6</BattleAction></Cmd>";
    // Writes a command that moves the guard by some rows from where it stands then, not from where
    // the script began. Hence walk(-2) and walk(1) together end one row from home, at -1.
    const auto walk = [&](int rows) {
        return "<Cmd ID='509'><TargetUnitInfo>" + who +
               "</TargetUnitInfo><MoveFromCurrentGrid>true</MoveFromCurrentGrid><Position X='0' Y='" +
               std::to_string(rows) + "'/></Cmd>";
    };
    EventScenario& script = EventScenario::instance();
    // Poses and blows stand directly before the walks, so the guard is still busy showing them
    // when it has to move. The script must come to its end nevertheless.
    script.main.scenes = XmlImporter::Read("<Event><Cmd ID='1'>" + pose + walk(-2) + blow + walk(1) + blow +
                                           "<Cmd ID='310'><Show>true</Show></Cmd></Cmd></Event>");
    script.Run();
    EXPECT_TRUE(scene.app.StepUntil([&] { return guard.gridPos() == home + IntVector2(0, -2); }, 200));
    EXPECT_EQ(ControlFlow::instance().controllingUnit(), &guard) << "the camera follows the guard";
    EXPECT_TRUE(scene.app.StepUntil([] { return !runningScript.isRunningMain; }, 500));
    EXPECT_EQ(guard.gridPos(), home + IntVector2(0, -1));
    EXPECT_FALSE(ControlFlow::instance().controllingUnit());
}

TEST(BattleScene, ScriptsShowPlainHitsAndNothingInAHurry) {
    BattleScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    const UnitData& guard = scene.Find(1100004);
    const engine::Object& figure = guard.figure->object();
    // Begins and ends in the middle of a tag, so that it fits two element names.
    // "<TargetUnitInfo1" before it and "1>" after it give the element for the blow, while without
    // the 1 they give the one for command 515.
    const std::string who = "><TargetRange>9</TargetRange><UnitID>1100004</UnitID></TargetUnitInfo";
    const auto play = [&](const std::string& command) {
        EventScenario::instance().main.scenes = XmlImporter::Read(
            "<Event><Cmd ID='1'>" + command + "<Cmd ID='310'><Show>true</Show></Cmd></Cmd></Event>");
        EventScenario::instance().Run();
    };
    const auto isOver = [] { return !runningScript.isRunningMain; };
    figure.Get<UnitAnimationEventHandler>()->show.isByMagic = true;  // as the guard was struck before
    // Counted before the blow, since the sparks are added to the figure as further children. The
    // mark set above, left from an earlier magical strike, mustn't keep them away.
    const int parts = figure.childCount();
    play("<Cmd ID='508'><TargetUnitInfo1" + who + "1><BattleAction>3</BattleAction></Cmd>");
    EXPECT_TRUE(scene.app.StepUntil([&] { return figure.childCount() > parts; }, 50)) << "sparks fly";
    EXPECT_TRUE(scene.app.StepUntil(isOver, 100));

    // In a hurry the command has to be over within three frames, yet its results must be the same:
    // health is lost and the poison is there.
    EventScenario::instance().SetFastForward(true);
    play("<Cmd ID='515'><TargetUnitInfo" + who + "><HP>-10</HP><MP>-1</MP><State>14</State></Cmd>");
    EXPECT_TRUE(scene.app.StepUntil(isOver, 3));
    EXPECT_LT(guard.userUnit().GetResPercentage(EnumData::UnitResType::HP), 1);
    EXPECT_TRUE(guard.HasConditions(EnumData::Conditions::POISON_ID));
}

// The battle waits for a unit's pose only until something else takes the place of that pose.
TEST(BattleScene, PosesThatAreBrokenOffHoldUpNothing) {
    BattleScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    // The cast to a reference throws if the figure is of another type, so the test can't go on
    // with a wrong one.
    auto& figure = dynamic_cast<UnitView&>(*scene.Find(1100004).figure);
    for (const char* const state : {"Cast", "WarpStart"}) {
        figure.Enqueue(state);
        scene.app.Step(2);
        ASSERT_TRUE(figure.isBusy());
        // Replaces the pose and stops the figure's tweens before either could end in the usual
        // way. A figure that waited for that end would stay busy for good; it has ten frames to
        // notice.
        figure.object().Get<HeroFigure>()->Play("Ready");
        engine::Tween::Stop(figure.object());
        EXPECT_TRUE(scene.app.StepUntil([&] { return !figure.isBusy(); }, 10)) << state;
    }
}

TEST(BattleScene, FastForwardNeedsAPassThatTheServerKnows) {
    BattleScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    const engine::Object& button = *scene.app.Get("BtnAIFast").Find("Subscription");
    EXPECT_FALSE(button.IsActive());
    // The pass is entered on the player's side alone. That is enough to show the button after the
    // update, but not to use it: after the question is confirmed and input is possible again, the
    // fast forward must still count as unpaid.
    MyUserData::instance().subScriptions->Deserialize(ParseJson(
        R"({"success":true,"packet":{"subscriptions":[{"pdID":9700022,"subsFinishTime":"2199-01-01 00:00:00"}]}})"));
    UIComponents::instance().UpdateButtonStates();
    scene.app.Step(5);
    EXPECT_TRUE(button.IsActive());
    scene.app.SavePicture("battle_pass");
    scene.app.Tap("BtnAIFast/Subscription");
    scene.app.Step(20);
    scene.app.SavePicture("battle_pass_question");
    scene.app.Tap("2btn/btn_yes");
    EXPECT_TRUE(scene.app.WaitUntil([] { return Util::GetInputState(); }));
    EXPECT_FALSE(runningBattle.used.fastforwardPaid) << "the server knows of no pass";
}
