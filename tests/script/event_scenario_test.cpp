/*
 * Runs small scripts and the sample's first battle through EventScenario and compares the traces
 * they leave: marks, the shared runningScript and runningBattle state, the lines told to a view,
 * and requests to the server. In most tests, text built by Cmd and Mark is read by XmlImporter
 * into scenes, Run starts them, and the application is stepped until the script pauses or ends.
 * The script, the troops and the battle are shared instances, so each test sets up a player or
 * application first and then the state it depends on.
 */
#include "script/event_scenario.h"

#include <gmock/gmock.h>

#include "battle/field/map_loader.h"
#include "battle/flow/control_flow.h"
#include "core/back_button.h"
#include "core/loaded_scene_check_util.h"
#include "core/texts/format.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/units.h"
#include "engine/widgets/label.h"
#include "player/missions/user_save_flags.h"
#include "script/commands/battle_settings.h"
#include "script/commands/placements.h"
#include "script/story_view.h"
#include "script/xml_importer.h"
#include "story.h"
#include "support/content_folder.h"
#include "support/logged_in_player.h"
#include "ui/input_state.h"
#include "ui/popups/panel_popup_4buttons.h"
#include "ui/ui_components.h"

using Zorvik::UnitSide;

TEST(EventScenario, GoesThroughItsCommands) {
    // The marks are the variables that were set, in order. A failing command ends the children of
    // command 2 but not those of 201, so the third case gives "2" and the fourth "12". Enable="no"
    // turns off a 206, " TRUE " counts despite its spaces and capitals, and 201 runs even with
    // "false". Command 208 leaves both nested commands and goes on at mark 3, while 207 leaves the
    // whole scene.
    const struct {
        std::string commands, marks;
    } cases[] = {
        {Cmd(201, Mark(1)) + Mark(2), "12"},
        {Cmd(702, Mark(1)) + Mark(2), "2"},
        {Cmd(2, never + Mark(1)) + Mark(2), "2"},
        {Cmd(201, never + Mark(1)) + Mark(2), "12"},
        {Cmd(206, Mark(1), "Enable=\"no\"") + Cmd(206, Mark(2), "Enable=\" TRUE \""), "2"},
        {Cmd(201, Mark(1), "Enable=\"false\""), "1"},
        // Command 203 is the other branch of a condition that fails: two places further on, and only one.
        {Cmd(206) + never + Cmd(206) + Cmd(203, Mark(1)) + Cmd(203, Mark(2)), "1"},
        {Cmd(206) + Cmd(206) + never + Cmd(203, Mark(1)), ""},
        {Cmd(2, Cmd(2, Cmd(208) + Mark(1)) + Mark(2)) + Mark(3), "3"},
        {Cmd(201, Cmd(207) + Mark(1)) + Mark(2), ""},
    };
    for (const auto& [commands, marks] : cases) {
        SCOPED_TRACE(commands);
        Story story;
        // The second scene sets 9 in each case, which shows that the first scene gives way to the
        // next however it ended.
        story.Play(Cmd(1, commands) + Cmd(1, Mark(9)));
        EXPECT_EQ(story.Marks(), marks + "9");
        EXPECT_FALSE(runningScript.isRunningMain);
    }
}

TEST(EventScenario, PlaysASceneAgainWhileItsMenuIsOn) {
    Story story;
    // Command 702 holds its children back until battleReady is set. With the menu on, the script
    // pauses at that second scene instead of passing it, so two runs leave no mark. The third run
    // sets 1, 207 ends the scene, and the last scene sets 2.
    story.Play(Cmd(1, menuOn) + Cmd(1, Cmd(702, Mark(1) + Cmd(207))) + Cmd(1, Mark(2)));
    EXPECT_EQ(story.Marks(), "");
    EXPECT_TRUE(story.Script().Run());
    EXPECT_EQ(story.Marks(), "");
    runningScript.battleReady = true;
    story.Script().Run();
    EXPECT_EQ(story.Marks(), "12") << "the script pauses again in the last scene";
    EXPECT_TRUE(runningScript.isMenuOn);
}

