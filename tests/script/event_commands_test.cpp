/*
 * Plays event scripts, written as XML commands, in a Story and checks what they do to units, map
 * objects, the screen and the script itself. A test joins commands into scenes, plays them and
 * steps the app until the script has ended or a mark appears. Marks show how far the script came:
 * "12" means that Mark(1) and then Mark(2) were reached. Several tests also take the recorded
 * actions back, last one first, and compare the state with the one before. A few only read the
 * scenes or the saved progress.
 */
#include <gtest/gtest.h>

#include "battle/field/battle_map_object.h"
#include "battle/field/map_loader.h"
#include "battle/time_controller.h"
#include "engine/device/preferences.h"
#include "engine/widgets/label.h"
#include "engine/widgets/sprite.h"
#include "script/commands/battle_settings.h"
#include "story.h"
#include "ui/popups/panel_popup_4buttons.h"

using EnumData::UnitResType;

// Builds the part of a command that names its unit. The nick goes into the XML as it is, so it
// can't hold markup characters.
static std::string Target(const std::string& nick, int sides = 15) {
    return "<TargetUnitInfo><ForceFlags>" + std::to_string(sides) + "</ForceFlags><Nick>" + nick +
           "</Nick></TargetUnitInfo>";
}

TEST(EventCommands, ChangeUnits) {
    const std::string thief = Target("thief");
    // The position in command 509 is absolute unless MoveFromCurrentGrid is set: then (2, 1) is
    // added to the thief's (4, 2), which gives (6, 3). Command 518 leaves the unit with no hit
    // points and gone, and 519 after it brings the unit back with all of them on the new tile.
    const struct {
        std::string commands, state;
    } cases[] = {
        {Cmd(515, thief + "<HP>-50</HP><UsePercent>true</UsePercent><State>30</State><Changing>3</Changing>"),
         "(4, 2) 50% front"},
        {Cmd(515,
             thief + "<HP>-100</HP><UsePercent>true</UsePercent><State>30</State><Changing>3</Changing>"),
         "(4, 2) 0% front gone"},
        {Cmd(509, thief + "<Waiting>true</Waiting><MoveFromCurrentGrid>true</MoveFromCurrentGrid><Position "
                          "X=\"2\" Y=\"1\"/>"),
         "(6, 3) 100% back"},
        // A unit stands on the wanted tile, so the thief goes beside it.
        {Cmd(509, thief + "<Waiting>true</Waiting><Position X=\"1\" Y=\"1\"/><Direction>1</Direction>"),
         "(1, 2) 100% right"},
        {Cmd(507,
             "<TargetUnitInfo1><Nick>a</Nick></TargetUnitInfo1><TargetUnitInfo2><ForceFlags>4</"
             "ForceFlags><Nick>thief</Nick></TargetUnitInfo2>"),
         "(4, 2) 100% left"},
        {Cmd(518, thief + "<notCheckMission>true</notCheckMission>"), "(4, 2) 0% front gone"},
        {Cmd(518, thief) + Cmd(519, thief + "<Position X=\"7\" Y=\"7\"/><Direction>4</Direction>"),
         "(7, 7) 100% front"},
        {Cmd(530, "<EntryPos X=\"4\" Y=\"2\"/><ExitPos X=\"7\" Y=\"7\"/>"), "(7, 7) 100% front"},
        {Cmd(523, thief + "<UnitSide>1</UnitSide>"), "(4, 2) 100% front ally"},
    };
    for (const auto& [commands, state] : cases) {
        SCOPED_TRACE(commands);
        // A new story for each case, so that each begins with the thief at (4, 2), unhurt and on
        // the enemy's side.
        Story story;
        story.Add("a", {1, 1});
        UnitData& unit = story.Add("thief", {4, 2}, Zorvik::UnitSide::ENEMY);
        story.Play(Cmd(1, commands));
        // ASSERT leaves the whole test, so a script that never ends also keeps the cases after it
        // from running.
        ASSERT_TRUE(story.app.StepUntil([] { return !runningScript.isRunningMain; }));
        const UserUnit& hero = unit.userUnit();
        // Multiplies before dividing, as these are integers: 550 of 1100 gives 50, while dividing
        // first would give 0. The words "gone" and "ally" appear only where they apply, so the
        // other cases also check that the unit is active and no ally.
        EXPECT_EQ(unit.gridPos().ToString() + ' ' +
                      std::to_string(hero.res()[UnitResType::HP] * 100 / hero.maxRes()[UnitResType::HP]) +
                      "% " + EnumName(unit.faceDirection) + (unit.isActive() ? "" : " gone") +
                      (unit.unitSide() == Zorvik::UnitSide::ALLY ? " ally" : ""),
                  state);
    }
}

