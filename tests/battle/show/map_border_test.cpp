/*
 * Sets up the border around a battle map and checks that its east and north boards stand on the
 * map's edges.
 */
#include "battle/show/map_border.h"

#include <gtest/gtest.h>

#include "engine/drawing/camera.h"
#include "engine/objects/stage.h"
#include "engine/objects/template.h"
#include "support/test_application.h"

TEST(MapBorder, FramesTheMap) {
    TestApplication app;
    const auto make = [&](const char* xml) {
        return app.stage().Instantiate(*app.templates().Read(xml, "test"));
    };
    make(R"(<object name="Main Camera" tag="MainCamera"><Camera size="10"/></object>)");
    make(R"(<object name="Map" position="-0.48,-0.48" scale="2,2">
                <SpriteRenderer sprite="TextureAtlas/BattleMap/BattleMap_1" sortingLayer="BackgroundMap"/></object>)");
    MapBorder* const border =
        app.stage().Instantiate(*app.templates().Load("Prefabs/Map/MapBorder"))->Get<MapBorder>();
    border->Setup({20, 14});
    app.Step(300);
    // Half of 20 tiles of 0.96 is 9.6 and half of 14 is 6.72; both boards are shifted by the -0.48
    // at which the map stands.
    EXPECT_NEAR(border->object().Find("EastBoard")->position().x, 9.6 - 0.48, 0.001);
    EXPECT_NEAR(border->object().Find("NorthBoard")->position().y, 6.72 - 0.48, 0.001);
    app.SavePicture("map_border");
}
