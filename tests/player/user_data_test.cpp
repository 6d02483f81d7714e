/*
 * Feeds server replies as JSON text to the one MyUserData instance and checks three results: the
 * id under which UserData::Of finds it, the callbacks it raises and their order, and the summary
 * text it makes for the log. The replies within a test build on each other, so their order
 * matters.
 */
#include "player/user_data.h"

#include <gmock/gmock.h>

#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "player/user_data_set.h"
#include "sample_data.h"
#include "support/test_application.h"

using testing::ElementsAre;

namespace {

struct UserDataTest : testing::Test {
    static void Take(const std::string& myData) { MyUserData::instance().Deserialize(ParseJson(myData)); }

    const SampleData data;
    TestApplication app;
    MyUserData& mine = MyUserData::instance();
};

}  // namespace

TEST_F(UserDataTest, IsFoundByTheIdThatTheServerTells) {
    // Before the first reply the player is already found under 512. The reply below moves the same
    // object to 7, and 512 then finds nobody.
    EXPECT_EQ(UserData::Of(512), &mine);
    Take(R"({"user":{"user_id":7}})");
    EXPECT_EQ(UserData::Of(7), &mine);
    EXPECT_EQ(UserData::Of(512), nullptr);

    const engine::LogCapture log;
    Take(R"({"user":{"user_id":8,"gold":"plenty"}})");
    EXPECT_EQ(UserData::Of(8), &mine) << "the new id counts though the rest can't be read";
    EXPECT_TRUE(log.Has("gold"));

    UserDataSet::instance().DestroyMyUserData();
    EXPECT_EQ(UserData::Of(8), nullptr);
    EXPECT_EQ(UserData::Of(), nullptr);
}

TEST_F(UserDataTest, TellsWhatThePlayerHasAfterEachReply) {
    std::vector<std::string> told;
    const auto note = [&](const char* what) {
        // The list is held by reference so that the callbacks write into one place. The pointer is
        // copied, because the parameter is gone once note returns.
        return [&told, what](int amount) { told.push_back(what + std::to_string(amount)); };
    };
    mine.OnFameUpdated.Add(note("fame "));
    mine.OnSilverUpdated.Add(note("silver "));
    mine.OnFoodsUpdated.Add(note("food "));
    mine.items->deserializeCallback.Add([&] { told.push_back(mine.info->nationName); });
    Take("{}");
    EXPECT_FALSE(mine.online);
    // Without data the amounts stand at -1. The callbacks run as food, silver, fame, not in the
    // order in which they were added, and the one for items stays quiet.
    EXPECT_THAT(told, ElementsAre("food -1", "silver -1", "fame -1"));

    told.clear();
    Take(
        R"({"items":{"upserted":[{"srl":1}]},"auth":{"nation_name":"강변"},"user":{"silver":30,"food":"5"}})");
    EXPECT_TRUE(mine.online);
    EXPECT_THAT(told, ElementsAre("강변", "food 5", "silver 30", "fame -1"))
        << "the account's name comes before the goods";
}

TEST_F(UserDataTest, SumsUpHowFarThePlayerHasCome) {
    // Only item 2 is enhanced, matched by item_srl to srl 2, so the single lv12armor expected
    // below comes from it. The whole text is compared, which fixes the order and spelling of its
    // keys too.
    const SampleData treasures = {{"Items",
                                   "id:int\tslot:int\ttresureType:int\ttier:int\n"
                                   "1\t4\t2\t7\n2\t5\t3\t7\n3\t10\t0\t7\n"}};
    Take(R"({"items":{"upserted":[{"srl":1,"item_id":1},{"srl":2,"item_id":2},{"srl":3,"item_id":3}]},
             "treasureEnhances":{"upserted":[{"item_srl":2,"level":12}]}})");
    EXPECT_EQ(mine.GetInfoUserDataForZtLog(),
              R"({"unit":{"lv99":0},"treasure":{"tier1":0,"tier2":0,"tier3":0,"tier4":0,"tier5":0,"tier6":0,)"
              R"("tier7":1,"unit":1,"lv12weapon":0,"lv12armor":1,"lv12kit":0},)"
              R"("rune":{"tier4euipped":0,"tier4nonequipped":0,"lv4":0,"set":0}})");
}
