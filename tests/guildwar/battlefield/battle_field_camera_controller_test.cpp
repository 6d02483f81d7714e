/*
 * Drives the camera controller in a running test application and checks the limits it sets to the
 * view. Init takes the map's size; after that a move beyond the land is cut off at the border, and
 * a pinch that zooms out too far is eased back once the fingers lift.
 */
#include "guildwar/battlefield/battle_field_camera_controller.h"

#include <gtest/gtest.h>

#include "engine/objects/stage.h"
#include "guildwar/store/map_data.h"
#include "support/test_application.h"
#include "ui/input_state.h"

using engine::Vec2;

TEST(GuildWarCamera, StaysOverTheLandAndSpringsBack) {
    TestApplication app;
    engine::Object& eye = *app.stage().Create("Main Camera");
    eye.tag = "MainCamera";
    auto& camera = *eye.Add<engine::Camera>();
    auto& controller = *eye.Add<GuildWarBattleFieldCameraController>();
    controller.Init(GuildWarMapInfo(40, 30).Size());
    Util::UseInput(true);
    app.Step();
    EXPECT_FLOAT_EQ(camera.size(), 3.6f);
    const Vec2 half = controller.HalfWorldMap();
    EXPECT_GT(half.x, 17) << "the view includes the clouds around the land";

    controller.MoveCamera({100, -100});
    // At 16:9 a size of 3.6 shows 6.4 to each side, so the centre stops 6.4 short of the edge.
    EXPECT_FLOAT_EQ(eye.position().x, half.x - 3.6f * 16 / 9);
    EXPECT_FLOAT_EQ(eye.position().y, 3.6f - half.y);
    // A pinch may go beyond the limits, but not for long.
    const auto touch = [&](engine::TouchPhase phase, float distance) {
        app.input().PushTouch(0, phase, {640 - distance, 360});
        app.input().PushTouch(1, phase, {640 + distance, 360});
        app.Step();
    };
    touch(engine::TouchPhase::began, 300);
    // The fingers go from 600 apart to 120, which would zoom out five times, from 3.6 to 18, if
    // nothing held it back.
    touch(engine::TouchPhase::moved, 60);
    EXPECT_TRUE(controller.isPinching());
    EXPECT_GT(camera.size(), 9.6f);
    EXPECT_LT(camera.size(), 10.1f);
    touch(engine::TouchPhase::ended, 60);
    app.Step(60);
    EXPECT_NEAR(camera.size(), 9.571f, 0.01f) << "the camera shows the land's whole width";
    EXPECT_FLOAT_EQ(eye.position().x, controller.ClampPosition(eye.position().xy()).x);
}
