// Tests of a battle's screens, as a player uses them.
#include <gtest/gtest.h>

#include "battle/ai/ai_manager.h"
#include "battle/effects/effect_exp.h"
#include "battle/flow/ai_turns.h"
#include "battle/flow/control_flow.h"
#include "battle/flow/unit_turn_order.h"
#include "battle/hud/show_panel_animation.h"
#include "battle/hud/turn_labels.h"
#include "battle/show/battle_camera_controller.h"
#include "battle/time_controller.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "core/back_button.h"
#include "core/battle/coordinate_system.h"
#include "core/battle/random_generater.h"
#include "core/battle/scene_data_pipe.h"
#include "engine/drawing/camera.h"
#include "player/user_options.h"
#include "support/field_battle.h"
#include "support/heroes.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/ui_components.h"
#include "ui/widgets/heroes/skill_ui.h"
#include "ui/zorvik_ui_panel.h"

namespace {

// Ends with a slash because names of buttons are appended to it as they are, to make the full path
// that Press and the stage expect.
const std::string buttons = "UI Root/BattleHud/Buttons/";

// The destructor clears the list of fixed random numbers. That list is static and outlives the
// scene, so numbers set in one test would otherwise be drawn in the next one.
struct BattleHudScene : FieldBattle {
    ~BattleHudScene() { RandomGenerater::ClearList(); }
    // Both conditions must hold in the same frame: the status alone isn't enough while the player
    // isn't in control. It returns false once the frames are used up, so callers wrap it in
    // ASSERT_TRUE, as the steps after it would tap a battle that isn't ready.
    bool WaitFor(ControlStatus status, int frames = 1500) {
        return app.StepUntil(
            [&] { return runningBattle.controlStatus == status && runningBattle.isUserMode(); }, frames);
    }
    // Takes a full path from the root of the UI. The 20 frames after the tap give whatever it
    // opens or closes time to do so before the next check; code that must look sooner calls
    // app.Tap itself.
    void Press(const std::string& path) {
        app.Tap(path);
        app.Step(20);
    }
    // Takes the name by which UIComponents knows the element, not a path as Press does. An element
    // under a hidden parent counts as hidden too.
    static bool IsShown(const char* name) { return UIComponents::instance().IsActiveInHierarchy(name); }
};

}  // namespace

TEST(BattleHud, SkillsAreChosenFromTheirList) {
    BattleHudScene scene;
    EXPECT_TRUE(
        scene.app.StepUntil([&] { return scene.app.stage().Find("UI Root/PlayerTurn") != nullptr; }, 1500));
    scene.app.Step(15);
    scene.app.SavePicture("hud_turn");
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    scene.app.Step(10);
    scene.app.SavePicture("hud_idle");
    EXPECT_TRUE(scene.IsShown("BtnEndTurn"));
    // Nobody is selected yet, so there is no unit whose skills the button could list.
    EXPECT_FALSE(scene.IsShown("BtnArtifice"));

    UnitData& lord = *TroopMan::instance().GetUnitID2Units(1100001).at(0);
    // The lord needs a level at which he has skills. The assertion below stops the test if he has
    // none, because the list would then hold nothing to use.
    lord.userUnit().SetLevel(30);
    lord.userUnit().SetStat(true);
    ASSERT_FALSE(lord.userUnit().skillArr().empty());
    // The unit is set before the status, so that whatever reacts to SELECT_UNIT already finds whom
    // it is about. The other tests that select a unit by code keep this order.
    ControlFlow::instance().SetControllingUnit(&lord);
    ControlFlow::instance().SetControlStatus(ControlStatus::SELECT_UNIT);
    scene.app.Step(10);
    scene.app.SavePicture("hud_selected");
    UIComponents::instance().Item("Hero2Info")->Get<ZorvikUIPanel>()->ShowPanel();
    scene.app.Step(20);
    scene.app.SavePicture("hud_leader");
    scene.Press("UI Root/Hero2Info/Close");
    EXPECT_FALSE(scene.IsShown("Hero2Info"));
    scene.Press(buttons + "BtnArtifice");
    EXPECT_TRUE(scene.IsShown("SkillList"));
    scene.app.SavePicture("hud_skills");
    // No entry is tapped first, so the list has to open with a skill already chosen.
    scene.Press("UI Root/SkillList/DescArea/BtnUseSkill");
    scene.app.SavePicture("hud_target");
    EXPECT_FALSE(scene.IsShown("SkillList"));
    // The skill must still be remembered after its list has closed, since the target is picked
    // afterwards.
    EXPECT_NE(runningBattle.controlSkillId, 0);
    scene.Press(buttons + "BtnCancel");  // the list of skills comes back
    EXPECT_TRUE(scene.IsShown("SkillList"));
}