TEST(EventScenario, WaitsForWhatTakesTime) {
    Story story;
    bool isOver = false;
    story.Script().main.scenes =
        XmlImporter::Read("<Event>" + Cmd(1, Cmd(309, "<TimeWait>5</TimeWait>") + Mark(1)) + "</Event>");
    // The callback belongs to this run. The second Run is refused while the first still waits, and
    // must not take the callback's place.
    story.Script().Run([&] { isOver = true; });
    EXPECT_FALSE(story.Script().Run());
    // A TimeWait of 5 outlasts 20 steps but not 30.
    story.app.Step(20);
    EXPECT_EQ(story.Marks(), "");
    story.app.Step(10);
    EXPECT_EQ(story.Marks(), "1");
    EXPECT_TRUE(isOver);
    // A change of scene ends the script where it is.
    story.Play(Cmd(1, Cmd(309) + Mark(2)));
    // The script is cut off while it waits, so mark 2 stays unset however long the application
    // goes on.
    story.Script().ResetOnChangeScene();
    story.app.Step(30);
    EXPECT_EQ(story.Marks(), "");
}

// Two commands of one id would take each other's scripts without a word.
TEST(EventCmdBase, RefusesIdsThatAreTakenOrTooLarge) {
    struct Another : EventCmdBase {
        static void Register(int id) { EventCmdBase::Register<Another>(id); }
    };
    // Id 510 has a command already, and 1000 is beyond what may be registered.
    EXPECT_THROW(Another::Register(510), std::logic_error);
    EXPECT_THROW(Another::Register(1000), std::logic_error);
    // The refused attempt must leave the command that holds the id usable.
    EXPECT_NE(EventCmdBase::CreateCmd(510)->ToString(), "");
}

TEST(XmlImporter, NamesFaults) {
    // Turns the outcome into text, so that the wording of each fault is compared as a whole;
    // "none" stands for a script that was read without one.
    const auto faultIn = [](const std::string& xml) -> std::string {
        try {
            XmlImporter::Read(xml);
            return "none";
        } catch (const std::exception& error) {
            return error.what();
        }
    };
    EXPECT_EQ(faultIn("<Event/>"), "none");
    EXPECT_EQ(faultIn("<Events/>"), "no event script");
    EXPECT_EQ(faultIn("<Event><Cmd/></Event>"), "a command without an id");
    // An id that has a name is reported by it, an unknown one by its bare number.
    EXPECT_EQ(faultIn("<Event><Cmd ID=\"624\"/></Event>"),
              "unregistered commnad. [_624_BATTLE_DECK_CONDITION]");
    EXPECT_EQ(faultIn("<Event><Cmd ID=\"4711\"/></Event>"), "unregistered commnad. [4711]");
    // A fault in a nested command comes up through Read as well. Nothing follows the colon because
    // the command names no weather.
    EXPECT_EQ(faultIn("<Event><Cmd ID=\"1\"><Cmd ID=\"524\"/></Cmd></Event>"), "no weather: ");
}

// Everything that a script has done to a battle can be taken back, and done again.
TEST(EventScenario, IsPartOfTheRecord) {
    Story story;
    // Added outside the script, so taking back the script's actions must leave this unit alone.
    story.Add("a", {1, 1});
    const std::string trigger = Cmd(
        834, "<TriggerIndex>7</TriggerIndex><TrueVariable>1</TrueVariable><FalseVariable>2</FalseVariable>");
    const std::string bandit = Cmd(
        609, R"(<UnitInfo><UnitID>2</UnitID><NickName>thief</NickName></UnitInfo><Position X="4" Y="2"/>)");
    story.Play(Cmd(1, trigger + Mark(1) + bandit + Cmd(525, "<nextWeather>rain</nextWeather>") + menuOn) +
               Cmd(1, Cmd(702)));
    ASSERT_TRUE(story.app.StepUntil([] { return !runningScript.isRunningMain; }));
    // Puts everything the script touches into one line, so that a single comparison covers it all.
    const auto state = [&] {
        std::string text = story.Marks() + ' ' + std::to_string(story.Script().GetTriggeredFirstTurn(7)) +
                           ' ' + EnumName(runningScript.nextWeather) +
                           (runningScript.isMenuOn ? " menu" : "") +
                           (story.Script().scenes()[0]->isClosed() ? " closed" : "");
        for (const UnitData* const unit : TroopMan::instance().allUnitData())
            text += ' ' + unit->ToString() + std::to_string(unit->unitIndex);
        return text;
    };
    // In order: mark 1, the turn in which trigger 7 first held, the weather, the menu, the closed
    // first scene, then each unit with its position and index. The thief is second because "a" was
    // there before.
    const std::string after = "1 1 rain menu closed a(1, 1)1 thief(4, 2)2";
    EXPECT_EQ(state(), after);

    // The turn goes through bytes and back, so what is reverted and applied below are the actions
    // as read, and anything lost in writing would show in the state.
    OptimizedBinaryWriter writer;
    writer.Write(*BattleRecorder::Manager::history.curTurn());
    const auto bytes = writer.Take();
    OptimizedBinaryReader reader(bytes);
    const auto turn = reader.Read<BattleRecorder::Turn>();
    const BattleRecorder::Manager::Replay replay;
    // Later actions build on earlier ones, so the last is undone first.
    for (const auto& action : turn->actions | std::views::reverse) action->_Revert();
    // The text starts with a space because no mark is left; -1 means that the trigger has not held
    // in any turn.
    EXPECT_EQ(state(), " -1 random a(1, 1)1");
    for (const auto& action : turn->actions) action->_Apply();
    EXPECT_EQ(state(), after);
}

