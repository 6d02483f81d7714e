/*
 * Gives a player a few instances, towns and states, then checks when instances open, rest, can be
 * cleared and appear on the map. What is open follows from the clock, the dates in replies and
 * save flags, so the tests change these and ask again. States draw on the player's instances and
 * towns, and the expedition on its own reply and an option. Replies update objects in place, so a
 * reference taken early shows later values.
 */
#include "player/missions/user_instances.h"

#include <gmock/gmock.h>

#include "data/tables/instances.h"
#include "player/land/user_states.h"
#include "player/land/user_towns.h"
#include "player/missions/user_instance_expedition.h"
#include "player/user_options.h"
#include "support/known_player.h"
#include "support/logged_in_player.h"

using EnumData::ExpeditionStateType;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Inherits the player, so tests call Take and SetTime directly, and each test gets a new one.
struct UserInstancesTest : testing::Test, KnownPlayer {
    UserInstancesTest()
        : KnownPlayer{{"Instances",
                       "id:int\teventType:int\ttype:int\tstate:int\tstateScope:int\tidxAuto:int\tdayCnt:int\t"
                       "weekday:int\tgetFlag:int\tgetVal:int\texpire:int\tcoolTime:int\tcoolTimeFlag:int\t"
                       "coolTimeFlagVal:int\tautoClear:int\tneedAutoTicket:int\tcountry:int\n"
                       "1\t0\t0\t100\t0\t2\t3\t-1\t0\t0\t60\t30\t40\t2\t1\t2\t11111\n"
                       "2\t0\t0\t100\t0\t1\t3\t-1\t0\t0\t0\t0\t0\t0\t1\t1\t11111\n"
                       "3\t3\t11\t0\t0\t0\t1\t-1\t40\t2\t0\t0\t0\t0\t0\t0\t11111\n"
                       "4\t2\t0\t0\t0\t0\t1\t-1\t0\t0\t0\t0\t0\t0\t0\t0\t0"},
                      {"Towns", "id:int\ttype:int\tstate:int\n1\t0\t100\n2\t1\t100\n3\t0\t200"},
                      {"States", "id:int\tflag:int\n4600000\t50\n100\t51\n200\t52\n4600019\t0"}} {
        // Noon is half an hour after instance 1 opened, so its expire of 60 minutes leaves 30.
        SetTime("2020-03-01 12:00:00");
        Take(R"({"user":{"user_id":7},
            "towns":{"upserted":[{"town_id":1,"user_id":7,"owner":7,"popularity":9000}]},
            "states":{"upserted":[{"id":100,"isConquered":true}]},"instances":{"upserted":[
                {"instance_id":1,"active":1,"is_new":1,"open_date":"2020-03-01 11:30:00","stamp":3},
                {"instance_id":2,"active":1,"stamp":3,"day_count":1}]}})");
    }
    // Can refer to mine because the KnownPlayer base is built before the members.
    UserInstances& instances = *mine.instances;
};

}  // namespace

TEST_F(UserInstancesTest, OpenAndCloseByTheClock) {
    const UserInstance& instance = *instances[1];
    EXPECT_EQ(instance.remainedTimeString(), "30분");
    EXPECT_FALSE(instance.isExpired());
    // One second past the end: 11:30 plus 60 minutes is 12:30.
    SetTime("2020-03-01 12:30:01");
    EXPECT_TRUE(instance.isExpired());
    Take(R"({"instances":{"upserted":[{"instance_id":1,"active":0,"closed_date":"2020-03-01 12:30:00"}]}})");
    // Closed at 12:30:00 with a coolTime of 30 minutes, it rests until 13:00.
    EXPECT_TRUE(instance.isOnCoolTime());
    EXPECT_FALSE(instance.isNew());
    EXPECT_TRUE(instance.needUpdate);
    // The closing reply doesn't mention the stamps, and they stay.
    EXPECT_EQ(instance.stamp, 3);
    EXPECT_THAT(instances.GetRemovedUserInstances(), ElementsAre(instances[1]));
    Take(R"({"instances":{"upserted":[{"instance_id":1}]}})");
    EXPECT_FALSE(instance.isOnCoolTime()) << "a reply without a closing date opens the instance";

    const std::tuple<const char*, const char*, bool, bool> limits[] = {
        {"2020-03-01", "2020-03-02", true, true},
        {"2020-03-02", "2020-03-03", true, false},
        {"2020-03-03", "2020-03-02", false, true},
        {"soon", "2020-03-02", false, true}};
    // The clock stands at 12:30:01 on March 1, so the second range hasn't begun and isn't valid. A
    // range that ends before it starts, or a start that is no date, sets no limit and counts as
    // valid. The passes share one instance, so the third also has to clear the limit left by the
    // second.
    for (const auto& [start, end, hasLimit, isValid] : limits) {
        Take(R"({"instances":{"upserted":[{"instance_id":2,"startDate":")" + std::string(start) +
             R"(","endDate":")" + end + "\"}]}}");
        EXPECT_EQ(instances[2]->hasTimeLimit, hasLimit) << start;
        EXPECT_EQ(instances[2]->isDateValid(), isValid) << start;
    }
}