TEST(BattleHud, EachUnitRepeatsItsOwnLastSkill) {
    BattleHudScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    // Selects a unit as if it had last used the skill at the given place in its list, and returns
    // that skill's id. The skill is written before the selection, because the button takes it over
    // when the unit is selected. Level 30 must give at least two skills, or at() throws for the
    // second call.
    const auto select = [](int unitId, std::size_t skill) {
        UnitData& unit = *TroopMan::instance().GetUnitID2Units(unitId).at(0);
        unit.userUnit().SetLevel(30);
        unit.lastUsedSkillId = unit.userUnit().skillArr().at(skill);
        Turns().SetControllingUnit(&unit);
        Turns().SetControlStatus(ControlStatus::SELECT_UNIT);
        return unit.lastUsedSkillId;
    };
    const int first = select(1100001, 0);
    scene.app.Step(2);
    ASSERT_TRUE(scene.IsShown("QuickArtifice"));
    // A reference, so both checks look at the same icon: the second selection has to update it
    // rather than put another in its place.
    const auto& icon = *scene.app.Get(buttons + "QuickArtifice").GetInChildren<SkillUI>(true);
    EXPECT_EQ(icon.skillId(), first);
    // The unit is the same as before and only its last skill differs, so the icon may not skip the
    // update because the unit hasn't changed. No frame is stepped before the check either: the
    // icon must follow within the call.
    const int second = select(1100001, 1);
    EXPECT_EQ(icon.skillId(), second);
}

TEST(BattleHud, TheComputerHurriesAndLeadsUntilThePlayerTakesCommand) {
    BattleHudScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    scene.Press(buttons + "BtnAIFast");  // a popup asks for the price
    scene.Press("UI Root/Common_popup_btn2/Bg/2btn/btn_cancel");
    scene.Press(buttons + "BtnAICancel");
    // Counts the frames in which the button is missing, as each check adds 0 or 1. Looking only at
    // the end would overlook a button that vanishes for a moment between two units.
    int framesWithoutButton = 0;
    EXPECT_TRUE(scene.app.StepUntil(
        [&] {
            framesWithoutButton += !scene.IsShown("BtnAICancel");
            return runningBattle.currentTurnOwner == Zorvik::UnitSide::ENEMY;
        },
        3000));
    EXPECT_EQ(framesWithoutButton, 0);
    // This press comes during the enemy's turn, so the player must be able to take command back
    // then too. Command changes hands only after the popup is answered with yes.
    scene.Press(buttons + "BtnAICancel");
    scene.Press("UI Root/Common_popup_btn2/Bg/2btn/btn_yes");
    EXPECT_FALSE(runningBattle.isEntrust());
}

TEST(BattleHud, TheTurnEndsAndTheBattleIsGivenUp) {
    BattleHudScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    scene.Press(buttons + "BtnEndTurn");
    scene.app.SavePicture("hud_end_turn");
    scene.Press("UI Root/PanelPopupEndTurn/Bg/4btn/btn_4");
    EXPECT_TRUE(scene.app.StepUntil([] { return runningBattle.currentTurn == 1; }, 3000));
    // The turn counter can move on before the player is in control again, so the retreat waits for
    // IDLE as well.
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));

    scene.Press(buttons + "BtnRetreat");
    scene.app.SavePicture("hud_retreat");
    scene.Press("UI Root/Common_popup_btn2/Bg/2btn/btn_yes");
    scene.app.SavePicture("hud_lost");
    // The panel's name says victory, but it is shown after a defeat too; the result kept in
    // SceneDataPipe tells which it was.
    EXPECT_TRUE(scene.IsShown("VictoryPanel"));
    EXPECT_EQ(SceneDataPipe::instance().lastBattleResult, EnumData::BattleResult::LOSE);
}

