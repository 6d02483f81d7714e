/*
 * Checks how battle map objects, the colour cover over the map and its decorations follow the
 * state of the battle. The tests change that state through GeoMan, new BattleMapFade objects and
 * BattleWeather, then look at the scene objects that answer. The managers are shared instances,
 * and each test creates a KnownPlayer before it touches them.
 */
#include "battle/show/map_object_view.h"

#include <gtest/gtest.h>

#include "battle/field/battle_map_object.h"
#include "battle/field/battle_weather.h"
#include "battle/field/map_loader.h"
#include "battle/show/battle_map_fade.h"
#include "core/battle/running_battle.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/objects/stage.h"
#include "engine/objects/template.h"
#include "support/known_player.h"

TEST(MapObjectView, ShowsWhatStandsOnTheMap) {
    KnownPlayer player;
    engine::Application& app = player.app;
    const auto make = [&](const char* xml) {
        return app.stage().Instantiate(*app.templates().Read(xml, "test"));
    };
    make(R"(<object name="Main Camera" tag="MainCamera"><Camera size="7"/></object>)");
    make(R"(<object name="Map" position="-0.48,-0.48" scale="2,2">
                <SpriteRenderer sprite="TextureAtlas/BattleMap/BattleMap_20" sortingLayer="BackgroundMap"/></object>)");
    MapLoader::instance().Load(4000020);
    engine::Object* const objects = make(R"(<object name="BattleMapObjects"><BattleMapObjects/></object>)");
    player.app.Step();
    EXPECT_EQ(objects->childCount(), 1) << "the map brings the gate, and the script builds the castle";

    // The reference is still used after three more objects are created below, so creating one must
    // not move those already there.
    BattleMapObject& fence = GeoMan::instance().CreateNewMapObject({.id = 4300020, .pivotPos = {3, 9}});
    GeoMan::instance().CreateNewMapObject({.id = 4300383, .pivotPos = {12, 9}});
    GeoMan::instance().CreateNewMapObject({.id = 4300021, .pivotPos = {14, 9}});
    // The figure is there without a step, and the checks further down dereference it.
    ASSERT_TRUE(fence.figure);
    player.app.Step(10);
    BattleMapObject& castle = GeoMan::instance().CreateNewMapObject({.id = 4300001, .pivotPos = {8, 6}});
    player.app.Step(2);
    const auto* const banners = castle.figure->object().Get<engine::SpriteRenderer>();
    // Kept before the castle changes sides, because the new owner shows as another material on the
    // same renderer.
    const auto enemys = banners->material;
    castle.ChangeOwner(Zorvik::UnitSide::OWN);
    player.app.SavePicture("map_objects");
    EXPECT_NE(banners->material, enemys);
    // Breaking takes time: one step later the figure is still active, and 60 further steps must be
    // enough to put it away.
    fence.ChangeStatus("event", "break", false);
    player.app.Step();
    EXPECT_TRUE(fence.figure->object().IsActiveSelf()) << "the fence is still falling";
    player.app.Step(60);
    EXPECT_FALSE(fence.figure->object().IsActiveSelf());
    fence.ChangeStatusByEvent(1);
    player.app.Step();
    EXPECT_TRUE(fence.figure->object().IsActiveSelf());
}

TEST(BattleMapFade, TheLastObjectDecidesTheColour) {
    KnownPlayer player;
    const auto make = [&](const char* xml) {
        return player.app.stage().Instantiate(*player.app.templates().Read(xml, "test"));
    };
    make(R"(<object name="Night"><BattleMapFade from="00000000" to="000000FF" duration="0.2"/></object>)");
    const auto* const cover =
        BattleMapFadeManager::instance().object().Find("MapFade")->Get<engine::SpriteRenderer>();
    EXPECT_TRUE(cover->sprite());
    player.app.Step(30);
    EXPECT_EQ(cover->color.a, 1);
    make(R"(<object name="Dawn"><BattleMapFade from="FFFFFFFF" to="FFFFFF00" duration="0.2"/></object>)");
    // No step has run since the second fade was created, so it takes over the shared cover at
    // once: red goes from 0 to 1.
    EXPECT_EQ(cover->color.r, 1);
    player.app.Step(30);
    EXPECT_EQ(cover->color.a, 0);
}

TEST(MapDecorations, FollowTheWeather) {
    KnownPlayer player;
    MapLoader::instance().Load(4000001);
    runningBattle.weather = Zorvik::Weather::rain;
    const auto decorations =
        player.app.templates().Read("<object name=\"decos\"><MapDecorations/></object>", "test");
    // The template has no children of its own, so the first child is one that MapDecorations made.
    engine::Object* const petals = player.app.stage().Instantiate(*decorations)->Child(0);
    EXPECT_FALSE(petals->IsActiveSelf());
    BattleWeather::instance().SetWeather(Zorvik::Weather::serenity);
    EXPECT_TRUE(petals->IsActiveSelf());
    EXPECT_EQ(petals->position().x, 0);
}
