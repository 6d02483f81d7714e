/*
 * Checks three kinds of help around players: fetching an opponent from the server through a
 * coroutine, telling which user id a battle side belongs to, and choosing equipment from the
 * tables by a hero's level. The side's owner depends on shared state, namely the shown scene, the
 * battle mode, the data of both players and runningMatch, so that test sets them up before it
 * asks.
 */
#include "player/user_data_util.h"

#include <gmock/gmock.h>

#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "data/tables/jobs.h"
#include "player/contests/opponent_user_data.h"
#include "player/user_data_set.h"
#include "support/content_folder.h"
#include "support/logged_in_player.h"

using testing::ElementsAre;

TEST(UserDataUtil, FetchesTheOpponent) {
    LoggedInPlayer player;
    std::vector<std::string> told;
    // Runs one request to its end. The application is stepped until the coroutine has stopped, so
    // the checks after each call see the final state.
    const auto request = [&] {
        // The list is a parameter, not a capture: parameters are kept in the coroutine's own
        // frame, while captures live in the lambda object, which may end before the coroutine
        // does.
        const auto wait = [](std::vector<std::string>& told) -> engine::Routine {
            told.push_back(co_await UserDataUtil::RequestOpponentUserData(9) ? "loaded" : "failed");
        };
        const auto waiting = HttpRequest::instance().StartRoutine(wait(told));
        EXPECT_TRUE(player.app.StepUntil([&] { return !waiting.IsRunning(); }));
    };
    player.replies["/user/getOpponentData"] =
        R"({"success":true,"packet":{"opponentData":{"user":{"user_id":9},"soldiers":{"upserted":[{"srl":1}]}}}})";
    request();
    EXPECT_EQ(UserData::Of(9), &OpponentUserData::instance());
    // Holding the old object keeps its address in use, so the new object can't get the same one
    // and comparing the pointers is meaningful.
    const auto before = OpponentUserData::instance().shared_from_this();
    request();
    EXPECT_NE(before.get(), &OpponentUserData::instance()) << "the next opponent gets a new object";

    // A reply that succeeds but brings no user counts as failed, just like one whose success is
    // false.
    player.replies["/user/getOpponentData"] = R"({"success":true,"packet":{"opponentData":{}}})";
    request();
    EXPECT_EQ(UserData::Of(9), &OpponentUserData::instance())
        << "the last opponent stays until another has come";
    player.replies["/user/getOpponentData"] = R"({"success":false})";
    request();
    EXPECT_THAT(told, ElementsAre("loaded", "loaded", "failed", "failed"));
}

TEST(UserDataUtil, KnowsWhoseUnitsASideHas) {
    const ContentFolder content{{"Scenes/BattleMap.xml", "<scene/>"}};
    TestApplication app{content};
    MyUserData::instance().Deserialize(ParseJson(R"({"user":{"user_id":70}})"));
    OpponentUserData::instance().Deserialize(ParseJson(R"({"user":{"user_id":90}})"));
    // These ids differ from 70 and 90 above, so each result shows which source it was taken from.
    runningMatch.hostUid = 71;
    runningMatch.opponentUid = 91;
    EXPECT_EQ(UserDataUtil::Side2UId(Zorvik::UnitSide::OWN), 4u)
        << "the side is an event's while no battle is shown";
    app.LoadScene("BattleMap");
    app.Step(2);
    using EnumData::BattleMode;
    // Owners are listed by side, 0 to 4. Siege takes sides 0 and 2 from the data of the two
    // players, Instance gives 2 for side 2, and Competition_Brawl takes both from runningMatch.
    const struct {
        BattleMode mode;
        std::vector<std::uint64_t> owners;
    } cases[] = {{BattleMode::Siege, {70, 1, 90, 3, 0}},
                 {BattleMode::Instance, {70, 1, 2, 3, 0}},
                 {BattleMode::Competition_Brawl, {71, 1, 91, 3, 0}}};
    for (const auto& [mode, owners] : cases) {
        SceneDataPipe::instance().SetBattleMode(mode);
        std::vector<std::uint64_t> uids;
        for (int side = 0; side <= 4; ++side)
            uids.push_back(UserDataUtil::Side2UId(static_cast<Zorvik::UnitSide>(side)));
        EXPECT_EQ(uids, owners) << EnumName(mode);
    }
    // The match is shared by the whole program, so its ids are cleared before another test can see
    // them.
    runningMatch = {};
}

TEST(UserDataUtil, ArmsHeroesByTheirLevel) {
    // Both units have job 7, which leads to list 70 for weapons and 71 for armour. Unit 1 has no
    // weapon of its own, unit 2 has 99.
    const SampleData data = {
        {"Units", "id:int\tjobType:int\tweapon:int\n1\t7\t0\n2\t7\t99\n"},
        {"JobTypes", "id:int\tautoWeaponId:int\tautoArmorId:int\n7\t70\t71\n"},
        {"AutoEquips", "id:int\tLv:ints\tequip:ints\n70\t1,10,20\t30,31,32\n71\t50\t40\n"},
        {"Items",
         "id:int\tslot:int\tmaxLv:int\n30\t1\t9\n31\t1\t3\n32\t1\t9\n40\t2\t9\n99\t1\t9\n10\t10\t1\n"}};
    // The last step that the level has reached counts: 15 is past 10 but not 20, so it gives 31.
    // Level 0 lies below the first step and gives 0.
    const std::pair<int, int> cases[] = {{0, 0}, {1, 30}, {15, 31}, {25, 32}};
    for (const auto& [level, itemId] : cases)
        EXPECT_EQ(UserDataUtil::GetAutoEquipItemByLevel(Rows<AutoEquip>()[70], level), itemId) << level;
    const auto items = UserDataUtil::MakeAutoEquipItem(1, 15);
    EXPECT_EQ(items[0]->id, 31);
    // The hero has level 15, but item 31 goes no further than its maxLv of 3.
    EXPECT_LE(items[0]->level(), 3);
    EXPECT_EQ(items[1]->id, 0) << "the class has no armour before level 50";
    EXPECT_EQ(UserDataUtil::MakeAutoEquipItem(2, 15)[0]->id, 99) << "the hero has a weapon of its own";

    UserUnits units;
    const std::uint64_t hero = UserDataUtil::AddNewUserUnit(units, 2, 1, "적장", 0, 15, 0);
    EXPECT_EQ(std::pair(units[hero]->weapon(), units[hero]->realLevel()), std::pair(31, 15));

    UserItems held;
    // Each call adds an item under a new serial, even for the same id. An id that the table lacks
    // gives 0, while item 10, which exists but belongs to slot 10, throws.
    const std::uint64_t srl = UserDataUtil::MakeNewEquipable(held, 30, 2);
    EXPECT_EQ(held[srl]->id, 30);
    EXPECT_NE(UserDataUtil::MakeNewEquipable(held, 30, 2), srl);
    EXPECT_EQ(UserDataUtil::MakeNewEquipable(held, 12345, 2), 0u);
    EXPECT_THROW(UserDataUtil::MakeNewEquipable(held, 10, 2), std::invalid_argument);
}