TEST(BattleHud, GroundAndUnitsAreExplained) {
    BattleHudScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    scene.Press(buttons + "BtnMapInfo");
    scene.app.SavePicture("hud_ground");
    EXPECT_TRUE(scene.IsShown("TileInfo"));
    EXPECT_FALSE(scene.IsShown("BtnEndTurn"));
    scene.Press("UI Root/TileInfo/BtnList");
    EXPECT_FALSE(scene.app.Get("UI Root/TileInfo").Find("List")->IsActive());
    // The back key closes what is open, and lets go of who is selected, before it pauses the battle.
    scene.app.PressKey(engine::Key::Escape);
    scene.app.Step(20);
    EXPECT_FALSE(scene.IsShown("TileInfo"));
    EXPECT_TRUE(scene.IsShown("BtnEndTurn"));

    UnitData& lord = *TroopMan::instance().GetUnitID2Units(1100001).at(0);
    lord.userUnit().WeaknessInfo.Setup(1, 0);  // only bosses have a weakness
    // The lord's own passive is added again with the same id and value but another origin, and
    // then a different passive follows. That makes three entries of two kinds: two signs beside
    // the unit, three rows in the popup.
    const SpActionBase& own = *lord.userUnit().spActions().at(0);
    lord.userUnit().AddSpAction(own.overridedId(), own.rawSpActionValue(), SpActionBase::Origin::Relation);
    constexpr int attackRange = 2200002, shortShot = 3;
    lord.userUnit().AddSpAction(attackRange, shortShot, SpActionBase::Origin::Relation);
    ControlFlow::instance().SetControllingUnit(&lord);
    ControlFlow::instance().SetControlStatus(ControlStatus::SELECT_UNIT);
    scene.app.Step(20);
    scene.app.SavePicture("hud_unit");
    EXPECT_NE(scene.app.stage().Find(buttons + "UnitInfo/Weakness"), nullptr);
    scene.Press(buttons + "UnitInfo");
    scene.app.SavePicture("hud_abilities");
    // A passive that comes from two sides has one sign, but the popup tells both.
    EXPECT_EQ(scene.app.Get(buttons + "UnitInfo/States").childCount(), 2);
    const engine::Object& states = scene.app.Get("UI Root/UnitAbilityPopup/States/Scroll View/Grid");
    ASSERT_EQ(states.childCount(), 3);
    // Rows follow the order in which the passives were added, so the third row is the attack range
    // with value 3.
    EXPECT_EQ(states.Child(2)->Find("Name")->Get<engine::Label>()->text(), "근거리 사격");
    // The first press closes the popup and the second lets go of the lord. A press too many would
    // pause the battle, which the last check rules out.
    for (int i = 0; i < 2; ++i) {
        scene.app.PressKey(engine::Key::Escape);
        scene.app.Step(20);
    }
    EXPECT_EQ(scene.app.stage().Find("UI Root/UnitAbilityPopup"), nullptr);
    EXPECT_EQ(runningBattle.controlStatus, ControlStatus::IDLE);
    EXPECT_FALSE(TimeController::instance().paused());
}

TEST(BattleHud, FightersAreShownUntilTheirFightIsOver) {
    BattleHudScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    // The option is shared by the whole program, so the test sets the value it needs instead of
    // relying on what was there.
    UserOptions::instance().panelSimple = false;
    UnitData& lord = *TroopMan::instance().GetUnitID2Units(1100001).at(0);
    UnitData& bandit = *TroopMan::instance().GetUnitID2Units(1100201).at(0);
    // Fixes the random draw, so that the course of the fight doesn't depend on chance. The scene's
    // destructor takes the number away again.
    RandomGenerater::SetRandomList(std::array{50000});
    ControlFlow::instance().SetControllingUnit(&lord);
    ControlFlow::instance().Attack(lord, bandit, EnumData::AttackType::normalAttack, false);
    // The battle was IDLE before the attack, so the panel must be seen first; otherwise the wait
    // for IDLE below could succeed before the fight has begun.
    EXPECT_TRUE(scene.app.StepUntil([&] { return scene.IsShown("AttackStatusRight"); }, 300));
    scene.app.Step(12);
    scene.app.SavePicture("hud_fight");
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    EXPECT_FALSE(scene.IsShown("AttackStatusLeft"));
}

