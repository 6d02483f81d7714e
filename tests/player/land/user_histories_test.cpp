/*
 * Turns a flat list of battles into a history by town, cut into stretches between changes of
 * owner, and checks the sums of each stretch. Both the stretches and the battles in them run from
 * the newest to the oldest. Honour can be claimed once per stretch, so the order of the calls on
 * it matters.
 */
#include "player/land/user_histories.h"

#include <gmock/gmock.h>

#include "support/known_player.h"

using testing::ElementsAre;

TEST(UserHistories, BeginAnewWhereTheTownChangesHands) {
    KnownPlayer player{{"AutoTexts", "id:int\ttxt:text\n12\t항복하라"}};
    // Town 3 is defended in 1, lost in 3 and won back in 4. The loss still closes the older
    // stretch, [3, 1], and the attack of player 7 opens the newer one.
    player.Take(R"({"user":{"user_id":7},"history":{"upserted":[
        {"srl":1,"town_id":3,"atk_user_id":8,"def_user_id":7,"steal_food":4,"honor":10,"msg":"12"},
        {"srl":2,"town_id":4,"atk_user_id":8,"def_user_id":7},
        {"srl":3,"town_id":3,"atk_user_id":8,"def_user_id":7,"win_yn":"Y","honor":20,"msg":"13"},
        {"srl":4,"town_id":3,"atk_user_id":7,"def_user_id":8,"win_yn":"Y","steal_food":6,"honor":30,
         "reward_receive_date":"2020-03-01 00:00:00","reg_date":"0000-00-00 00:00:00"}]}})");
    const auto& history = player.mine.histories->battleHistory;
    ASSERT_EQ(history.size(), 2u);
    const auto ofTown = history.Get(3);
    ASSERT_EQ(ofTown->battleLists.size(), 2u);

    const BattleList& regained = ofTown->battleLists[0];
    EXPECT_EQ(regained.battles[0].battleResult, BattleResultType::AttackSuccess);
    EXPECT_EQ(regained.battles[0].time, DateTime::MinValue);
    EXPECT_EQ(std::pair(regained.foodGain(), regained.foodLoss()), std::pair(6, 0));
    EXPECT_EQ(std::pair(regained.totalHonor(), regained.honor()), std::pair(30, 0))
        << "the honour was claimed before";

    BattleList& lost = ofTown->battleLists[1];
    EXPECT_EQ(lost.battles[0].battleResult, BattleResultType::DefenceFailed);
    // A msg that is an id in AutoTexts gives the text of that row; 13 has no row and is shown as
    // it came.
    EXPECT_EQ(std::pair(lost.battles[1].message().Build(), lost.battles[0].message().Build()),
              std::pair(std::string("항복하라"), std::string("13")));
    EXPECT_EQ(std::pair(lost.winCount(), lost.loseCount()), std::pair(1, 1));
    // Written before the claim, since GotRewards empties the honour: 20 + 10 the first time and 0
    // after that.
    JsonWriter unclaimed;
    unclaimed.Write(lost);
    EXPECT_EQ(unclaimed.text(), "[3,1]");
    EXPECT_EQ(lost.GotRewards(), 30);
    EXPECT_EQ(lost.GotRewards(), 0);

    // An empty list doesn't leave the history alone but clears it.
    player.Take(R"({"history":{"upserted":[]}})");
    EXPECT_TRUE(history.empty());
}