// Both units go farther than a turn allows, and into each other's place; an undo takes all of it back.
TEST(EventCommands, LeadUnitsOfTheArenaBackToTheirPlaces) {
    Story story;
    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Arena);
    constexpr IntVector2 left(0, 0), right(9, 7);
    UnitData &a = story.Add("a", left), &b = story.Add("b", right);
    // Notes the tile where a unit began, which is where the command leads it, whatever tile it
    // stands on now.
    const auto begins = [](UnitData& unit, IntVector2 at) {
        using enum UnitData::SpecificCount;
        unit.specificCounts[static_cast<std::size_t>(StartPosX)] = at.x;
        unit.specificCounts[static_cast<std::size_t>(StartPosY)] = at.y;
    };
    // Crossed on purpose: each unit's goal is the tile on which the other one stands.
    begins(a, right);
    begins(b, left);
    story.Play(Cmd(1, Cmd(542, "<TargetUnitInfo><TargetRange>3</TargetRange></TargetUnitInfo>") + menuOn) +
               Cmd(1));
    ASSERT_TRUE(story.app.StepUntil([] { return !runningScript.isRunningMain; }));
    EXPECT_EQ(a.gridPos(), right);
    EXPECT_EQ(b.gridPos(), left);
    const BattleRecorder::Manager::Replay replay;
    // The last action goes first, since each one was recorded on top of what those before it had
    // done.
    for (const auto& action : replay.history.curTurn()->actions | std::views::reverse) action->_Revert();
    EXPECT_EQ(a.gridPos(), left);
    EXPECT_EQ(b.gridPos(), right);
}

TEST(EventCommands, PutThingsOnTheMap) {
    Story story;
    // Must be the same number as the ObjectID in the command below.
    constexpr int fence = 4300020;
    story.Play(Cmd(1, Cmd(505, "<ObjectID>4300020</ObjectID><Position X=\"5\" Y=\"5\"/>") + menuOn) + Cmd(1));
    const BattleMapObject* const object = GeoMan::instance().GetMapObjectByGridPos(fence, {5, 5});
    ASSERT_TRUE(object && object->isActive());
    const BattleRecorder::Manager::Replay replay;
    const auto& done = replay.history.curTurn()->actions;
    for (const auto& action : done | std::views::reverse) action->_Revert();
    EXPECT_FALSE(object->isActive());
    // Applied in the order of recording, the opposite of the way back.
    for (const auto& action : done) action->_Apply();
    EXPECT_TRUE(object->isActive());
    // Taking the action back only switches the object off, and applying it again switches on the
    // same one. The pointer from above stays good for that reason, and no second fence appears.
    EXPECT_EQ(GeoMan::instance().mapObjects().size(), 1u);
}

// No unit acts meanwhile, and the next line may speak of the gate's fall.
TEST(EventCommands, BreakGates) {
    Story story;
    UnitData& unit = story.Add("gate", {4, 2}, Zorvik::UnitSide::ENEMY);
    BattleMapObject& gate = GeoMan::instance().CreateNewMapObject({.id = 4300010, .pivotPos = {4, 2}});
    // The gate stands on its unit's tile and follows that unit's hit points. The link is set
    // before the checkers are updated, so that they find the unit.
    gate.unitData = &unit;
    gate.UpdateConditionCheckers();
    // Plays one command to its end and returns the gate's state. EXPECT is used because ASSERT
    // can't stand in a function that returns a value.
    const auto stateAfter = [&](const std::string& command) {
        story.Play(Cmd(1, command + menuOn) + Cmd(1));
        EXPECT_TRUE(story.app.StepUntil([] { return !runningScript.isRunningMain; }));
        return gate.currentState();
    };
    // Each blow takes 60 percent of all hit points. The first leaves 40 and the gate in state 2;
    // the second is more than what is left, so the gate reaches state 3 and is switched off.
    const std::string damage = Target("gate") + "<HP>-60</HP><UsePercent>true</UsePercent>";
    EXPECT_EQ(stateAfter(Cmd(537, damage)), 2);
    EXPECT_EQ(stateAfter(Cmd(537, damage)), 3);
    EXPECT_FALSE(gate.isActive());
}

