/*
 * Checks the sockets of treasures and the quick slots that put treasures on a hero. The sockets
 * are filled straight from JSON without a player, while the quick slots need a logged-in one,
 * because equipping sends a request and goes on only after the reply. In both tests a pointer
 * taken early is read again after later replies, so records have to be updated in place and not
 * replaced.
 */
#include "player/goods/user_treasures.h"

#include <gmock/gmock.h>

#include "player/units/user_unit.h"
#include "player/user_data_set.h"
#include "support/logged_in_player.h"

using testing::ElementsAre;

TEST(UserTreasureSockets, BelongToTreasures) {
    const SampleData data = {{"Items", "id:int\tunitId:int\n30\t50\n31\t51\n"}};
    UserTreasureSockets sockets;
    // Each call writes to the socket with srl 1, so the later ones change the socket that the
    // first one made.
    const auto take = [&](const std::string& socket) {
        sockets.Deserialize(ParseJson(R"({"treasureSockets":{"upserted":[{"srl":1,)" + socket + "}]}}"));
    };
    // The passives come as JSON inside a JSON string. The two ids are filled up with zeros to five
    // places.
    take(R"("item_srl":300,"suggested_passive":"{\"ids\":[5,7]}")");
    const auto socket = sockets.GetSocketByItemSrl(300);
    ASSERT_TRUE(socket);
    EXPECT_THAT(socket->suggestedPassiveIDs, ElementsAre(5, 7, 0, 0, 0));
    // An object without ids leaves the passives as they were, whereas an empty string sets them
    // back to zero.
    take(R"("suggested_passive":"{}")");
    EXPECT_EQ(socket->suggestedPassiveIDs[1], 7);
    take(R"("suggested_passive":"")");
    EXPECT_EQ(socket->suggestedPassiveIDs[1], 0);

    struct Treasure {
        int id;
        std::uint64_t srl;
    };
    struct BattleUnit {
        int unitId;
        std::vector<Treasure> treasures;
    };
    const auto count = [&](const BattleUnit& unit) {
        return sockets.GetSocketsInMultiplay(std::array{unit}).size();
    };
    // Item 30 is made for unit 50, so treasure 300 brings its socket; 301 has none and adds
    // nothing.
    EXPECT_EQ(count({50, {{30, 300}, {30, 301}}}), 1u);
    EXPECT_EQ(count({50, {{31, 300}}}), 0u) << "the treasure was made for another hero";
}

TEST(UserTreasureQuickSlots, ArePutOnByTheServer) {
    LoggedInPlayer player;
    player.Take(
        R"({"treasureQuickSlots":{"upserted":[{"srl":1,"job_type":4,"deck_id":1,"name":"공격","weapon_tr":300},
                                                      {"srl":2,"job_type":4,"deck_id":2,"kit_tr":300}]}})");
    const UserTreasureQuickSlots& slots = *player.mine.treasureQuickSlots;
    EXPECT_EQ(slots.GetQuickSlots(4).size(), 2u);
    EXPECT_EQ(slots.GetQuickSlotsByItem(300).size(), 2u);
    EXPECT_TRUE(slots.GetQuickSlotsByItem(0).empty()) << "free places hold no item";
    const auto slot = slots.GetQuickSlot(4, 1);
    player.Take(R"({"treasureQuickSlots":{"upserted":[{"srl":1}]}})");
    EXPECT_EQ(slot->name, "") << "a reply without a name removes it";

    UserUnit hero;
    hero.srl = 500;
    int done = 0;
    slot->EquipToUnit(UserDataSet::instance(), hero, [&] { ++done; });
    ASSERT_TRUE(player.app.StepUntil([&] { return done == 1; }));
    // Replaces the reply for the second request only. The callback runs on success alone, so done
    // has to stay at 1.
    player.replies["/user/EquipQuickSlot"] = R"({"success":false})";
    slot->EquipToUnit(UserDataSet::instance(), hero, [&] { ++done; });
    ASSERT_TRUE(player.app.StepUntil([&] { return player.heard.size() == 2; }));
    // The request is heard before its reply is dealt with; these frames give a wrong callback the
    // time to show itself.
    player.app.Step(10);
    EXPECT_EQ(done, 1);
    EXPECT_THAT(player.heard[0], testing::EndsWith(R"("srl":1,"unitSrl":500})"));
}
