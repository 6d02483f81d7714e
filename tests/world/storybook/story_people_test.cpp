// The scene of the sample's first story.
#include <gtest/gtest.h>

#include "battle/units/troop_man.h"
#include "battle/units/unit_figure.h"
#include "core/battle/coordinate_system.h"
#include "core/battle/scene_data_pipe.h"
#include "core/zorvik_load_indicator.h"
#include "engine/drawing/sprite_renderer.h"
#include "script/event_scenario.h"
#include "support/battle_player.h"
#include "support/known_player.h"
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

    // In the next scene somebody comes in from the left.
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

    // Towns are seen as they are from within.
    ScenarioMapMain::instance()->SetEventMapTexture(4500001, true);
    player.app.Step(3);
    player.app.SavePicture("story_people_town");
    EXPECT_TRUE(player.app.stage().Find("EventTownMap/TownBG"));
}
