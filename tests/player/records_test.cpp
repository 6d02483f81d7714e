/*
 * Checks the keyed record store that the player's data is built on, using a small record type of
 * its own. Each reply is a delta with rows to add or change and rows to delete, which Deserialize
 * merges into the records already held. The fixture counts the callbacks in told; its constructor
 * takes a first reply, so the count stands at 1 when a test begins.
 */
#include "player/records.h"

#include <gmock/gmock.h>

#include "engine/log.h"

using testing::ElementsAre;

namespace {

struct Troop {
    std::uint64_t srl = 0;
    int lev = 1, count = 0;
    // Relies on Read leaving a member alone when the JSON lacks it; that is how a partial row
    // keeps the older values.
    void Read(const JsonObject& json) {
        json.Read("srl", srl);
        json.Read("lev", lev);
        json.Read("count", count);
    }
};
class Troops : public Records<Troop> {
public:
    Troops() : Records("troops") {}
    std::vector<std::uint64_t> Serials() const {
        std::vector<std::uint64_t> serials;
        for (const auto& troop : *this) serials.push_back(troop->srl);
        return serials;
    }
};

struct RecordsTest : testing::Test {
    RecordsTest() {
        troops.deserializeCallback.Add([this] { ++told; });
        Take(R"("upserted":[{"srl":1,"lev":3},{"srl":2},{"srl":3}])");
    }
    void Take(const std::string& delta) { troops.Deserialize(ParseJson(R"({"troops":{)" + delta + "}}")); }

    Troops troops;
    int told = 0;
};

}  // namespace

TEST_F(RecordsTest, TakeOverWhatHasChanged) {
    const auto first = troops[1];
    // A null row is skipped without harm, the serial "1" finds the record 1, and the largest
    // 64-bit serial is kept exactly. Serial 2 is changed and deleted in the same reply and ends up
    // gone.
    Take(R"("upserted":[null,{"srl":"1","count":5},{"srl":18446744073709551615},{"srl":2,"lev":9}],
            "deleted":[{"srl":2},{"srl":77}])");
    EXPECT_EQ(troops[1], first) << "a change keeps the object";
    EXPECT_EQ(std::pair(first->lev, first->count), std::pair(3, 5)) << "values that a reply leaves out stay";
    EXPECT_FALSE(troops[2]) << "deletions come last";
    EXPECT_THAT(troops.Serials(), ElementsAre(1, 3, UINT64_MAX));
    EXPECT_EQ(told, 2);
}

TEST_F(RecordsTest, WalkInTwoOrders) {
    Take(R"("deleted":[{"srl":1}])");
    Take(R"("upserted":[{"srl":4}])");
    EXPECT_THAT(troops.Serials(), ElementsAre(2, 3, 4));
    // Walking the records goes by serial, but byKey goes by place: 4 has moved into the place that
    // 1 left and so comes first.
    EXPECT_EQ(troops.byKey().begin()->first, 4u) << "a new record takes the place of a deleted one";
}

TEST_F(RecordsTest, TellOnlyOfWhatAReplyTells) {
    troops.Deserialize(ParseJson("{}"));
    Take(R"("upserted":[],"deleted":[])");
    EXPECT_EQ(told, 1);
    Take(R"("deleted":[{"srl":77}])");
    EXPECT_EQ(told, 2) << "deleting an unknown record is told, too";
}

TEST_F(RecordsTest, PassOverRowsThatCannotBeRead) {
    const engine::LogCapture log;
    Take(
        R"("upserted":[{"lev":3},5,{"srl":"x"},{"srl":1,"lev":"high"},{"srl":4}],"deleted":[{"id":1},{"srl":2}])");
    EXPECT_THAT(troops.Serials(), ElementsAre(1, 3, 4));
    // The five are the row without a serial, the bare 5, the serial "x", the level "high" and the
    // deletion without a serial. Good rows between them still count, and record 1 survives its bad
    // level.
    EXPECT_EQ(log.Count(engine::LogLevel::error), 5);
    EXPECT_TRUE(log.Has("troops: a row without \"srl\""));
}