TEST(BattleHud, AnActionIsTakenBack) {
    BattleHudScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    scene.Press(buttons + "BtnTroopInfo");
    scene.app.SavePicture("hud_troops");
    EXPECT_TRUE(scene.IsShown("OwnTroopPanel"));
    scene.app.PressKey(engine::Key::Escape);
    scene.app.Step(20);
    EXPECT_FALSE(scene.IsShown("OwnTroopPanel"));
    EXPECT_FALSE(TimeController::instance().paused());

    UnitData& lord = *TroopMan::instance().GetUnitID2Units(1100001).at(0);
    ControlFlow::instance().SetControllingUnit(&lord);
    ControlFlow::instance().SetControlStatus(ControlStatus::SELECT_UNIT);
    scene.app.Step(10);
    scene.Press(buttons + "BtnConfirm");
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    EXPECT_TRUE(lord.isCompleteAction());
    scene.Press(buttons + "BtnUndo1Action");
    scene.app.SavePicture("hud_undo");
    EXPECT_FALSE(lord.isCompleteAction());  // the undo shows the lord before his action
    // Opening the panel only previews the undo, and closing it puts the finished action back. The
    // lord's flag therefore goes from true to false and to true again without anything being paid.
    scene.app.Get("UI Root/TurnUnDo1ActionPanel").Get<ZorvikUIPanel>()->ClosePanel();
    EXPECT_TRUE(lord.isCompleteAction()) << "the player hasn't paid for the undo";
    scene.Press(buttons + "BtnUndo1Action");
    // The Return key stands for the panel's confirming button, but it leads to the question about
    // the price and doesn't undo anything yet.
    scene.app.PressKey(engine::Key::Return);
    scene.app.Step(20);
    EXPECT_TRUE(scene.app.stage().FindComponent<PanelPopup2Buttons>()) << "the price is asked for";
    for (int i = 0; i < 2; ++i) {  // leaves the question, then the panel
        scene.app.PressKey(engine::Key::Escape);
        scene.app.Step(20);
    }
    EXPECT_TRUE(lord.isCompleteAction());
    EXPECT_TRUE(scene.IsShown("BtnEndTurn"));
}

TEST(BattleHud, TheOrderOfUnitsFollowsTheTurns) {
    BattleHudScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    EXPECT_FALSE(scene.IsShown("UnitOrderPanel"));  // sides take turns here
    // A reference to the list the panel shows, so the changes below reach the real order. It is
    // filled by hand, as this battle has no order of units.
    UnitTurnOrder::Units& order = UnitTurns().unitTurnOrder;
    for (const int unitId : {1100001, 1100201, 1100004, 1100202})
        order.push_back(TroopMan::instance().GetUnitID2Units(unitId).at(0));
    order.push_back(nullptr);  // a pair that has nobody left
    UIComponents::instance().SetVisible("UnitOrderPanel", true);
    scene.app.Step(2);
    scene.app.SavePicture("hud_order");
    scene.Press(buttons + "UnitOrderPanel/Title");
    const engine::Object& cards = *scene.app.stage().Find(buttons + "UnitOrderPanel/Order");
    // Five entries were added, but the empty one gets no card.
    ASSERT_EQ(cards.childCount(), 4);

    // The cards of slower units go behind.
    const engine::Object& first = *cards.Child(0);
    const float place = first.localPosition().x;
    // Units 1100001 and 1100004 change places, so the first card has to travel two places back, to
    // a larger x.
    std::swap(order[0], order[2]);
    // Changing the list tells nobody; the panel learns of the new order through this event.
    UnitTurns().OnUpdatedUnitTurnOrder.Raise();
    scene.app.Step(2);
    scene.app.Tap(buttons + "UnitOrderPanel/ToggleButton");  // waits until the cards lie in their places
    EXPECT_GT(first.localPosition().x, place);
    EXPECT_TRUE(scene.app.StepUntil([&] { return first.localPosition().x > place + 100; }, 60));
    scene.app.Step(20);
    scene.app.SavePicture("hud_order_compact");
    EXPECT_EQ(cards.childCount(), 4);
}

