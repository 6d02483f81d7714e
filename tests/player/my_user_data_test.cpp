/*
 * Asks for silver and food to be bought with gold, and checks which requests go out and what the
 * callback hears.
 */
#include "player/my_user_data.h"

#include <gmock/gmock.h>

#include "support/logged_in_player.h"

using testing::ElementsAre;
using testing::EndsWith;

TEST(MyUserData, BuysWhatIsMissingWithGold) {
    LoggedInPlayer player;
    player.Take(R"({"user":{"user_id":7,"gold":2,"silver":200}})");
    std::vector<bool> told;
    const auto note = [&](bool worked) { told.push_back(worked); };
    // With 200 silver in hand, 501 are missing here and 500 in the next call; 2 gold pay for 500
    // at most. This call sends nothing and does not call back.
    player.mine.ExchangeByGold(701, 0, note);
    player.mine.ExchangeByGold(700, 0, note);
    ASSERT_TRUE(player.app.StepUntil([&] { return told.size() == 1; }));
    // Set only after the first answer has arrived, so that the refusal meets the second purchase.
    player.replies["/goods/ExchangeGoods"] = R"({"success":false,"errorType":"no gold"})";
    player.mine.ExchangeByGold(100, 1, note);
    ASSERT_TRUE(player.app.StepUntil([&] { return told.size() == 2; }));
    EXPECT_THAT(told, ElementsAre(true, false));
    EXPECT_THAT(player.heard,
                ElementsAre(EndsWith(R"("silver":700,"food":0})"), EndsWith(R"("silver":100,"food":1})")))
        << "701 would cost more gold than the player has";
}
