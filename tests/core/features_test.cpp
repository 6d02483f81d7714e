/*
 * Looks features up by name or id and checks what they are worth. Row gives a tech or a VIP
 * feature out of the current tables, ValueAtLevel and LevelWithValue translate between level and
 * value, and Manager answers for a given player of the running match. SampleData supplies small
 * tables for the length of a test.
 */
#include "core/features.h"

#include <gtest/gtest.h>

#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "data/tables/lords.h"
#include "sample_data.h"
#include "support/test_application.h"

using namespace Features;

TEST(Features, AreWorthWhatTheirTablesTell) {
    const SampleData data = {{"Teches",
                              "id:int\tname:text\tval:ints\n"
                              "2500001\t둔전\t5,10,15\n"
                              "2500002\t봉화\t\n"},
                             {"VipFeatures",
                              "id:int\tname:text\tdescCountry:int\tvipLV:ints\tval:ints\n"
                              "2400001\t전체징수\t11111\t1,5,10\t10,20,30\n"
                              "2400002\t닫힘\t1\t1\t1\n"}};
    const Tech &farming = *Row("둔전").tech, &beacons = *Row(2500002).tech;
    const VipFeature& harvest = *Row("전체징수").vip;
    // A tech takes the value at its level, counted from 1; level 0 gives the first one, and a
    // level beyond the list, or an empty list, gives the level itself. A VIP feature takes the
    // value of the highest step reached: 12 is past step 10, so 30. Backwards, 25 covers the 20 of
    // level 5 but not the 30 of level 10.
    const struct {
        int is, expected;
    } cases[] = {
        {ValueAtLevel(farming, 0), 5},     {ValueAtLevel(farming, 2), 10},  {ValueAtLevel(farming, 4), 4},
        {ValueAtLevel(beacons, 2), 2},     {ValueAtLevel(harvest, 0), 0},   {ValueAtLevel(harvest, 5), 20},
        {ValueAtLevel(harvest, 12), 30},   {LevelWithValue(harvest, 5), 0}, {LevelWithValue(harvest, 25), 5},
        {LevelWithValue(harvest, 30), 10},
    };
    for (const auto& [is, expected] : cases) EXPECT_EQ(is, expected);
    EXPECT_EQ(Manager::GetLockedMessage("전체징수").Build(), "Vip Lv 1 부터 이용 가능합니다.");
    EXPECT_TRUE(Manager::GetLockedMessage("둔전").IsEmpty());
    EXPECT_FALSE(Row("닫힘").vip) << "not offered in this country";
    EXPECT_FALSE(Row(2400002).vip);
}

TEST(Features, FollowAReloadOfTheGameData) {
    // This lookup fails before there are tables. The failure must not be remembered, or the next
    // one would fail too.
    EXPECT_FALSE(Row("둔전").tech);
    const SampleData data = {{"Teches", "id:int\tname:text\n7\t둔전"}};
    EXPECT_EQ(Row("둔전").tech->id, 7);
}

TEST(Features, GoByTheResearchThatAMatchBeganWith) {
    const SampleData data = {{"Teches", "id:int\tname:text\tval:ints\n7\t둔전\t5,10"}};
    TestApplication app;
    SceneDataPipe& battle = SceneDataPipe::instance();
    battle.SetBattleMode(EnumData::BattleMode::Competition_Brawl);
    // 1001 has tech 7 at level 2, the second value, 10. 1002 has no research.
    runningMatch.techs = {{1001, {{7, 2}}}, {1002, {}}};
    EXPECT_TRUE(Manager::IsEnabled("둔전", 1001));
    EXPECT_EQ(Manager::GetValue("둔전", 1001), 10);
    EXPECT_FALSE(Manager::IsEnabled("둔전", 1002));
    // Not researched means 0 here, although ValueAtLevel gives the first value for level 0.
    EXPECT_EQ(Manager::GetValue("둔전", 1002), 0);
    // The match is a global, so it is emptied for the tests that follow.
    runningMatch = {};
}
