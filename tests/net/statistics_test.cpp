/*
 * Checks what the client tells the platform about currencies and items, and in which order offers
 * are requested and shown. A listening platform records the calls; Heard hands them over and
 * empties the record, so each check sees what came since the last one. The events come from
 * comparing the player's data with the copy made by BackUpUserData.
 */
#include "net/statistics.h"

#include <gmock/gmock.h>

#include "net/plugin_manager.h"
#include "support/known_player.h"
#include "support/listening_platform.h"

using testing::ElementsAre, testing::HasSubstr;

namespace {

struct StatisticsTest : testing::Test {
    ~StatisticsTest() override { Platform::SetInstance(nullptr); }
    std::vector<std::string> Heard() { return platform.Heard(); }

    // Begun before the player is built, so that the player already finds it in place.
    ListeningPlatform& platform = ListeningPlatform::Begin();
    KnownPlayer player;
};

}  // namespace

TEST_F(StatisticsTest, TellWhatRepliesHaveChanged) {
    player.Take(R"({"user":{"gold":10,"free_gold":10,"silver":500,"stamp":3,"food":1000,"fame":7},
                    "items":{"upserted":[{"srl":1,"item_id":3043605,"amount":5}]}})");
    Heard();
    PluginManager::BackUpUserData();
    PluginManager::TrackEventByUserData("/nothing");
    EXPECT_THAT(Heard(), ElementsAre());
    player.Take(R"({"user":{"gold":110,"free_gold":110,"silver":450},
                    "items":{"upserted":[{"srl":1,"item_id":3043605,"amount":2}]}})");
    Heard();
    // Gold went from 10 to 110 and is told as 100, the item from 5 to 2 as -3. Silver's fall to
    // 450 has no event of its own, and the fields the reply left out stay 3, 1000 and 7.
    PluginManager::TrackEventByUserData("/shop");
    // Fills empty fields up to the twentieth separator: an event that has used 3 takes substr(3),
    // which leaves 17, so 110 stands in the same place in all three.
    const std::string places(20, ';');
    EXPECT_THAT(Heard(),
                ElementsAre("trackCustomEvent Currency Commodity 1 금전;/shop;획득;" + places.substr(3) +
                                "110;0;0;450;3;1000;7;100;" + std::string(22, ';') + " 0",
                            "trackCustomEvent Item Materials 1 C_3043605;소비;/shop;" + places.substr(3) +
                                "110;0;0;450;3;1000;7;-3;" + std::string(22, ';') + " 0",
                            "trackCustomEvent Item Materials_snapshot 1 0_0_0;0_0;" + places.substr(2) +
                                "110;0;0;450;3;1000;7;0;0;0;0;0;2;0;0;0;0;0;0;0;0;0;0;0;0;0;0;0;0;0; 0"));
}

TEST_F(StatisticsTest, TellOncePerDayHowThePlayersTownsAre) {
    Statistics::TrackEnterWorldmap({}, {});
    Statistics::TrackEnterWorldmap({}, {});
    EXPECT_THAT(Heard(), ElementsAre(HasSubstr("OnceADay EnterWorlmap")));
}

TEST_F(StatisticsTest, OffersAreShownOneAfterTheOther) {
    player.app.MakeUIRoot();
    PluginManager::ShowPlacementContent("First");
    PluginManager::ShowPlacementContent("Second");
    PluginManager::ShowPlacementContent("First");
    EXPECT_FALSE(PluginManager::CheckContentReady("First"));
    EXPECT_THAT(Heard(), ElementsAre("requestPlacement First", "requestPlacement Second"));
    // Second is ready before First, but the order of the requests decides what is shown.
    platform.Tell("OnPlacementReady", "Second");
    platform.Tell("OnPlacementReady", "First");
    player.app.Step(5);
    EXPECT_THAT(Heard(), ElementsAre("showPlacement First"));
    // The purchase names a further placement, Third, which is requested but not reported as ready;
    // Second gets its turn all the same.
    platform.Tell("OnPlacementPurchase", "First\nplacement-Third");
    platform.Tell("OnPlacementDismissed", "First");
    player.app.Step(305);
    EXPECT_THAT(Heard(), ElementsAre("requestPlacement Third", "showPlacement Second"))
        << "a placement that doesn't come in time is given up";
    platform.Tell("OnPlacementDismissed", "Second");
    player.app.Step(2);
    EXPECT_TRUE(PluginManager::CheckContentReady("First")) << "no placement is awaited";
}