// ---- The sample's first battle, from the opening to the end

namespace {

struct Witness : StoryView {
    using Routine = engine::Routine;
    // Takes the text by value, because a coroutine keeps its own copy of such a parameter; a
    // reference could outlive the temporary that Say or ShowTitle passes. The one frame of waiting
    // makes the script wait for its view as it would for a real one.
    Routine Tell(std::string what) {
        told += what + '\n';
        co_await engine::NextFrame();
    }
    Routine Say(Line line) override {
        return Tell(Format("{0}: {1}", Rows<Unit>()[line.unitId]->name, line.text));
    }
    // Picks the second choice, counted from 0, and records it with the question. A question with
    // fewer than two choices throws at this point.
    engine::RoutineOf<int> Ask(Question question) override {
        co_await Tell(question.text + ": " + question.choices.at(1));
        co_return 1;
    }
    Routine ShowTitle(Title title) override { return Tell(title.accident + ' ' + title.place); }
    Routine ShowJoining(int, EnumData::UnitJoining, bool) override { return Tell("joining"); }
    Routine ShowBattleTitle() override { return Tell("title"); }
    // The conditions do not come as an argument; they are read from runningScript at the moment of
    // showing.
    Routine ShowConditions() override {
        return Tell(runningScript.winCondition + " / " + runningScript.loseCondition);
    }
    Routine ShowBattleStart() override { return Tell("start"); }
    Routine ShowTurnLimit(int) override { return Tell("turns"); }
    // One line for each call, in the order of the calls. Tests that look more than once empty it
    // with std::exchange, so each comparison sees only what is new.
    std::string told;
};
COMPONENT(Witness)

}  // namespace

// The player sends a single hero.
struct FirstBattle : KnownPlayer {
    // The hero that joins the player's units with serial 1 is the one picked for the battle under
    // the same serial.
    FirstBattle() {
        Take(R"({"user":{"user_id":7},"units":{"upserted":[{"srl":1,"user_id":7,"unit_id":1100001}]}})");
        battle.SetBattleMode(EnumData::BattleMode::Scenario);
        battle.battlemapID = 4000001;
        battle.PickUnit(1, 1100001, true, 0);
    }
    // The list is shared by the whole program, and what one battle leaves in it must not reach the
    // next.
    ~FirstBattle() { RandomGenerater::ClearList(); }
    // Strikes the bandits' chief down in the hero's turn.
    static void Win() { End(*TroopMan::instance().GetLeaderUnit(UnitSide::ENEMY)); }
    // The fallen unit and the one whose action is completed are the same here.
    static void Lose() { End(*TroopMan::instance().GetUnitsBySide(UnitSide::OWN)[0]); }
    // Takes away all HP without a strike, then reports the hero's action as completed, which is
    // where the flow gets to notice the end. Needs units on the map, since the first own unit is
    // taken without a check.
    static void End(UnitData& fallen) {
        fallen.userUnit().res().Set(EnumData::UnitResType::HP, 0);
        ControlFlow::instance().UnitActionCompleted(*TroopMan::instance().GetUnitsBySide(UnitSide::OWN)[0]);
    }
    SceneDataPipe& battle = SceneDataPipe::instance();
};