// The developers' window keeps its place and its switches, and lets the computer act unit by unit.
TEST(BattleHud, DevelopersHaveAWindowOfSwitches) {
    BattleHudScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    const std::string window = "UI Root/DebugSetting/Window/";
    const engine::Object& shown = *scene.app.stage().Find("UI Root/DebugSetting")->Find("Window");
    EXPECT_FALSE(shown.IsActive());
    scene.app.PressKey(engine::Key::F12);
    scene.app.Step(2);
    for (const char* const each : {"TileBorder", "GridPos", "EventInfo", "Unreachable", "StepByStepAI"})
        scene.Press(window + each);
    scene.app.SavePicture("debug_setting");
    EXPECT_TRUE(nAI::AiManager::isStepByStep);

    // Counts the player's units that have finished their action; the member function itself serves
    // as the condition.
    const auto hasActed = [] {
        const auto& units = TroopMan::instance().GetUnitsBySide(Zorvik::UnitSide::OWN);
        return std::ranges::count_if(units, &UnitData::isCompleteAction);
    };
    AiTurns::instance().TurnOnAIAtMyTurn();
    // With the switch on, the computer must wait for the Step button however many frames pass.
    scene.app.Step(90);
    EXPECT_EQ(hasActed(), 0);
    scene.Press(window + "Step");
    EXPECT_TRUE(scene.app.WaitUntil([&] { return hasActed() == 1; }))
        << "the computer thinks as long as it takes";
    // More frames without another press show that one press lets a single unit act, not the whole
    // side.
    scene.app.Step(60);
    EXPECT_EQ(hasActed(), 1);
    // The switch is a static value that outlives this scene, so it is turned off again for the
    // tests that follow.
    scene.Press(window + "StepByStepAI");
    EXPECT_FALSE(nAI::AiManager::isStepByStep);
    scene.app.PressKey(engine::Key::F12);
    scene.app.Step(2);
    EXPECT_FALSE(shown.IsActive());
}

TEST(BattleHud, ItemsAreChosenFromTheirList) {
    BattleHudScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    scene.Take(R"({"items":{"upserted":[{"srl":1,"item_id":3000397,"amount":3}]}})");
    ControlFlow::instance().SetControllingUnit(TroopMan::instance().GetUnitID2Units(1100001).at(0));
    ControlFlow::instance().SetControlStatus(ControlStatus::SELECT_UNIT);
    scene.app.Step(10);
    scene.Press(buttons + "BtnUseItem");
    scene.app.SavePicture("hud_items");
    scene.Press("UI Root/ItemList/DescArea/BtnUseItem");
    EXPECT_EQ(runningBattle.controlItemId, 3000397);
    EXPECT_EQ(runningBattle.controlStatus, ControlStatus::USEITEM);
    EXPECT_FALSE(scene.IsShown("ItemList"));

    // A unit can drink the potion itself when no friend is at hand.
    UnitData& unit = *ControlFlow::instance().controllingUnit();
    // With 1 HP left the unit is hurt, so the potion has something to restore.
    unit.userUnit().res().Set(EnumData::UnitResType::HP, 1);
    // The target is a tile and not a button, so its grid position is turned into a place in the
    // world and then into one on the screen.
    scene.app.Tap(
        engine::Camera::Main()->WorldToScreen(CoordinateSystem::convertGridPosToWorldPos(unit.gridPos())));
    EXPECT_TRUE(scene.app.StepUntil([&] { return unit.isCompleteAction(); }, 500));
}

TEST(BattleHud, TheMapIsSeenAsAWhole) {
    BattleHudScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    scene.Press(buttons + "RightColumn/BtnGridShow");
    EXPECT_NE(scene.app.stage().Find("BattleMapGrid"), nullptr);
    scene.Press(buttons + "Weather");
    scene.app.SavePicture("hud_weather");
    scene.Press(buttons + "Weather");
    // A copy, taken before the map is opened. The later check needs the camera to stand away from
    // the middle of the map at this moment.
    const engine::Vec2 before = engine::Camera::Main()->object().position().xy();
    scene.Press(buttons + "MiniMapBtnPanel");
    ASSERT_TRUE(scene.IsShown("MiniMapPanel"));
    scene.app.SavePicture("hud_minimap");
    scene.app.Tap("UI Root/MiniMapPanel/MiniMapTexture");  // the middle of the map
    scene.app.Step(2);
    EXPECT_NE(engine::Camera::Main()->object().position().xy(), before);
    scene.Press("UI Root/MiniMapPanel/Close");
    EXPECT_FALSE(scene.IsShown("MiniMapPanel"));
}

