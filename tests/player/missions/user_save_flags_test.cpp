/*
 * Follows save flags from the moment they are set to the places that use them: the device's
 * preferences, the ambition, interactive storybooks and the battle report. The fixture is itself a
 * known player with user_id 7, and its tables decide by useType where a flag is kept and by the
 * value columns how far it moves the ambition. Flags kept on the device join the others only when
 * a reply carries a saveFlags part, which is why several tests take an empty one.
 */
#include "player/missions/user_save_flags.h"

#include <gmock/gmock.h>

#include "core/battle/running_battle.h"
#include "core/tutorial_util.h"
#include "engine/device/preferences.h"
#include "engine/files/files.h"
#include "player/contests/opponent_user_data.h"
#include "player/missions/user_interactives.h"
#include "player/missions/user_scenarios.h"
#include "support/known_player.h"

namespace {

// The 7 is the user_id that the fixture takes in its constructor. The same name serves as the
// preferences key and as the name of the older file.
constexpr const char* localKey = "localSetting_7.xml";

// The ambition moves in the scenarios 1 and 2, of one chart; 3 stands at its top again.
struct UserSaveFlagsTest : testing::Test, KnownPlayer {
    UserSaveFlagsTest()
        : KnownPlayer{
              {"Scenarios",
               "id:int\tStorybookId:int\tchartRow:int\tneedAmbition:text\n1\t6100002\t1\tNone\n"
               "2\t6100002\t1\tPlus\n3\t6100002\t2\tMinus\n4\t6100002\t1\tNone"},
              {"SaveFlags",
               "id:int\tuseType:int\tuseScenarioId:int\torderInScenario:int\tscenarioFlag:int\t"
               "value0_Ambition:int\tvalue1_Ambition:int\n"
               "31\t1\t1\t1\t9\t10\t-20\n32\t4\t1\t2\t0\t0\t5\n33\t3\t0\t0\t0\t0\t0\n34\t2\t0\t0\t0\t0\t0"}} {
        Take(R"({"user":{"user_id":7}})");
    }
    UserSaveFlags& flags = *mine.saveflags;
};

}  // namespace

TEST_F(UserSaveFlagsTest, AreKeptOnTheDeviceWhereTheServerDoesNot) {
    // Flag 31 has a row with useType 1 and is not written to the device. Flag 99 has no row at all
    // and is written, as is 33, which is registered as the client's.
    flags.RegisterSaveFlag(31, 1);
    flags.RegisterSaveFlag(99, 4);
    flags.RegisterClientSaveFlag(33, 2);
    EXPECT_EQ(app.preferences().GetText(localKey),
              R"({"saveFlags":[{"flag_id":99,"save_value":4},{"flag_id":33,"save_value":2}]})");
    // Empties the flags in memory only; the text in the preferences stays and is read again below.
    flags.Clear();
    Take("{}");
    EXPECT_TRUE(flags.empty()) << "the device's flags come with the server's";
    Take(R"({"saveFlags":{}})");
    EXPECT_EQ(flags.GetSaveFlagValue(33), 2);
    EXPECT_FALSE(flags[31]);

    UserSaveFlags& others = *OpponentUserData::instance().saveflags;
    others.Deserialize(ParseJson(R"({"saveFlags":{}})"));
    EXPECT_TRUE(others.empty()) << "the device's flags are only the player's";
}

TEST_F(UserSaveFlagsTest, MoveFromTheFileOfEarlierVersions) {
    ASSERT_TRUE(app.files().Write(localKey, R"({"saveFlags":[{"flag_id":33,"save_value":1}]})"));
    int changes = 0;
    // Added before the first reply, so the count covers the flags that come out of the file.
    flags.deserializeCallback.Add([&] { ++changes; });
    Take(R"({"saveFlags":{}})");
    EXPECT_EQ(flags.GetSaveFlagValue(33), 1);
    EXPECT_FALSE(app.files().Exists(localKey));
    EXPECT_TRUE(app.preferences().HasKey(localKey));
    Take(R"({"saveFlags":{}})");
    EXPECT_EQ(changes, 1) << "the second reply brings no new flag";
}

