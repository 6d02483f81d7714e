/*
 * Checks where TrySetPosition puts map instances and when the server hears of it. Sample tables
 * fix the places of instances and towns, Cover blocks ground with colliders, and HasAsked steps
 * the app until a request has been heard. The steps of the test build on each other, because the
 * boxes stay on the stage.
 */
#include "world/map/world_map_instance.h"

#include <gmock/gmock.h>

#include "core/battle/coordinate_system.h"
#include "engine/device/collider.h"
#include "player/missions/user_instances.h"
#include "support/logged_in_player.h"

using testing::HasSubstr;

namespace {

// The instances 1 to 4 stand at a place of their own, in a town's place, beside a town, and in a state.
struct WorldMapInstanceTest : testing::Test {
    WorldMapInstanceTest() {
        player.Take(R"({"instances":{"upserted":[{"instance_id":1},{"instance_id":2,"is_new":1},
            {"instance_id":3,"pos_x":1195,"pos_y":910},{"instance_id":4}]}})");
    }
    UserInstance& Of(int id) { return *(*player.mine.instances)[id]; }
    void Cover(engine::Vec2 place, engine::Vec2 size) {
        engine::Object& object = *player.app.stage().Create("town");
        object.SetLayer("WorldMapObject");
        object.SetPosition(Util::GetScreenPosByPixelPos(place).xy());
        object.Add<engine::BoxCollider>()->SetSize(size);
    }
    bool HasAsked() {
        return player.app.StepUntil([&] { return !player.heard.empty(); });
    }

    LoggedInPlayer player;
    // Members are ready before the constructor's body runs, so the tables are in place when the
    // instances are taken in.
    const SampleData data = {
        {"Instances",
         "id:int\tentry:int\teventType:int\ttown:int\tstate:int\tx:int\ty:int\n1\t0\t3\t0\t0\t50\t60\n"
         "2\t1\t3\t7\n3\t2\t3\t7\n4\t3\t3\t0\t5"},
        {"Towns", "id:int\tstate:int\tposition_X:int\tposition_Y:int\n7\t4\t1000\t1000\n8\t5\t3000\t1000"}};
};

}  // namespace

TEST_F(WorldMapInstanceTest, StandsWhereThereIsRoom) {
    using WorldMapInstance::TrySetPosition;
    EXPECT_TRUE(TrySetPosition(Of(1)));
    EXPECT_EQ(std::pair(Of(1).posX, Of(1).posY), std::pair(50, 60));
    EXPECT_TRUE(TrySetPosition(Of(3)));
    EXPECT_EQ(Of(3).posX, 1195) << "the instance keeps its place";
    EXPECT_TRUE(TrySetPosition(Of(2)));
    EXPECT_EQ(Of(2).posX, 1000);
    ASSERT_TRUE(HasAsked()) << "the server is told only of the new instance";
    EXPECT_THAT(player.heard[0], HasSubstr(R"("instID":2,"posX":1000,"posY":1000)"));
    // Emptied so that the next HasAsked can't be satisfied by the old request.
    player.heard.clear();

    // The small box covers the place of instance 3, which therefore moves, and the server is told.
    // The 6 by 6 box around town 7 then leaves it no room.
    Cover({1195, 910}, {0.5f, 0.5f});
    EXPECT_TRUE(TrySetPosition(Of(3)));
    EXPECT_TRUE(HasAsked());
    Cover({1000, 1000}, {6, 6});
    EXPECT_FALSE(TrySetPosition(Of(3)));
    // Instance 4 belongs to state 5, whose town 8 stands at x = 3000, away from both boxes.
    EXPECT_TRUE(TrySetPosition(Of(4)));
    EXPECT_NEAR(Of(4).posX, 3000, 210);
}
