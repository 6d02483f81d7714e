// The scene of the sample's first story.
#include <gtest/gtest.h>

#include "battle/units/troop_man.h"
#include "battle/units/unit_figure.h"
#include "core/battle/coordinate_system.h"
#include "core/battle/scene_data_pipe.h"
#include "core/zorvik_load_indicator.h"
#include "engine/log.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"
#include "support/battle_player.h"
#include "support/known_player.h"
#include "ui/ui_components.h"
#include "world/storybook/scenario_map_main.h"

TEST(StoryPeople, WalkOverTheSceneAndTalk) {
    KnownPlayer player;
    SceneDataPipe::instance().scenarioId = 4110001;
    ZorvikLoadIndicator::instance().LoadScene("ScenarioMap", false);
    const auto find = [](int unitId) {
        const auto units = TroopMan::instance().GetUnitID2Units(unitId);
        return units.empty() ? nullptr : units[0];
    };
    BattlePlayer reader(player.app);
    ASSERT_TRUE(player.app.WaitUntil([&] { return find(1100004) && runningScript.isRunning; }));
    player.app.Step(60);
    player.app.SavePicture("story_people");

    // In the next scene the scout comes in from the left.
    ASSERT_TRUE(reader.ReadUntil([&] { return find(1100006) != nullptr; }));
    const UnitData& scout = *find(1100006);
    const engine::Object& figure = scout.figure->object();
    const float left = figure.position().x;
    player.app.Step(15);
    const float onTheWay = figure.position().x;
    EXPECT_GT(onTheWay, left);
    const engine::Vec2 goal = CoordinateSystem::convertGridPosToWorldPos({44, 56});
    EXPECT_LT(onTheWay, goal.x);
    EXPECT_TRUE(player.app.StepUntil([&] { return scout.gridPos() == IntVector2(44, 56); }, 150));
    EXPECT_EQ(figure.position().xy(), goal);
    player.app.Step(60);
    player.app.SavePicture("story_people_arrived");

    // A story in a town shows the town from within.
    ScenarioMapMain::instance()->SetEventMapTexture(4500001, true);
    player.app.Step(3);
    player.app.SavePicture("story_people_town");
    EXPECT_TRUE(player.app.stage().Find("EventTownMap/TownBG"));
}

// A person greets, walks and leaves: each of these would wait for ever for a pose that a walk has cut off.
// The story goes on with the second walk, which begins where the first one ends.
TEST(StoryPeople, LeaveAfterAPoseAndAWalk) {
    KnownPlayer player;
    SceneDataPipe::instance().scenarioId = 4110001;
    ZorvikLoadIndicator::instance().LoadScene("ScenarioMap", false);
    const auto isThere = [] { return !TroopMan::instance().GetUnitID2Units(1100004).empty(); };
    ASSERT_TRUE(player.app.WaitUntil([&] { return isThere() && runningScript.isRunning; }));
    EventScenario& script = EventScenario::instance();
    script.ResetMain();
    const std::string who =
        "<TargetUnitInfo><TargetRange>9</TargetRange><UnitID>1100004</UnitID></TargetUnitInfo>";
    script.main.scenes = XmlImporter::Read(
        "<Event><Cmd ID='1'><Cmd ID='313'>" + who + "<Action>6</Action></Cmd><Cmd ID='509'>" + who +
        "<Position X='50' Y='50'/></Cmd><Cmd ID='509'>" + who +
        "<MoveFromCurrentGrid>true</MoveFromCurrentGrid><Position X='2' Y='0'/></Cmd>"
        "<Cmd ID='807'><VariableValue>1</VariableValue></Cmd>"
        "<Cmd ID='502'><UnitInfo><UnitID>1100004</UnitID></UnitInfo></Cmd>"
        "<Cmd ID='310'><Show>true</Show></Cmd></Cmd></Event>");
    script.Run();
    ASSERT_TRUE(player.app.StepUntil([&] { return script.GetVariable(1) == 1; }, 300));
    const UnitData& person = *TroopMan::instance().GetUnitID2Units(1100004)[0];
    ASSERT_EQ(person.gridPos(), IntVector2(50, 50));
    EXPECT_TRUE(player.app.StepUntil([&] { return person.gridPos() == IntVector2(52, 50); }, 100));
    EXPECT_TRUE(player.app.StepUntil([&] { return !isThere(); }, 300));
}

// When a story's script fails, the player gets the scene's buttons instead of a picture without any.
TEST(StoryPeople, LeaveTheSceneToThePlayerWhenTheirScriptFails) {
    KnownPlayer player;
    SceneDataPipe::instance().scenarioId = 4110001;
    ZorvikLoadIndicator::instance().LoadScene("ScenarioMap", false);
    ASSERT_TRUE(player.app.WaitUntil([] { return runningScript.isRunning; }));
    struct Faulty : EventCmdBase {
        void Do() override { throw std::runtime_error("a fault"); }
    };
    EventScenario& script = EventScenario::instance();
    script.ResetMain();
    script.main.scenes = XmlImporter::Read("<Event><Cmd ID='1'/></Event>");
    script.main.scenes[0]->AddChild(std::make_unique<Faulty>());
    const engine::LogCapture log;
    script.Run();
    player.app.Step(10);
    EXPECT_TRUE(log.Has("a fault"));
    EXPECT_TRUE(UIComponents::instance().IsActiveInHierarchy("ScenarioButtons"));
}