TEST_F(UserSaveFlagsTest, DecideTheAmbition) {
    EXPECT_EQ(mine.scenarios->ambition, 16);
    // Both values are 1, so the value1 column applies: from a start of 50, flag 31 takes off 20
    // and flag 32 adds 5, which makes 35. That is too low for the scenario that needs Plus and
    // suits the one that needs Minus.
    Take(R"({"saveFlags":{"upserted":[{"flag_id":31,"save_value":1},{"flag_id":32,"save_value":1}]}})");
    EXPECT_EQ(mine.scenarios->ambition, 35);
    EXPECT_FALSE(Util::IsAvailableScenario(2, EnumData::ScenarioModeLevel::Normal));
    EXPECT_TRUE(Util::IsAvailableScenario(3, EnumData::ScenarioModeLevel::Normal));
    EXPECT_TRUE(Util::IsAvailableScenario(4, EnumData::ScenarioModeLevel::Normal));
    // Flags count in the order of orderInScenario. With true the flag's own change is included, 50
    // - 20 = 30; with false the sum stops just before it, at 50.
    EXPECT_EQ(flags.GetAmbientBySaveFlag(31, true), 30);
    EXPECT_EQ(flags.GetAmbientBySaveFlag(31, false), 50);
    EXPECT_EQ(flags.GetAmbientBySaveFlag(32, true), 35);
    // Both flags with an ambition name scenario 1 in useScenarioId, and none names scenario 2.
    EXPECT_TRUE(flags.IsUsedSaveFlag(1));
    EXPECT_FALSE(flags.IsUsedSaveFlag(2));
}

TEST_F(UserSaveFlagsTest, OfInteractiveStorybooksStandApart) {
    using enum EnumData::ScenarioModeLevel;
    // The storybook keeps its own flags for each mode; mode_level 1 is Hard. A value may come as a
    // string.
    Take(R"({"interactives":{"upserted":[{"srl":1,"storybook_id":6100002,"mode_level":1,"cur_scenario_id":2,
        "info":[{"id":31,"value":"0"},{"id":32,"value":4}]}]}})");
    const UserInteractives& interactives = *mine.interactives;
    // Flag 31 is 0 here, so its value0 of 10 applies: 50 + 10 = 60. Flag 32 holds 4, for which
    // there is no value column, and adds nothing. Normal has no record and stays at 50.
    EXPECT_EQ(interactives.GetCurrentAmbition(6100002, 0, Hard), 60);
    EXPECT_EQ(interactives.GetCurrentAmbition(6100002, 0, Normal), 50);
    // A flag set to 0 must be told apart from one that was never set, hence the optional.
    EXPECT_EQ(interactives.GetInteractiveSaveflag(6100002, Hard, 31), 0);
    EXPECT_EQ(interactives.GetInteractiveSaveflag(6100002, Hard, 99), std::nullopt);
    EXPECT_TRUE(interactives.IsUsedSaveFlag(1, Hard));
    EXPECT_FALSE(interactives.IsUsedSaveFlag(1, Normal));

    Take(R"({"interactives":{"upserted":[{"srl":1,"cur_scenario_id":3}]}})");
    EXPECT_EQ(interactives.GetInteractiveSaveflagValue(6100002, Hard, 32), 4)
        << "the flags stay when a reply lacks \"info\"";
    // An "info" that is present but empty replaces the whole list, whereas the scenario reached,
    // which this reply leaves out, is kept.
    Take(R"({"interactives":{"upserted":[{"srl":1,"info":[]}]}})");
    EXPECT_EQ(interactives.GetInteractiveSaveflag(6100002, Hard, 32), std::nullopt);
    EXPECT_EQ(interactives.GetCurScenarioId(6100002, Hard), 3);
}

TEST_F(UserSaveFlagsTest, GoIntoTheReportOfTheBattleInWhichTheyWereSet) {
    Take(R"({"items":{"upserted":[{"srl":5,"item_id":3050001,"amount":2}]}})");
    // Set before the battle scene is loaded, so this 1 must not show up in the report; only the 0
    // set afterwards does.
    flags.RegisterSaveFlag(31, 1);
    {
        const engine::LogCapture noScene;
        app.LoadScene("BattleMap");
        app.Step();
    }
    flags.RegisterSaveFlag(31, 0);
    flags.RegisterSaveFlag(34, 1);  // the server sets this one itself
    // Item 5 is registered twice but makes one entry, and 6 makes none, as the player owns no item
    // with that serial.
    for (const std::uint64_t item : {5, 5, 6}) mine.battleResult.RegisterItem(item);
    mine.battleResult.RegisterRelations(8);
    JsonWriter writer;
    // Turns are counted from 0 while the report counts from 1, so this becomes turn 1.
    runningBattle.currentTurn = 0;
    writer.Write(mine.battleResult);
    // The running battle is global. It is reset only after the report is written, so that its turn
    // does not reach later tests.
    runningBattle = {};
    const json::value report = ParseJson(writer.text());
    EXPECT_EQ(report.at("items").as_array().size(), 1u);
    EXPECT_EQ(ToJson(report.at("saveFlags")), R"([{"flag_id":31,"save_value":0}])");
    EXPECT_EQ(ToJson(report.at("relation")), "[8]");
    EXPECT_EQ(report.at("turn"), 1);
}