// A player who does nothing for a while is led to a unit that can still act.
TEST(BattleHud, HesitantPlayersAreLedToAUnit) {
    BattleHudScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    const UnitData& first = *TroopMan::instance().GetUnitID2Units(1100001).at(0);
    auto* const camera = BattleCameraController::Main();
    // Sends the camera far away from the unit, so that arriving there can only come from being
    // led.
    camera->MoveCamera({-100, -100});
    const engine::Vec2 unit = first.figure->object().position().xy();
    // Measures to the nearest place the camera may take, not to the unit itself. Near the edge of
    // the map the camera can't centre on a unit, and the distance would never reach zero.
    const auto distance = [&] {
        return (camera->object().position().xy() - camera->ClampPosition(unit)).Length();
    };
    scene.app.Step(300);
    ASSERT_GT(distance(), 0.5f) << "all units are flickering";
    // As long as units flicker the player isn't led anywhere, which the 300 frames above have
    // shown. Only from here on can the camera set off.
    ControlFlow::instance().StopAllUnitFlickering();
    EXPECT_TRUE(scene.app.StepUntil([&] { return distance() < 0.01f; }, 400));
}

TEST(BattleHud, LevelsAreCelebrated) {
    BattleHudScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    UnitData& lord = *TroopMan::instance().GetUnitID2Units(1100001).at(0);
    // Waits for a notice, then taps it away and checks that it has gone. Notices come one after
    // another, so each must be dismissed before the next is awaited.
    const auto isSeen = [&](const char* notice) {
        EXPECT_TRUE(scene.app.StepUntil([&] { return scene.IsShown(notice); }, 300)) << notice;
        scene.app.Step(20);
        scene.app.SavePicture(std::string("hud_") + notice);
        scene.app.Tap(std::string("UI Root/") + notice);
        scene.app.Step(5);
        EXPECT_FALSE(scene.IsShown(notice)) << notice;
    };
    // Only starts the effect and returns at once; the frames that isSeen steps carry it out. The
    // routine takes over the shared pointer, which keeps the effect alive until then.
    const auto gains = [&](std::shared_ptr<EffectExp> effect) {
        ControlFlow::instance().StartRoutine(ControlFlow::instance().Carry(std::move(effect)));
    };
    // The next level, 15, brings a new skill, so a single level up must show both notices. The
    // experience given is what level 14 needs, and is read after the level is set.
    constexpr int beforeSkill = 14;
    lord.userUnit().SetLevel(beforeSkill);
    gains(std::make_shared<EffectUnitExpBySpAction>(lord, lord.userUnit().needExp()));
    isSeen("UnitLevelup");
    isSeen("GetSkill");
    ASSERT_TRUE(lord.userUnit().weaponItem());
    gains(std::make_shared<EffectWeaponExpBySpAction>(lord, lord.userUnit().weaponItem()->needExp()));
    isSeen("ItemLevelup_1");
}

TEST(BattleHud, ExperienceRunsThroughLevels) {
    const KnownPlayer player{
        {"LevelExps", Heroes::Sheet("id:int unitNeedEXP:int unitExpSum:int\n1 100 0\n2 150 100\n3 -1 250")}};
    // Level 1 needs 100, so the first move fills the gauge from 80 to 100. The second starts at 0
    // and ends at 130 - 100 = 30, on a gauge that reaches to level 2's 150.
    const auto moves = GaugeMoves::ThroughLevels(80, 130, 1, 2);
    ASSERT_EQ(moves.size(), 2u);
    EXPECT_EQ(std::tie(moves[0].from, moves[0].to, moves[0].max), std::make_tuple(80, 100, 100));
    EXPECT_EQ(std::tie(moves[1].from, moves[1].to, moves[1].max), std::make_tuple(0, 30, 150));
}

TEST(BattleHud, BrawlsTellHowFierceTheyAre) {
    const KnownPlayer player;
    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Competition_Brawl);
    // Each row holds a turn, then a piece of its description and a piece of its info. The pieces
    // need only occur somewhere in the built text, so the wording around them is free.
    const std::pair<int, std::pair<const char*, const char*>> turns[] = {
        {1, {"3", ""}},    {3, {"1", "00FFFF"}}, {4, {"1", "20%"}},
        {8, {"3", "40%"}}, {10, {"1", "선제"}},  {11, {"2", "이동력"}}};
    for (const auto& [turn, texts] : turns) {
        EXPECT_NE(GetBrawlTurnDesc(turn).Build(false).find(texts.first), std::string::npos) << turn;
        EXPECT_NE(GetBrawlTurnInfo(turn).Build(false).find(texts.second), std::string::npos) << turn;
    }
    // Turn 4 had a description in the brawl, so only the change of mode can have emptied it.
    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Scenario);
    EXPECT_TRUE(GetBrawlTurnDesc(4).IsEmpty());
}
