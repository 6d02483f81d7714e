/*
 * Draws the weather from a map's climate with scripted random numbers, then checks the weather,
 * the events raised and the history. Changes of weather are recorded, and can be written out or
 * reverted.
 */
#include "battle/field/battle_weather.h"

#include <gtest/gtest.h>

#include "core/battle/random_generater.h"
#include "support/sample_battle.h"

TEST(BattleWeather, FollowsTheClimate) {
    SampleBattle battle{
        {},
        {{"BattleMaps", SampleBattle::Sheet("id:int weather:int\n4 9")},
         {"Weathers", SampleBattle::Sheet("id:int serenity:int cloud:int rain:int\n9 50 30 10")}}};
    GeoMan::instance().mapID = 4;
    BattleWeather& sky = BattleWeather::instance();
    sky.InitWeather();
    int changes = 0, announcements = 0;
    sky.OnWeatherChanged.Add([&] { ++changes; });
    sky.OnWeatherAnnounced.Add([&] { ++announcements; });
    // Each draw takes the next of these numbers, in thousandths of a percent.
    RandomGenerater::SetRandomList(std::vector{49999, 50000, 79999, 80000, 90000});
    std::vector<Zorvik::Weather> drawn;
    for (int i = 0; i < 5; ++i) {
        sky.SetWeather(Zorvik::Weather::random);
        drawn.push_back(runningBattle.weather);
    }
    RandomGenerater::ClearList();
    using enum Zorvik::Weather;
    // The weights 50, 30 and 10 add up to bounds at 50000, 80000 and 90000. So 49999 is still
    // serenity, 50000 is cloud, and 90000 lies past the last bound and keeps the rain.
    EXPECT_EQ(drawn, (std::vector{serenity, cloud, cloud, rain, rain})) << "the last draw changes nothing";
    EXPECT_EQ(changes, 5);
    // Only serenity to cloud and cloud to rain are announced, though the change event fires on all
    // five draws.
    EXPECT_EQ(announcements, 2);
    EXPECT_EQ(BattleWeather::GetFireRates().extinguish, 0.9f);

    const auto& records = BattleRecorder::Manager::history.curTurn()->actions;
    ASSERT_EQ(records.size(), 2u);
    OptimizedBinaryWriter writer;
    writer.Write(*records[1]);
    EXPECT_EQ(writer.bytes(), (std::vector<std::uint8_t>{31, 4, 8}));
    records[1]->_Revert();
    EXPECT_EQ(runningBattle.weather, cloud);
    EXPECT_EQ(records.size(), 2u);
    EXPECT_EQ(announcements, 2);
}