TEST(EventScenario, LeadsTheFirstBattle) {
    FirstBattle player;
    // Assigning a whole new value also puts every field not named here back to its default, so
    // nothing of an earlier battle remains.
    runningBattle = {.controlStatus = ControlStatus::IDLE, .currentTurnOwner = UnitSide::OWN};
    ControlFlow& flow = ControlFlow::instance();
    EventScenario& script = EventScenario::instance();
    Witness& witness = *player.app.stage().Create("Story")->Add<Witness>();
    // Has to be set before Run, or the opening lines would go past the witness.
    script.view = &witness;

    ASSERT_TRUE(XmlImporter::Import("Battle_0101.xml"));
    // Five agrees with the one own and four enemy units counted after the opening.
    EXPECT_EQ(EventScenario::ExtractSpawInfo(script.scenes(), 0), 5);
    MapLoader::instance().Load(4000001);
    flow.InitializeTurnLimitation();
    flow.InitializeTurn();
    script.Run();
    // Covers a script that pauses for the battle as well as one that is over.
    const auto hasPaused = [] { return !runningScript.isRunningMain; };
    ASSERT_TRUE(player.app.StepUntil(hasPaused));
    EXPECT_EQ(std::exchange(witness.told, ""),
              "title\n"
              "산적 두목: 이 길은 우리 것이다. 목숨이 아깝거든 짐을 두고 가라!\n"
              "한결: 백성의 길을 막는 자는 용서하지 않는다. 두목을 쳐라!\n"
              "한결: 숲에 서면 덜 다치고, 마을에 서면 상처가 아뭅니다. 땅도 장수 하나 몫을 합니다.\n"
              "1. 산적 두목의 퇴각 / 1. 한결의 사망\n2. 20턴을 넘긴다\n"
              "start\n");
    const TroopMan& troops = TroopMan::instance();
    ASSERT_EQ(troops.GetUnitsBySide(UnitSide::OWN).size(), 1u);
    ASSERT_EQ(troops.GetUnitsBySide(UnitSide::ENEMY).size(), 4u);

    flow.BattleStart();
    flow.StartFlow();
    UnitData& hero = *troops.GetUnitsBySide(UnitSide::OWN)[0];
    const auto isPlayersTurn = [] {
        return runningBattle.canTouchUnits && runningBattle.controlStatus == ControlStatus::IDLE;
    };
    // Passes the turns without a blow until turn 2, in which the ally speaks. The single step
    // after each action lets the flow move on before the state is asked for again; otherwise the
    // same turn could be taken for the next one.
    while (runningBattle.currentTurn < 2) {
        ASSERT_TRUE(player.app.StepUntil(isPlayersTurn));
        flow.UnitActionCompleted(hero);
        player.app.Step();
    }
    ASSERT_TRUE(player.app.StepUntil(isPlayersTurn));
    EXPECT_EQ(std::exchange(witness.told, ""),
              "마태산: 우리 마을 앞에서 싸우면서 나를 안 부르다니, 섭섭하오!\n");

    // The script still has to react to the victory, hence the few steps after the battle's end
    // before its results are read.
    player.Win();
    ASSERT_TRUE(player.app.StepUntil([] { return runningBattle.isEndBattle; }));
    player.app.Step(5);
    EXPECT_EQ(player.battle.scenarioBlock, (std::vector{false, false})) << "a victory opens the next battles";
    EXPECT_TRUE(script.scenes().empty());
}

TEST(EventScenario, TakesTheWayThatThePlayerChooses) {
    Story story;
    Witness& witness = *story.app.stage().Create("Story")->Add<Witness>();
    story.Script().view = &witness;
    // The choices are divided by a backslash and an n, two characters in the script's text, not by
    // a line break.
    const std::string question = "<Question>Where?</Question><Selection>left\\nright</Selection>";
    // The witness answers 1, so of the two commands 205 only the one whose Variable is 1 runs, and
    // only mark 2 is set.
    story.Play(Cmd(1, Cmd(204, question) + Cmd(205, "<Variable>0</Variable>" + Mark(1)) +
                          Cmd(205, "<Variable>1</Variable>" + Mark(2))));
    ASSERT_TRUE(story.app.StepUntil([] { return !runningScript.isRunningMain; }));
    EXPECT_EQ(witness.told, "Where?: right\n");
    EXPECT_EQ(story.Marks(), "2");
}