TEST_F(UserInstancesTest, AreClearedWithTickets) {
    using enum UserInstance::AutoClearState;
    UserInstance& instance = *instances[1];
    // Clearing takes 2 tickets, and the player has none yet.
    EXPECT_EQ(instance.GetAutoClearState(), NotEnoughTicket);
    Take(R"({"items":{"upserted":[{"srl":1,"item_id":3050002,"amount":2}]}})");
    EXPECT_EQ(instance.GetAutoClearState(), CanTicketAutoClear);
    EXPECT_TRUE(instance.IsAbleAutoClear());
    EXPECT_TRUE(instance.IsAbleExpedition());
    // Three stamps were enough and two are not, even though the tickets are still there.
    instance.stamp = 2;
    EXPECT_EQ(instance.GetAutoClearState(), NotEnoughStamp);
    EXPECT_FALSE(instance.IsAbleExpedition());
    // Instance 2 still has its 3 stamps.
    EXPECT_EQ(instances.GetEnableExpeditionCount(), 1);
    // Instance 2 has an idxAuto of 1 and comes before instance 1 with its 2.
    EXPECT_EQ(instances.GetAvailableInstanceOfState(100), instances[2])
        << "the first open instance in the state's order";
    EXPECT_FALSE(instances.GetAvailableInstanceOfState(200));
}

TEST_F(UserInstancesTest, BelongToStates) {
    const UserState& state = *(*mine.states)[100];
    EXPECT_FALSE(state.AllInstancesCleared());
    EXPECT_TRUE(state.CanAutoClearState());
    EXPECT_EQ(state.GetAutoClearInstanceList().size(), 2u);
    instances[2]->SetActive(false);
    // Reaches the table's dayCnt of 3, so the instance, closed as well, drops out of the list.
    instances[2]->dayCnt = 3;
    EXPECT_THAT(state.GetAutoClearInstanceList(), ElementsAre(instances[1]));
    // Leaves only instance 2, which is used up, so the state has nothing to clear.
    instances.Remove(1);
    EXPECT_FALSE(state.CanAutoClearState());
}

TEST_F(UserInstancesTest, StatesGoByTheirTowns) {
    const UserStates& states = *mine.states;
    const UserState& state = *states[100];
    // Town 1 belongs to player 7 and counts both as a town and as a castle. Town 2 lies in the
    // same state but isn't the player's.
    EXPECT_EQ(std::tuple(state.conqueredCount(), state.conqueredCastleCount(), state.notConqueredCount()),
              std::tuple(1, 1, 1));
    EXPECT_EQ(state.popularityState(), "관심");
    EXPECT_EQ(states.GetStateWithTownID(2), states[100]);
    // Town 3 lies in state 200, which the player doesn't have yet.
    EXPECT_FALSE(states.GetStateWithTownID(3));

    // State 100 is conquered and its flag 51 is unset. Once the flag is saved, the reward counts
    // as received.
    EXPECT_EQ(states.GetStateIdForNotReceivedConquerReward(), 100);
    Take(R"({"saveFlags":{"upserted":[{"flag_id":51,"save_value":1},{"flag_id":52,"save_value":1}]}})");
    EXPECT_EQ(states.GetStateIdForNotReceivedConquerReward(), 0);
    Take(R"({"states":{"upserted":[{"id":200,"isConquered":true}]}})");
    // Rows 4600000 and 4600019 were never conquered and don't hold this back. Of the flags 50, 51
    // and 52 only 50 is still unset.
    EXPECT_TRUE(states.isAllStatesConquered());
    EXPECT_EQ(states.GetStateIdForNotReceivedConquerReward(), 100) << "the reward for the whole map is left";
    mine.towns->Remove(1);
    // Town 1 was the only one the player owned, so the state falls back to the text for no
    // conquest and the nation's percent to 0.
    EXPECT_EQ(state.popularityState(), "미점령");
    EXPECT_EQ(states.GetNationPopularityPercent(), 0);
}

