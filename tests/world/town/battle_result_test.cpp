/*
 * Builds battle results from JSON whose numbers may come bare or quoted, and expects construction
 * to throw when a field is absent.
 */
#include "world/town/battle_result.h"

#include <gtest/gtest.h>

TEST(BattleResult, ReadsNumbersAndTexts) {
    for (const char* const townId : {"12", "\"12\""}) {
        const json::value told = ParseJson(
            std::string(R"({"invader":"9000000001","fallen":true,"time":"1500","townId":)") + townId + "}");
        const BattleResult result{JsonObject(told)};
        EXPECT_EQ(result.townId, 12);
        // The id is above 4294967295, so 32 bits would not hold it.
        EXPECT_EQ(result.invaderId, 9000000001u);
        EXPECT_TRUE(result.fallen);
        EXPECT_EQ(result.time, DateTime::UnixEpoch + TimeSpan::FromMilliseconds(1500));
    }
    // Only the invader is absent here.
    const json::value partial = ParseJson(R"({"townId":12,"fallen":false,"time":0})");
    EXPECT_THROW(BattleResult{JsonObject(partial)}, std::exception);
}