// A player who leaves a battle keeps what was chosen in it.
TEST(EventScenario, TellsTheServerOfAChoiceAtOnce) {
    LoggedInPlayer player({{"SaveFlags", "id:int\tuseType:int\n5\t1"}});
    {
        const engine::LogCapture missing;  // only the name of the scene counts
        player.app.LoadScene("Recon");
        player.app.Step(2);
    }
    // The rest depends on the script taking this scene for a battle, so it is checked before
    // anything is played.
    ASSERT_TRUE(LoadedSceneCheckUtil::isBattleState());
    EventScenario& script = EventScenario::instance();
    script.view = player.app.stage().Create("Story")->Add<Witness>();
    // Here a real line break divides the choices. Two are needed, as the witness takes the second.
    script.main.scenes = XmlImporter::Read(
        "<Event>" + Cmd(1, Cmd(204, "<Selection>left\nright</Selection><SaveFlagID>5</SaveFlagID>")) +
        "</Event>");
    script.Run();
    EXPECT_TRUE(player.app.StepUntil([&] { return !player.heard.empty(); }));
    // Exactly one request, and it comes although the battle has not ended.
    EXPECT_THAT(player.heard, testing::ElementsAre(testing::HasSubstr("/saveflag/save")));
}

// What the script itself decides is told at the end of the battle, and is a part of it until then.
TEST(EventScenario, TakesBackWhatTheServerHasNotHeardOf) {
    LoggedInPlayer player({{"SaveFlags", "id:int\tuseType:int\n5\t1"}});
    {
        const engine::LogCapture missing;  // only the name of the scene counts
        player.app.LoadScene("Recon");
        player.app.Step(2);
    }
    // Leaves only this script's actions in the current turn, so the loops below undo and redo
    // nothing else.
    BattleRecorder::Manager::history.Reset();
    EventScenario& script = EventScenario::instance();
    // The menu makes the script pause at the empty second scene instead of running out.
    script.main.scenes = XmlImporter::Read("<Event>" + Cmd(1, Mark(5) + menuOn) + Cmd(1) + "</Event>");
    script.Run();
    EXPECT_TRUE(player.app.StepUntil([] { return !runningScript.isRunningMain; }));
    const auto flag = [] { return Mine().saveflags->GetSaveFlagValue(5); };
    EXPECT_EQ(flag(), 1);
    const BattleRecorder::Manager::Replay replay;
    const auto& done = replay.history.curTurn()->actions;
    for (const auto& action : done | std::views::reverse) action->_Revert();
    // Asks for the entry itself, because a value of 0 could also come from a flag that was decided
    // against.
    EXPECT_FALSE((*Mine().saveflags)[5]) << "not even a decision against it";
    // Applies the actions in the way meant for loading, which has to bring the flag back just as
    // the first run did.
    for (const auto& action : done) action->_ApplyOnLoading();
    EXPECT_EQ(flag(), 1);
}

TEST(EventScenario, EndsABattleInItsScene) {
    const auto isPlayersTurn = [] {
        return runningBattle.isBattleStart && runningBattle.controlStatus == ControlStatus::IDLE &&
               runningBattle.isUserMode();
    };
    // Each outcome gets a player and a scene of its own, since a battle can end only once.
    for (const bool wins : {true, false}) {
        FirstBattle player;
        player.app.LoadScene("BattleMap");
        ASSERT_TRUE(player.app.StepUntil(isPlayersTurn, 1500));
        wins ? player.Win() : player.Lose();
        // A defeat is not final at once: a window with four buttons comes first, and the victory
        // panel follows after the fourth is tapped. The steps before the tap give the window time
        // to settle.
        if (!wins) {
            const auto rescue = [&] { return player.app.stage().FindComponent<PanelPopup4Buttons>(); };
            ASSERT_TRUE(player.app.StepUntil([&] { return rescue() != nullptr; }, 1500));
            player.app.Step(30);
            player.app.Tap(*rescue()->Part("4btn/btn_4"));
        }
        EXPECT_TRUE(
            player.app.StepUntil([] { return UIComponents::instance().IsActiveSelf("VictoryPanel"); }, 1500));
        player.app.Step(60);
        player.app.SavePicture(wins ? "battle_won" : "battle_lost");
        EXPECT_EQ(player.battle.isWin(), wins);
        // Only a defeat gives a reason. It has to be part of the conditions for losing; after a
        // victory it is empty, and an empty text is found in any other, so that last check matters
        // for the defeat alone.
        const std::string why =
            UIComponents::instance().Item("VictoryPanel")->Find("Why")->Get<engine::Label>()->text();
        EXPECT_EQ(why.empty(), wins);
        EXPECT_THAT(runningScript.loseCondition, testing::HasSubstr(why));
    }
}