// A scene with the script's menu on is played again and again: each run is taken back by itself.
TEST(EventCommands, TakeBackEachOfTheirRuns) {
    Story story;
    const UnitData& thief = story.Add("thief", {4, 2}, Zorvik::UnitSide::ENEMY);
    runningBattle.originalTurnLimitation = 10;
    // Command 806 wipes the marks, so each run ends with "2" alone, however many runs there were.
    // The commands differ in what repeating does: 614 adds 3 turns each time and 534 adds one more
    // area, while 335 and 535 set a value that stays the same.
    story.Play(Cmd(1, menuOn) +
               Cmd(1, Cmd(614, "<Param>3</Param><Sign>1</Sign>") +
                          Cmd(335, Target("thief") + "<UnitId>2</UnitId>") + Mark(1) + Cmd(806) + Mark(2) +
                          Cmd(535, Target("thief") + "<Score>60</Score>") +
                          Cmd(534, Target("thief") + "<AreaBonusAIPoint>5</AreaBonusAIPoint>")));
    // Puts all that the commands change into one line, so that a single comparison shows whether
    // anything was left over.
    const auto state = [&] {
        return std::to_string(runningBattle.originalTurnLimitation) + " look " +
               std::to_string(thief.userUnit().lookUnitID) + " as " + std::to_string(thief.look().unitId) +
               " wanted " + std::to_string(thief.aiOrders.targetedScore) + " areas " +
               std::to_string(thief.aiOrders.bonuses.size()) + " marks " + story.Marks();
    };
    // ASSERT only leaves this lambda here, so the test goes on after a failed wait.
    const auto wait = [&] { ASSERT_TRUE(story.app.StepUntil([] { return !runningScript.isRunningMain; })); };
    wait();
    // Actions below this index belong to the first run, those from it on to the later two.
    const std::size_t first = BattleRecorder::Manager::history.curTurn()->actions.size();
    const std::string once = state();
    EXPECT_EQ(once, "13 look 2 as 2 wanted 60 areas 1 marks 2");
    for (int i = 0; i < 2; ++i) {
        story.Script().Run();
        wait();
    }
    // Three runs in all: 10 + 3 * 3 = 19 turns and three areas.
    EXPECT_EQ(state(), "19 look 2 as 2 wanted 60 areas 3 marks 2");
    const BattleRecorder::Manager::Replay replay;
    const auto& done = replay.history.curTurn()->actions;
    // Goes from the last action down to index first and stops there. The index is compared before
    // it is lowered, so it can't wrap below zero, which matters for the loop that ends at 0.
    for (std::size_t i = done.size(); i-- > first;) done[i]->_Revert();
    EXPECT_EQ(state(), once);
    for (std::size_t i = first; i-- > 0;) done[i]->_Revert();
    EXPECT_EQ(state(), "10 look 0 as 1 wanted 0 areas 0 marks ");
}

// The fire burns already when it is lit again, so taking back the second run leaves it.
TEST(EventCommands, LightAFireOnce) {
    Story story;
    const std::string fire = Cmd(504, "<Position X=\"5\" Y=\"5\"/>");
    // Both commands light the same tile within one run, and each leaves its own entry in the
    // history.
    story.Play(Cmd(1, fire + fire + menuOn) + Cmd(1));
    // The command names no object, so the number of the fire is given here.
    const BattleMapObject* const object = GeoMan::instance().GetMapObjectByGridPos(4300165, {5, 5});
    ASSERT_TRUE(object && object->isActive());
    const BattleRecorder::Manager::Replay replay;
    const auto& done = replay.history.curTurn()->actions;
    // Stops before index 0 and so leaves only the first lighting in place.
    for (std::size_t i = done.size(); i-- > 1;) done[i]->_Revert();
    EXPECT_TRUE(object->isActive());
    // Done twice, to show that the action can be taken back and applied again as often as wanted.
    for (int i = 0; i < 2; ++i) {
        done[0]->_Revert();
        EXPECT_FALSE(object->isActive());
        done[0]->_Apply();
        EXPECT_TRUE(object->isActive());
    }
}

