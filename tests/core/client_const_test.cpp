/*
 * Sends constants as JSON through ClientConstParser and reads the static ClientConst values
 * afterwards. A value that a reply doesn't name stays as it is, so each call of receive builds on
 * the ones before.
 */
#include "core/client_const.h"

#include <gtest/gtest.h>

#include "core/client_const_parser.h"

TEST(ClientConst, TheServerChangesOnlyTheValuesThatItSends) {
    const auto receive = [](std::string_view constants) {
        const json::value reply = ParseJson(R"({"success": true, "packet": {"myData": {"const": )" +
                                            std::string(constants) + "}}}");
        ClientConstParser::Deserialize(reply);
    };
    receive(R"({"worldboss": {"ticketPrice": 1500}, "treasureEnhance": {"changeCost": [1, 2, 3]}})");
    EXPECT_EQ(ClientConst::WorldBossTicketPrice, 1500);
    EXPECT_EQ(ClientConst::ChattingAllSendCost, 50);
    // The list of three was ignored as a whole; the list of two below is taken.
    EXPECT_EQ(ClientConst::treasureEnhancePassiveSetCost[0], 250000);

    receive(
        R"({"chatAllSendCost": "70", "raid": {"ExchangeRate": "0.25"}, "treasureEnhance": {"changeCost": [1, 2]}})");
    // Numbers may also arrive as text, but text that is no number throws.
    EXPECT_EQ(ClientConst::ChattingAllSendCost, 70);
    EXPECT_EQ(ClientConst::RaidExchangeRate, 0.25f);
    EXPECT_EQ(ClientConst::treasureEnhancePassiveSetCost[1], 2);

    EXPECT_THROW(receive(R"({"chatAllSendCost": "many"})"), JsonError);
    ClientConstParser::Deserialize(ParseJson(R"({"success": false})"));
    // The constants are static, so the usual values are put back for the tests that follow.
    receive(R"({"worldboss": {"ticketPrice": 1000}, "chatAllSendCost": 50, "raid": {"ExchangeRate": 0.1},
                "treasureEnhance": {"changeCost": [250000, 500000]}})");
}
