/*
 * Checks that the lists of a reply become one flat list of rewards, each with type, id and count.
 */
#include "player/reward_info.h"

#include <gmock/gmock.h>

#include "sample_data.h"

TEST(RewardInfo, IsReadFromTheRewardsOfAReply) {
    const SampleData data = {{"Items", "id:int\tslot:int\n30\t1\n31\t10\n"}};
    const auto rewards = RewardInfo::Deserialize(ParseJson(R"({
        "mails":[{"itemID":31,"amount":3}],"goods":[{"goodsType":5}],"items":[{"itemID":"30"},{"itemID":99}],
        "units":[{"unitID":8}],"runes":[{"runeId":7,"passiveId":70,"amount":2}],"timeBoxes":[5,7,5],
        "timeboxslots":[{"index":300,"box_id":6},{"index":301,"box_id":6}]})"));
    std::vector<std::string> told;
    for (const RewardInfo& reward : rewards)
        told.push_back(std::to_string(static_cast<int>(reward.type)) + ":" + std::to_string(reward.id) + "x" +
                       std::to_string(reward.count) + (reward.isMail ? " by mail" : ""));
    // The order is fixed by kind, not by the reply: mails come first there but last here. A
    // missing amount counts as 1, the unknown item 99 leaves an empty entry, and equal timeBoxes
    // are added up, so 5, 7, 5 gives 5x2 and 7x1.
    EXPECT_THAT(told, testing::ElementsAre("0:5x1", "1:30x1", "1:0x0", "2:8x1", "3:7x2", "4:5x2", "4:7x1",
                                           "4:6x1", "1:31x3 by mail"));
    EXPECT_TRUE(RewardInfo::Deserialize({}).empty());
}