TEST(EventCommands, ShowTextsThatNobodySpeaks) {
    Story story;
    story.app.MakeUIRoot();
    story.Script();
    runningScript.isAutoProcess = false;  // the player reads at leisure
    const std::string box = "UI Root/UnderDescript";
    story.Play(Cmd(1, Cmd(320, "<UnitID>1</UnitID><Position X=\"120\" Y=\"90\"/>") +
                          Cmd(319, "<Description>들판에 아침이 온다.</Description>") +
                          Cmd(319,
                              "<Description>멀리서 말발굽 소리가 들린다.</Description><Option1>true</"
                              "Option1><Option2>true</Option2><Option3>true</Option3>") +
                          Cmd(322, "<UnitID>1</UnitID>") + Mark(1)));
    const auto told = [&] { return story.app.Get(box + "/Label").Get<engine::Label>()->text(); };
    // The second text joins the first in the same box on a new line instead of replacing it.
    EXPECT_TRUE(story.app.StepUntil(
        [&] { return told() == "들판에 아침이 온다.\n멀리서 말발굽 소리가 들린다."; }, 200));
    // Gives the script time to run on by itself, so that the missing mark below means that it
    // waits.
    story.app.Step(20);
    // The portrait is found under its UnitID.
    EXPECT_TRUE(story.app.stage().Find("UI Root/PortraitList/1"));
    story.app.SavePicture("story_caption");
    EXPECT_EQ(story.Marks(), "") << "the script waits for the player";
    // The tap ends the wait; the script then removes the portrait with command 322 and sets the
    // mark. What was removed leaves the stage a little later, hence the two steps before looking.
    story.app.Tap(box);
    EXPECT_TRUE(story.app.StepUntil([&] { return story.Marks() == "1"; }, 50));
    story.app.Step(2);
    EXPECT_FALSE(story.app.stage().Find(box));
    EXPECT_FALSE(story.app.stage().Find("UI Root/PortraitList/1"));
}

// The script closes whatever it has opened, however often it has opened something.
TEST(EventCommands, CloseAllIllustrations) {
    Story story;
    story.app.MakeUIRoot();
    const std::string scene = Cmd(421, "<Prefab>Event_cha_frame</Prefab><Animation>Face</Animation>");
    // The wait after the first mark keeps the illustrations open long enough to be found. Both
    // have the same name, so if command 424 closed only one, the last check would still find the
    // other.
    story.Play(Cmd(1, scene + scene + Mark(1) + Cmd(309, "<TimeWait>5</TimeWait>") + Cmd(424) + Mark(2)));
    ASSERT_TRUE(story.app.StepUntil([&] { return story.Marks() == "1"; }, 50));
    EXPECT_TRUE(story.app.stage().Find("UI Root/Event_cha_frame"));
    ASSERT_TRUE(story.app.StepUntil([&] { return story.Marks() == "12"; }, 100));
    story.app.Step(2);
    EXPECT_FALSE(story.app.stage().Find("UI Root/Event_cha_frame"));
}

TEST(EventCommands, WaitForPicturesToMoveIntoTheirPlaces) {
    Story story;
    story.app.MakeUIRoot();
    story.Play(Cmd(1, Cmd(421,
                          "<Prefab>Illust_story</Prefab><Animation>Picture</Animation>"
                          "<Texture>TextureAtlas/CutIn/Ending_6</Texture>") +
                          Mark(1) + Cmd(424) + Mark(2)));
    const std::string picture = "UI Root/Illust_story/Picture";
    // False both for an object that isn't there yet and for one that is switched off.
    const auto isShown = [&](const std::string& path) {
        const engine::Object* const object = story.app.stage().Find(path);
        return object && object->IsActive();
    };
    ASSERT_TRUE(story.app.StepUntil([&] { return isShown(picture); }, 50));
    // The picture can be seen but is still moving: after 50 steps command 421 hasn't let the
    // script go on to the first mark.
    story.app.Step(50);
    EXPECT_EQ(story.Marks(), "");
    ASSERT_TRUE(story.app.StepUntil([&] { return story.Marks() == "1"; }, 50));
    story.app.Step(10);
    // Closing is animated as well. This part shows while command 424 runs, and the second mark
    // comes only when it is over.
    EXPECT_TRUE(isShown("UI Root/Illust_story/BaseFormClose"));
    ASSERT_TRUE(story.app.StepUntil([&] { return story.Marks() == "12"; }, 50));
    story.app.Step(2);
    EXPECT_FALSE(story.app.stage().Find("UI Root/Illust_story"));
}