TEST(EventScenario, LetsThePlayerLeaveWhileItHasMoreToPlay) {
    FirstBattle player;
    player.app.LoadScene("BattleMap");
    ASSERT_TRUE(player.app.StepUntil([] { return runningBattle.isBattleStart; }, 1500));
    EventScenario& script = EventScenario::instance();
    // The battle's own opening has to be through, or it would still be running when its scenes are
    // replaced.
    ASSERT_TRUE(player.app.StepUntil([] { return !runningScript.isRunning; }, 1500));
    // The first scene is still waiting when the change is asked for, and the second can never be
    // passed, so the script cannot reach its end by itself.
    script.main.scenes = XmlImporter::Read("<Event>" + Cmd(1, menuOn + Cmd(309, "<TimeWait>5</TimeWait>")) +
                                           Cmd(1, never) + "</Event>");
    script.Run();
    ASSERT_TRUE(runningScript.isRunningMain);
    runningScript.nextSceneName = "WorldMap";  // as the result of a battle wants it
    EXPECT_TRUE(player.app.StepUntil([] { return ZorvikLoadIndicator::instance().isLoading(); }));
    // Shows that the scene was left in the middle of the script and not because the script was
    // over.
    EXPECT_FALSE(script.isMainOver);
}

// One guide ends without giving back the input, the other is cut short by a change of scenes.
TEST(EventScenario, GivesBackTheInputThatAGuideHasTaken) {
    const std::string take = Cmd(430), wait = Cmd(309, "<TimeWait>100</TimeWait>");
    // Declared before the application, so the folder outlives it and the guides can be read as
    // long as it runs.
    const ContentFolder guides{{"Events/Guide.xml", "<Event>" + Cmd(1, take) + "</Event>"},
                               {"Events/LongGuide.xml", "<Event>" + Cmd(1, take + wait) + "</Event>"}};
    const SampleData data;
    TestApplication app({SOURCE_FOLDER "/sample", guides.path()});
    EventScenario& script = EventScenario::instance();
    script.EnqueueTutorial("Guide");
    script.EnqueueTutorial("LongGuide");
    // Guides are played one after the other, so the second one's name shows that the first has
    // ended.
    ASSERT_TRUE(app.StepUntil([&] { return script.tutorial.name == "LongGuide"; }));
    app.Step(2);
    EXPECT_FALSE(Util::GetInputState());
    // LongGuide is still in its long wait, so only the change of scenes can give the input back
    // here.
    script.ResetOnChangeScene();
    EXPECT_TRUE(Util::GetInputState());

    // The input is already off when the guide begins, and still has to be on once it has ended.
    Util::UseInput(false);
    script.EnqueueTutorial("Guide");
    EXPECT_TRUE(app.StepUntil([] { return !runningScript.isRunning && Util::GetInputState(); }));
}

TEST(EventScenario, StopsTheHelpScriptsGuideOnly) {
    // The tutorial and the help script both use this text, so both show a guide of the same name.
    // Stopping one must not take away what belongs to the other.
    const std::string guide = "<Event>" +
                              Cmd(1, Cmd(431,
                                         "<PrefabName>TutorialGuide</PrefabName>"
                                         "<DestroyAnywhereTouched>true</DestroyAnywhereTouched>")) +
                              "</Event>";
    const ContentFolder guides{{"Events/Guide.xml", guide}};
    const SampleData data;
    TestApplication app({SOURCE_FOLDER "/sample", guides.path()});
    app.MakeUIRoot();
    app.stage().Create("BackButtonManager")->Add<BackButtonManager>();
    EventScenario& script = EventScenario::instance();
    script.EnqueueTutorial("Guide");
    ASSERT_TRUE(app.StepUntil([] { return runningScript.isTutorialRunning; }));
    app.Step(5);
    // Started while the tutorial's guide is on the stage, so that the two overlap.
    script.help.scenes = XmlImporter::Read(guide);
    script.RunHelp();
    app.Step(5);
    script.StopHelp();
    ASSERT_TRUE(app.StepUntil([] { return !runningScript.isHelpRunning; }));
    app.Step(5);
    // The flag alone would not be enough: the tutorial could be running with its guide already
    // gone, so the object is looked up too.
    EXPECT_TRUE(runningScript.isTutorialRunning);
    EXPECT_TRUE(app.stage().Find("UI Root/TutorialGuide"));
    app.Step(60);
    // Ends the tutorial by the back key, which shows that stopping the help script has not taken
    // the key from the guide that remains.
    app.PressKey(engine::Key::Escape);
    EXPECT_TRUE(app.StepUntil([] { return !runningScript.isTutorialRunning; }))
        << "the back key is the guide's while it is seen";
}
