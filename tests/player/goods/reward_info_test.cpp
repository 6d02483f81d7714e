/*
 * Checks how rewards are gathered from two sources: server replies, which give exact counts, and
 * the reward tables, which give ranges from a minimum to a maximum. Replies are read straight into
 * a list, while a reward id is first resolved through its sets of goods, items and time boxes. The
 * later tests merge and filter such lists and look for a treasure ticket in an achievement's
 * reward.
 */
#include "player/goods/reward_info.h"

#include <gmock/gmock.h>

#include "data/tables/missions.h"
#include "support/known_player.h"

TEST(RewardInfo, IsReadFromTheRewardsOfAReply) {
    const SampleData data = {{"Items", "id:int\tslot:int\n30\t1\n31\t10\n"}};
    const auto rewards = RewardInfo::Deserialize(ParseJson(R"({
        "mails":[{"itemID":31,"amount":3}],"goods":[{"goodsType":5}],"items":[{"itemID":"30"},{"itemID":99}],
        "units":[{"unitID":8}],"runes":[{"runeId":7,"passiveId":70,"amount":2}],"timeBoxes":[5,7,5],
        "timeboxslots":[{"index":300,"box_id":6},{"index":301,"box_id":6}]})"));
    // Each reward is told as "type:id x count", so one comparison covers order and content. A
    // missing amount counts as 1, and an id may come as a string, as "30" does.
    std::vector<std::string> told;
    for (const RewardInfo& reward : rewards)
        told.push_back(std::to_string(static_cast<int>(reward.type)) + ":" + std::to_string(reward.id) + "x" +
                       std::to_string(reward.count) + (reward.isMail ? " by mail" : ""));
    // The order is fixed by kind and not by the reply: mails come first in the JSON but last here.
    // The unknown item 99 keeps a place as 0x0. Box 5 is listed twice and becomes 5x2, whereas the
    // two slots with box 6 give a single 6x1.
    EXPECT_THAT(told, testing::ElementsAre("0:5x1", "1:30x1", "1:0x0", "2:8x1", "3:7x2", "4:5x2", "4:7x1",
                                           "4:6x1", "1:31x3 by mail"));
    EXPECT_TRUE(RewardInfo::Deserialize({}).empty());
}

namespace {

struct GameRewards : testing::Test {
    static std::vector<std::string> Told(const std::vector<RewardInfo>& rewards) {
        std::vector<std::string> told;
        for (const RewardInfo& reward : rewards)
            told.push_back(EnumName(reward.type) + std::to_string(reward.id) + ":" +
                           std::to_string(reward.min) + "~" + std::to_string(reward.max));
        return told;
    }
    // Reward 1 uses all three kinds of sets, with item 50 in both of its item sets. Reward 2 has
    // goods only. Map 4 gives reward 2 twice, and scenario 4 is played on map 5.
    KnownPlayer player{
        {"Rewards", "id:int\tsetGood:int\tsetItem:ints\tsetTimeBox:int\n1\t10\t20,21\t30\n2\t11\t\t0"},
        {"SetGoods", "id:int\tgood:ints\tmin:ints\tmax:ints\n10\t1,12\t3,2\t5,2\n11\t1,14\t9,9\t9,9"},
        {"SetItems", "id:int\titem:ints\tmin:ints\tmax:ints\n20\t50\t1\t2\n21\t50,51\t7,1\t7,1"},
        {"SetTimeBoxes", "id:int\ttimeBox:ints\tmin:ints\tmax:ints\n30\t60\t2\t9"},
        {"Items", "id:int\tslot:int\titemType:int\ttier:int\n50\t10\t0\t0\n51\t15\t74\t6\n52\t11\t0\t0"},
        {"EventRewards",
         "id:int\tmapId:int\trewardType:int\trewardId:int\n1\t4\t0\t2\n2\t5\t0\t1\n3\t4\t0\t2"},
        {"Scenarios", "id:int\tBattlemapId:int\n4\t5\n6\t4"}};
};

}  // namespace

TEST_F(GameRewards, TellTheRangesOfTheirSets) {
    using testing::ElementsAre;
    const auto type = EnumData::RewardType::Normal;
    // Item 50 appears once, with the range of set 20; the 7 from set 21 is left out. The time box
    // shows its minimum on both ends, 2~2, although its max column says 9.
    EXPECT_THAT(Told(RewardInfo::GetRewardInfos(1, type)),
                ElementsAre("Good1:3~5", "Good12:2~2", "Item50:1~2", "Item51:1~1", "TimeBox60:2~2"));
    // The factor applies to both ends and fractions are cut off: 3~5 becomes 4.5~7.5 and so 4~7.
    // The time box isn't multiplied.
    EXPECT_THAT(Told(RewardInfo::GetRewardInfos(1, type, 1.5f)),
                ElementsAre("Good1:4~7", "Good12:3~3", "Item50:1~3", "Item51:1~1", "TimeBox60:2~2"));
    EXPECT_THAT(Told(RewardInfo::GetRewardInfos(9, type)), ElementsAre());
    // Two rows for map 4 each bring the two goods of reward 2, and equal rewards aren't merged
    // here.
    EXPECT_EQ(RewardInfo::GetRewardInfosFromBattlemap(4).size(), 4u);
    // Rows whose mapId is the scenario's id 4 bring four rewards, and map 5 brings the five of
    // reward 1.
    EXPECT_EQ(RewardInfo::GetRewardInfosFromScenario(4).size(), 9u)
        << "the scenario's own rewards and those of its map";
    // A reward id in a reply is expanded through the tables. The second entry, with type 7, adds
    // nothing, though reward 1 exists.
    EXPECT_THAT(
        Told(RewardInfo::Deserialize(ParseJson(R"({"rewards":[{"rewardID":2},{"rewardID":1,"type":7}]})"))),
        ElementsAre("Good1:9~9", "Good14:9~9"));
}

TEST_F(GameRewards, AreMergedAndSifted) {
    const auto rewards = RewardInfo::Deserialize(ParseJson(R"({
        "goods":[{"goodsType":12,"amount":3},{"goodsType":5,"amount":1}],"units":[{"unitID":8}],
        "items":[{"itemID":50,"amount":2},{"itemID":52},{"itemID":50,"amount":5}]})"));
    // Six rewards become five, because the two entries of item 50 are joined at the first one's
    // place: 2 + 5 = 7.
    const auto distinct = RewardInfo::DistinctRewards(rewards);
    ASSERT_EQ(distinct.size(), 5u);
    EXPECT_EQ(distinct[2].count, 7);
    // The filter drops the unit, good 5 and item 52, which differs from item 50 only in its slot.
    // It doesn't merge, so item 50 stays twice.
    EXPECT_THAT(Told(RewardInfo::ExceptNotItemRewards(rewards)),
                testing::ElementsAre("Good12:3~3", "Item50:2~2", "Item50:5~5"));
}

TEST_F(GameRewards, FindTheTicketForATreasure) {
    Achievement achievement{};
    achievement.reward0 = 1;
    // The ticket is item 51 of reward 1, and the tier 6 comes from its row in Items. Item 50 comes
    // before it in the sets and must be passed over.
    const auto ticket = Util::CheckTreasureTicketExist(&achievement);
    EXPECT_TRUE(ticket.isTreasure);
    EXPECT_EQ(ticket.tier, 6);
    achievement.reward0 = 2;
    EXPECT_FALSE(Util::CheckTreasureTicketExist(&achievement).isTreasure);
    EXPECT_EQ(Util::CheckTreasureTicketExist(nullptr).tier, -1);
}