// A large unit counts on each of its tiles, but as one unit.
TEST(EventCommands, AskWhereUnitsStand) {
    Story story;
    story.Add("a", {1, 1});
    // deployPos is the middle tile: with a size of 3 by 3 around (5, 3), the unit covers 4 to 6
    // across and 2 to 4 down.
    MapLoader::instance().InstantiateNewUnit({.unitId = 1,
                                              .nick = "giant",
                                              .unitSide = Zorvik::UnitSide::ENEMY,
                                              .deployPos = {5, 3},
                                              .unitSize = {3, 3}});
    const std::string giant = Target("giant");
    // The corners are given from high to low. The area meets the giant on the single tile (4, 2),
    // which is enough.
    const std::string area = "<StartPosition X=\"4\" Y=\"2\"/><EndPosition X=\"0\" Y=\"0\"/>";
    // A mark inside a command is reached only if its condition holds. (6, 4) is a corner tile of
    // the giant and (7, 4) lies just outside, so mark 2 is missing.
    story.Play(Cmd(1, Cmd(703, giant + "<Position X=\"6\" Y=\"4\"/>" + Mark(1)) +
                          Cmd(703, giant + "<Position X=\"7\" Y=\"4\"/>" + Mark(2)) +
                          Cmd(704, giant + area + Mark(3))) +
               Cmd(1));
    EXPECT_EQ(story.Marks(), "13");
}

TEST(EventCommands, AskAboutThePlayer) {
    Story story;
    // With no question the condition holds. Asking for unit 9 fails, as the player doesn't have
    // it, and isExistUnit set to false turns that answer round.
    const struct {
        std::string questions;
        bool holds;
    } cases[] = {
        {"", true},
        {"<checkUnitExist>true</checkUnitExist><unitID>2</unitID>", true},
        {"<checkUnitExist>true</checkUnitExist><unitID>9</unitID>", false},
        {"<checkUnitExist>true</checkUnitExist><unitID>9</unitID><isExistUnit>false</isExistUnit>", true},
        {"<checkItemExist>true</checkItemExist><itemID>13</itemID><itemCnt>2</itemCnt>", false},
        {"<checkScenario>true</checkScenario><scenarioID>5</scenarioID>", true},
        {"<checkTownOwned>true</checkTownOwned><townId>1</townId>", false},
        {"<checkTownNotOwned>true</checkTownNotOwned><notOwnedTownId>1</notOwnedTownId>", true},
        {"<checkGuildExist>true</checkGuildExist>", false},
    };
    for (const auto& [questions, holds] : cases) {
        // All cases share one story, so command 806 first wipes the mark of the case before. The
        // marks are read without a step, so the script has to get this far within Play.
        story.Play(Cmd(1, Cmd(806) + Cmd(718, questions + Mark(1))));
        EXPECT_EQ(story.Marks(), holds ? "1" : "") << questions;
    }
}

TEST(EventCommands, SayWhatABattleIsAbout) {
    Story story;
    // These scenes are only read, never played: the battle's rules are taken from them beforehand.
    const auto scenes = XmlImporter::Read(
        "<Event>" +
        Cmd(1,
            Cmd(601,
                "<ForceEnableZorvik>true</ForceEnableZorvik><EnableUnitID>2</EnableUnitID><EnableUnitID>99</"
                "EnableUnitID><DisableUnitID>1</DisableUnitID><DisableUnitID>2</DisableUnitID>") +
                Cmd(601,
                    "<EnableUnitID>1</EnableUnitID><SaveFlagInfo><id>5</id><value>1</value></SaveFlagInfo>") +
                Cmd(602, "<BFIndex>0</BFIndex><Position X=\"3\" Y=\"4\"/>") +
                Cmd(213, "<RootIndex>2</RootIndex>" + Cmd(602, "<BFIndex>4</BFIndex>") +
                             Cmd(602, "<BFIndex>4</BFIndex><GroupNo>1</GroupNo>") +
                             Cmd(602, "<BFIndex>5</BFIndex>"))) +
        "</Event>");
    // ForceEnableZorvik brings in 1100001. Unit 2 stays although it is also listed as disabled,
    // and 99 is left out. The second rule would add unit 1, but it asks for a saved flag that
    // isn't set.
    EXPECT_EQ(EventScenario::ExtractForcedUnit(scenes), (std::vector{1100001, 2}))
        << "the other rule isn't met";
    // For root 0 only the spawn outside command 213 counts.
    EXPECT_EQ(EventScenario::ExtractSpawInfo(scenes, 0), 1);
    EXPECT_EQ(SceneDataPipe::instance().spawnInfos[0].spawnPos, IntVector2(3, 4));
    // For root 2 the three spawns inside command 213 count, but two of them are for place 4, which
    // leaves 2. The one kept has no GroupNo and so reads 0.
    EXPECT_EQ(EventScenario::ExtractSpawInfo(scenes, 2), 2);
    EXPECT_EQ(SceneDataPipe::instance().spawnInfos[0].groupNo, 0) << "the first spawn for a place counts";
}

