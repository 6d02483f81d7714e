/*
 * Takes the weather view from sun through five other kinds of weather and checks what it puts on
 * the camera, into the world and into a tooltip. SetWeather makes each change, and the view gets
 * 100 steps to follow. The battle state is a global, filled in at the start and cleared at the
 * end.
 */
#include "battle/show/weather_view.h"

#include <gtest/gtest.h>

#include "battle/field/battle_weather.h"
#include "core/battle/running_battle.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/objects/stage.h"
#include "engine/objects/template.h"
#include "support/known_player.h"
#include "ui/construction.h"
#include "ui/ui_label_localized.h"

TEST(WeatherView, ShowsTheWeather) {
    KnownPlayer player;
    engine::Application& app = player.app;
    runningBattle = {.isBattleStart = true};
    Util::InstantiateOn(app.templates().Load("Prefabs/UI/Root"), nullptr);
    const auto make = [&](const char* xml) {
        return app.stage().Instantiate(*app.templates().Read(xml, "test"));
    };
    make(R"(<object name="Main Camera" tag="MainCamera"><Camera size="3.6"/></object>)");
    make(
        R"(<object name="Map"><SpriteRenderer sprite="TextureAtlas/BattleMap/BattleMap_3" sortingLayer="BackgroundMap"/>
            </object>)")
        ->SetLocalScale({2, 2});
    engine::Object* const onWorld = make(R"(<object name="WeatherEffectsOnWorld"><WeatherView/></object>)");
    player.app.Step();
    engine::Object& onCamera = player.app.Get("WeatherEffectsOnCamera");
    EXPECT_TRUE(onCamera.Find("Sun"));

    using enum Zorvik::Weather;
    // Cloud has to come last, because the tooltip checked after the loop is the one for cloud.
    for (const Zorvik::Weather weather : {rain, storm, snow, fog, cloud}) {
        BattleWeather::instance().SetWeather(weather);
        player.app.Step(100);
        // A single child means that the new effect has replaced the one before it and not joined
        // it.
        EXPECT_EQ(onCamera.childCount(), 1);
        EXPECT_EQ(onWorld->childCount(), weather == cloud ? 1 : 0);
        if (weather == rain) player.app.SavePicture("weather");
    }
    EXPECT_EQ(player.app.Get("TurnToolTip/ToolTip_cloud/Label01").Get<engine::Label>()->text(),
              "흐린 날입니다.");
    player.app.Step(300);
    EXPECT_FALSE(app.stage().Find("TurnToolTip"));
    runningBattle = {};
}