TEST_F(UserInstancesTest, MayOpenOnTheWorldMap) {
    EXPECT_THAT(instances.GetIDsOnWorldMap(), IsEmpty());
    EXPECT_THAT(instances.GetIDsOnInstance(), ElementsAre(1, 2))
        << "instances of other countries are left out";
    // Instance 3 needs flag 40 at 2. With false the flag has to be set, with true the instance is
    // listed without it.
    EXPECT_THAT(instances.GetNewInstanceIDs(11, false), IsEmpty());
    EXPECT_THAT(instances.GetNewInstanceIDs(11, true), ElementsAre(3));
    Take(R"({"saveFlags":{"upserted":[{"flag_id":40,"save_value":2}]}})");
    EXPECT_THAT(instances.GetIDsOnWorldMap(), ElementsAre(3));

    Take(R"({"instances":{"upserted":[{"instance_id":1,"closed_date":"2020-03-01 11:50:00"}]}})");
    // Closed at 11:50 with 30 minutes of rest, it stays shut until 12:20.
    EXPECT_FALSE(instances.IsNewInstanceValid(1));
    EXPECT_FALSE(instances[1]->active()) << "the instance rests";
}

TEST(UserInstances, OpenWhenTheRestOfAnotherEnds) {
    LoggedInPlayer player;
    const SampleData data = {{"Instances",
                              "id:int\tcountry:int\tweekday:int\tgetFlag:int\tgetVal:int\tcoolTime:int\t"
                              "coolTimeFlag:int\tcoolTimeFlagVal:int\n1\t11111\t-1\t40\t1\t30\t40\t2\n"
                              "2\t11111\t-1\t40\t2\n3\t11111\t-1\t40\t3\n4\t11111\t-1"}};
    KnownPlayer::SetTime("2020-03-01 12:00:00");
    player.Take(R"({"instances":{"upserted":[{"instance_id":1,"closed_date":"2020-03-01 11:00:00"}]}})");
    // The rest ended at 11:30, so instance 1 sets flag 40 to 2. Instance 2 waits for that value,
    // while 3 needs a 3 and stays out. The 4 passed in comes first in the request.
    player.mine.instances->CheckInstances({4});
    // Ends the test if no request was heard, since the next line reads the first one.
    ASSERT_TRUE(player.app.StepUntil([&] { return !player.heard.empty(); }));
    EXPECT_THAT(player.heard[0], HasSubstr(R"("newInsts":"[4,2]","cooltimeInsts":"[1]","forcibly":false)"))
        << "the end of the first one's rest sets the flag that opens the second";
}

TEST_F(UserInstancesTest, AreClearedByHeroesWhoWereSentOut) {
    UserInstanceExpedition& expedition = *mine.instanceExpedition;
    // The options outlive a single test, so this one sets the value it needs.
    UserOptions::instance().instanceExpeditionEnabled = true;
    EXPECT_EQ(expedition.GetExpeditionStateType(), ExpeditionStateType::Enable);
    Take(
        R"({"instanceExpedition":{"srl":3,"end_date":"2020-03-01 12:10:00","unit2":5,"instances":" [1,2]"}})");
    // The ids come as text, here with a space in front that must not matter.
    EXPECT_THAT(expedition.Instances, ElementsAre(1, 2));
    // The reply's unit2 fills the second of four places, and the places it leaves out are 0.
    EXPECT_THAT(expedition.units, ElementsAre(0, 5, 0, 0));
    EXPECT_EQ(expedition.GetExpeditionRemainTime(), TimeSpan::FromMinutes(10));
    SetTime("2020-03-01 12:10:00");
    EXPECT_EQ(expedition.GetExpeditionStateType(), ExpeditionStateType::CompleteNotReward);
    // At the very moment of the end the remaining time is already below zero, so zero is no sign
    // of completion.
    EXPECT_LT(expedition.GetExpeditionRemainTime(), TimeSpan());
    EXPECT_EQ(expedition.CalculateExpeditionTime(500'000), 4);
    EXPECT_EQ(expedition.CalculateExpeditionTime(0), 0);
    // With the option off, the state goes back to Enable even though a finished expedition still
    // waits for its reward.
    UserOptions::instance().instanceExpeditionEnabled = false;
    EXPECT_EQ(expedition.GetExpeditionStateType(), ExpeditionStateType::Enable);
}