// A tap beside the question closes nothing. Whatever closes it lets the script go on: the battle is lost
// then.
TEST(EventCommands, OfferAWayOutOfADefeat) {
    for (const bool isAnswered : {true, false}) {
        Story story;
        story.app.MakeUIRoot();
        runningScript.isBattleStart = true;  // the battle has no turns left
        story.Play(Cmd(1, Cmd(714, Mark(1))));
        story.app.Step(10);
        // Looks the panel up anew each time, since it is gone once it has been closed.
        const auto question = [&] { return story.app.stage().FindComponent<PanelPopup4Buttons>(); };
        ASSERT_TRUE(question());
        story.app.SavePicture("battle_rescue");
        EXPECT_EQ(story.Marks(), "");
        story.app.Tap(engine::Vec2{5, 5});
        // Long enough for the panel to have closed if the tap had reached it.
        story.app.Step(60);
        ASSERT_TRUE(question());
        isAnswered ? story.app.Tap(*question()->Part("4btn/btn_4")) : question()->ClosePanel();
        EXPECT_TRUE(story.app.StepUntil([&] { return story.Marks() == "1"; }, 50));
        // Neither way of closing may leave the battle's time standing still.
        EXPECT_FALSE(TimeController::instance().paused());
    }
}

TEST(EventCommands, HideTheScreenAndItsButtons) {
    Story story;
    engine::Object& root = story.app.MakeUIRoot();
    engine::Object& button = *story.app.stage().Create("BtnAttack", &root);
    // The sprite is watched instead of the button, because the button's own switch is turned on
    // again below.
    const auto* const picture = button.Add<engine::Sprite>();
    const auto activate = [](bool enable) {
        return Cmd(818, "<GameObjectActivation><path>BtnAttack</path><enable>" +
                            std::string(enable ? "true" : "false") + "</enable></GameObjectActivation>");
    };
    const std::string layer = "UI Root/DialogFadeOut";
    story.Play(Cmd(1, activate(false) + Cmd(823, "<R>255</R><ToAlpha>255</ToAlpha>")));
    story.app.Step(5);
    button.SetActive(true);  // as the battle does when the player could attack
    // The script's ban outlasts the SetActive call: the picture stays hidden until command 818
    // enables the path again.
    EXPECT_FALSE(picture->IsActive());
    EXPECT_TRUE(story.app.stage().Find(layer));
    // Command 824 takes away the layer that 823 laid over the screen.
    story.Play(Cmd(1, activate(true) + Cmd(824)));
    story.app.Step(5);
    EXPECT_TRUE(picture->IsActive());
    EXPECT_FALSE(story.app.stage().Find(layer));
}

// A story that was left goes on with the scene after the last one that was seen.
TEST(EventScenario, RemembersHowFarAStoryWas) {
    Story story;
    {
        // Lives only in this block, so that messages logged later in the test aren't captured.
        const engine::LogCapture missing;  // the scene has nothing to be seen
        story.app.LoadScene("ScenarioMap");
        story.app.Step(2);
    }
    SceneDataPipe::instance().scenarioId = 77;
    // The pauses keep the first and second scenes from ending at once, so the story can be left in
    // the middle of the second.
    const std::string pause = Cmd(309, "<TimeWait>10</TimeWait>");
    const std::string scenes = Cmd(1, pause + Mark(1)) + Cmd(1, pause + Mark(2)) + Cmd(1, Mark(3));
    story.Play(scenes);
    story.app.StepUntil([&] { return story.Marks() == "1"; });
    // The saved text is the scenario's id and the number of the last scene seen, here scene 1 of
    // 77.
    EXPECT_EQ(story.app.preferences().GetText("ScenarioSave_7"), "77_1");
    story.Script().ResetOnChangeScene();
    story.Play(scenes);
    EXPECT_EQ(story.Marks(), "1") << "the first scene is passed over at once";
    // Fast forward is meant for the scenes already seen and has to be off again once the second
    // begins.
    EXPECT_FALSE(runningScript.isFastForwardProcess) << "the second scene is played as ever";
    // The second scene is still in its pause here, so the script is reset instead of being left
    // running.
    story.Script().ResetOnChangeScene();
}
