/*
 * Counts what the player does towards missions and achievements and checks what the server is told
 * about it, and when. Events raise the counters at once, or at the end of a battle for the fallen;
 * after a pause the counters go out in two requests, one for each kind, and only what a reply has
 * confirmed is taken off. Other counts come from looking at the state the player has reached, such
 * as towns or technologies, and must not be told over and over. The helpers build tables from
 * short rows, so an id in a result such as "3:20" is the place of a row.
 */
#include "player/missions/common_missions_distribution.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/texts/format.h"
#include "data/tables/missions.h"
#include "guild/guild_data.h"
#include "net/login_steps.h"
#include "net/server_time.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "support/logged_in_player.h"

using namespace testing;
using enum EnumData::CommonMissionCheckType;
using AchievementType = EnumData::AchievementCheckType;
using Service = CommonMissionsDistribution;

namespace {

// A mission or an achievement that asks for something: its id is its place, from 1.
struct Asks {
    // The kind of event, what it has to concern (0 in the rows that take any) and the count that
    // is asked for.
    int type, about, target;
};
// The columns that no test varies are filled with values that let the player of these tests take
// part, so a row differs from the others only in what it asks for.
std::string Missions(std::initializer_list<Asks> rows) {
    std::string table =
        "id:int\tcategory:int\tsubcategory:int\tminRank:int\tmaxRank:int\tcheckType:int\tcheckVal:int\t"
        "countVal:int\tenableClassic:int\tcountry:int\n";
    int id = 0;
    for (const auto& [type, about, target] : rows)
        table += Format("{0}\t1\t4\t1\t99\t{1}\t{2}\t{3}\t1\t11111\n", ++id, type, about, target);
    return table;
}
// The id serves as the group too, so each achievement stands in a group of its own and none waits
// for another.
std::string Achievements(std::initializer_list<Asks> rows) {
    std::string table =
        "id:int\tgroup:int\tcategory:int\tcheckType:int\tcheckVal:int\tcountVal:int\tgpgsId:texts\t"
        "enableClassic:int\tcountry:int\n";
    int id = 0;
    for (const auto& [type, about, target] : rows)
        table += Format("{0}\t{0}\t1\t{1}\t{2}\t{3}\ta|b\t1\t11111\n", ++id, type, about, target);
    return table;
}

// A player who has begun every mission and achievement of the tables.
struct Player : LoggedInPlayer {
    // The user has to be known first, and each mission and achievement needs a record of its own,
    // because the tests expect counts only for what has been begun.
    Player(std::initializer_list<SampleData::Tables::value_type> tables) : LoggedInPlayer(tables) {
        Take(R"({"user":{"user_id":7}})");
        for (const CommonMission& row : Rows<CommonMission>())
            Take("{\"commonMissions\":{\"upserted\":[{\"mission_id\":" + std::to_string(row.id) + "}]}}");
        for (const Achievement& row : Rows<Achievement>())
            Take("{\"achievements\":{\"upserted\":[{\"ach_id\":" + std::to_string(row.id) + "}]}}");
    }
    // The counts by ids, as in "3:20 7:1".
    static std::string Of(const MissionCounter& counter) {
        // Keeps the order in which the counters were first raised, not the order of the ids. The
        // expected texts below depend on it.
        std::string counts;
        for (const auto& [id, counted] : counter.counted())
            counts += (counts.empty() ? "" : " ") + std::to_string(id) + ':' + std::to_string(counted.value);
        return counts;
    }
    std::string missions() const { return Of(*mine.commonMissions); }
    std::string achievements() const { return Of(*mine.achievements); }

    // Members are made before the body of the constructor runs, so the log is already being
    // captured when the first replies are taken.
    const engine::LogCapture log;  // the platform has no achievements yet
};

}  // namespace

TEST(CommonMissionsDistribution, TellsTheServerOnceNothingMoreHasCome) {
    Player player{{"CommonMissions", Missions({{96, 0, 100}})},
                  {"Achievements", Achievements({{96, 0, 100}, {124, 0, 100}})}};
    // Ten rounds last two seconds, but each new count begins the wait again, so nothing is sent
    // while they go on.
    for (int i = 0; i < 10; ++i) {
        Service::Count(DEFEAT_ENEMY);
        Service::CheckMissions();
        player.app.Step(10);  // 0.2 seconds
    }
    EXPECT_THAT(player.heard, IsEmpty());
    // Takes the number by value, since the returned condition is called after isTold has ended.
    const auto isTold = [&](std::size_t requests) {
        return [&, requests] { return player.heard.size() == requests; };
    };
    // One request tells the missions and the other the achievements. The ten counts have become a
    // single value of 10.
    ASSERT_TRUE(player.app.StepUntil(isTold(2)));
    EXPECT_EQ(
        player.heard[0],
        R"(/commonMission/UpdateCommonMission {"version":"78595","missions":[{"srl":0,"uid":0,"missionId":1,)"
        R"("value":10,"reward_date":"01/01/0001 00:00:00","upd_date":"01/01/0001 00:00:00","requestedValue":10}]})");
    EXPECT_THAT(player.heard[1], HasSubstr(R"("achievementId":1,"value":10,)"));
    EXPECT_THAT(player.heard[1],
                HasSubstr(R"("goal":100,"noticed":false,"requestedValue":10,"isValid":false,)"
                          R"("achievement":{"name":"","id":1,"group":1,)"));
    EXPECT_THAT(player.heard[1], HasSubstr(R"("gpgsId":["a","b"])"));
    // Counts that come while a request is on its way go with the next.
    Service::Count(DEFEAT_ENEMY, 0, 3);
    // The confirmed 10 are taken off and the 3 that came in between stay. Setting the counter to
    // zero would lose them.
    player.app.StepUntil([&] { return player.achievements() == "1:3"; });
    EXPECT_EQ(player.missions(), "1:3");
    ASSERT_TRUE(player.app.StepUntil(isTold(4)));
    EXPECT_TRUE(player.app.StepUntil([&] { return player.missions() + player.achievements() == ""; }));
    // Two more seconds with empty counters must not bring a fifth request.
    player.app.Step(100);
    EXPECT_THAT(player.heard, SizeIs(4));
}

TEST(CommonMissionsDistribution, CountsWhatTheStoryRemembersAsSoonAsItDoes) {
    Player player{{"CommonMissions", Missions({})}, {"Achievements", Achievements({{137, 5, 1}})}};
    // Nothing is called to check the missions here: the reply with the flag is enough to raise the
    // counter, and flag 4 isn't the one asked for.
    const auto remember = [&](int flag) {
        player.Take(R"({"saveFlags":{"upserted":[{"save_value":1,"flag_id":)" + std::to_string(flag) +
                    "}]}}");
    };
    remember(4);
    EXPECT_EQ(player.achievements(), "");
    remember(5);
    EXPECT_EQ(player.achievements(), "1:1");
}

TEST(CommonMissionsDistribution, KeepsWhatTheServerHasNotHeard) {
    Player player{{"CommonMissions", Missions({{96, 0, 100}})}, {"Achievements", Achievements({})}};
    Service::Count(DEFEAT_ENEMY, 0, 5);
    Service::CheckMissions();
    const auto isTold = [&] { return !player.heard.empty(); };
    // A little over a second, at 0.02 seconds a frame: long enough for the request to be under
    // way, but not yet answered when it is dropped.
    player.app.Step(52);
    HttpRequest::instance().Clear();
    // Forgets the first request, so that isTold waits for the second.
    player.heard.clear();
    // A counter is lowered by the answer, not by the sending, so the 5 are still there to be told
    // again.
    EXPECT_EQ(player.missions(), "1:5");
    ASSERT_TRUE(player.app.StepUntil(isTold)) << "a dropped request is sent again";
    EXPECT_THAT(player.heard[0], HasSubstr(R"("value":5)"));
}

TEST(CommonMissionsDistribution, CountsGoodsThatComeAndGo) {
    Player player{{"CommonMissions", Missions({{127, 0, 9999}})},
                  {"Achievements", Achievements({{124, 0, 9999}, {127, 0, 9999}})}};
    // The amounts before and after decide what is counted: 1000 to 700 is 300 spent, which is type
    // 124, and 700 to 900 is 200 gained, which is type 127.
    Service::CheckGoods(7, 1000, 700, EnumData::GoodsType::Silver);
    EXPECT_EQ(player.achievements() + '/' + player.missions(), "1:300/");
    Service::CheckGoods(7, 700, 900, EnumData::GoodsType::Silver);
    EXPECT_EQ(player.achievements() + '/' + player.missions(), "1:300 2:200/1:200");
    Service::CheckGoods(8, 700, 900, EnumData::GoodsType::Silver);  // goods of another player
    // Gold doesn't count for these types, though the player is the right one.
    Service::CheckGoods(7, 700, 900, EnumData::GoodsType::Gold);
    EXPECT_EQ(player.achievements() + '/' + player.missions(), "1:300 2:200/1:200");
}

TEST(CommonMissionsDistribution, CountsThePlayersOwnGuildPoints) {
    Player player{{"CommonMissions", Missions({{168, 0, 9999}})},
                  {"Achievements", Achievements({{167, 0, 9999}, {168, 0, 9999}})}};
    const auto member = [](int uid, int points) {
        return json::object{
            {"user_id", uid}, {"guild_id", 3},    {"guild_point", points},   {"name", ""},
            {"exp", 0},       {"guild_job", "2"}, {"total_contribution", 0}, {"total_activity_point", 0}};
    };
    MyGuildData& guild = MyGuildData::instance();
    // The first reading, 500, only sets the mark to compare with. The rise to 540 is a gain of 40
    // for type 168, and the fall to 440 is 100 spent for type 167.
    for (const int points : {500, 540, 440}) guild.Read(json::value{{"me", member(7, points)}});
    // Another member's points change too, but only those of player 7 count.
    for (const int points : {100, 50}) guild.members.Read({member(8, points)}, {});
    EXPECT_EQ(player.achievements() + '/' + player.missions(), "2:40 1:100/1:40")
        << "what the player has from before isn't a gain";
}

TEST(CommonMissionsDistribution, CountsTheFallenAtTheEndOfTheBattle) {
    // The rows 1 to 5 ask for defeats by kind of unit, the last two for one unit by its id, 55 or
    // 66. For types 98 and 99 the number is a least value: the general's 12 reaches 10, the
    // soldier's 5 doesn't.
    const std::initializer_list<Asks> all = {{97, 0, 9},  {96, 0, 9}, {50, 3, 9}, {98, 10, 9},
                                             {99, 10, 9}, {0, 55, 9}, {2, 66, 9}};
    Player player{{"CommonMissions", Missions(all)}, {"Achievements", Achievements(all)}};
    using enum Zorvik::UnitSide;
    const DefeatedUnit general{ENEMY, 55, 3, 12, true}, soldier{ENEMYALLY, 56, 4, 5, false};
    // In a match, too, which the client has had to catch up with.
    TheBattle().SetBattleMode(EnumData::BattleMode::Competition_Annihilation);
    // The defeats are gathered while this is false. They have to be kept and counted later all the
    // same.
    runningMatch.isNormalBattle = false;
    Service::ApplyUnitDefeatInfo(general);
    Service::ApplyUnitDefeatInfo(soldier);
    Service::ApplyUnitDefeatInfo(general);
    Service::ApplyUnitDefeatInfo({OWN, 66, 3, 12, true});
    Service::ApplyUnitDefeatInfo({ALLY, 66, 3, 12, true});
    // Takes back one of the general's two defeats and leaves the other, so the general counts once
    // below.
    Service::RevertUnitDefeatInfo(general);  // the blow was undone
    EXPECT_EQ(player.missions(), "");
    runningMatch.isNormalBattle = true;
    Service::CheckDefeatUnits();
    // The general and the soldier give the 2 for type 96, as an enemy's ally is an enemy here.
    // Unit 66 falls once as OWN and once as ALLY, but only one of the two counts.
    EXPECT_EQ(player.missions(), "1:1 2:2 3:1 4:1 6:1 5:1 7:1");
    EXPECT_EQ(player.achievements(), player.missions());
    Service::CheckDefeatUnits();
    EXPECT_EQ(player.missions(), "1:1 2:2 3:1 4:1 6:1 5:1 7:1") << "the defeated units count once";
    // The match is a global, so it is put back for the tests that follow.
    runningMatch = {};
}

TEST(CommonMissionsDistribution, CountsLineagesOfWhichEverybodyIsThere) {
    // Units 101 to 106 make up the first lineage and 107 to 111 the second, and the player gets
    // all of them with the srl 1 to 11.
    std::string nodes = "id:int\tsetId:int\tgetId:int\n", heroes;
    for (int i = 1; i <= 11; ++i) {  // six heroes in the first lineage, five in the second
        nodes += std::to_string(i) + '\t' + (i <= 6 ? "1\t" : "2\t") + std::to_string(100 + i) + '\n';
        heroes += (i > 1 ? "," : "") + Format(R"({{"srl":{0},"unit_id":{1}}})", i, 100 + i);
    }
    Player player{{"CommonMissions", Missions({{153, 106, 1}})},
                  {"Achievements", Achievements({{70, 1, 1}, {70, 2, 1}, {143, 0, 9}, {120, 0, 9}})},
                  {"UnitTrees", "id:int\n1\n2\n"},
                  {"UnitTreeNodes", nodes}};
    player.Take(R"({"units":{"upserted":[)" + heroes + "]}}");
    // Without hero 6 the first lineage has a gap, so the check that follows can't find it
    // complete.
    player.Take(R"({"units":{"deleted":[{"srl":6}]}})");
    Service::CheckGetUnit({});
    // The second lineage is complete, but with five heroes it isn't counted: achievement 2 doesn't
    // appear here or after the next reply.
    EXPECT_EQ(player.achievements(), "4:1");
    player.Take(R"({"units":{"upserted":[{"srl":6,"unit_id":106}]}})");
    // The return of hero 106 closes the first lineage. It counts for the achievement that names it
    // and for the one that takes any lineage.
    EXPECT_EQ(player.achievements(), "4:2 1:1 3:1");
    EXPECT_EQ(player.missions(), "1:1");
    player.Take(R"({"units":{"upserted":[{"srl":12,"unit_id":112},{"srl":13,"unit_id":113}]}})");
    EXPECT_THAT(player.achievements(), HasSubstr("4:4")) << "two heroes in one reply are two";
}

TEST(CommonMissionsDistribution, LooksAfterALoginWhatIsReachedAlready) {
    // 4500001 is a town of the sample, 4000001 the map of its first scenario.
    Player player{{"CommonMissions", Missions({{139, 0, 99},
                                               {79, 4500001, 1},
                                               {79, 4500002, 1},
                                               {154, 1, 9},
                                               {188, 4500001, 9},
                                               {155, 3, 1},
                                               {189, 5, 1},
                                               {192, 4, 9},
                                               {106, 0, 1}})},
                  {"Achievements", Achievements({{139, 0, 99}})}};
    player.Take(R"({"user":{"user_id":7},"states":{"upserted":[{"id":3,"everConquered":true}]},
        "techs":{"upserted":[{"tech_id":5}]},
        "commonMissions":{"upserted":[{"mission_id":9,"record_value":1,"reward_date":"2020-03-01 00:00:00"}]},
        "towns":{"upserted":[
            {"town_id":4500001,"user_id":7,"owner":7,"durability":4,"farm":3,"market":3,"food_storage":3,
             "silver_storage":3,"depository":2},
            {"town_id":4500002,"user_id":7,"owner":0,"durability":9}]}})");
    // Runs the one step of the login that looks at what the player has; the replies before it must
    // already have been taken.
    Steps<LoginStep>::Run(LoginStep::checkMissions);
    // Mission 3 is missing because town 4500002 is nobody's, and mission 9 because its reward has
    // been received.
    EXPECT_EQ(player.missions(), "2:1 1:1 4:3 6:1 5:2 7:1 8:1");
    EXPECT_EQ(player.achievements(), "1:1");
    // A town that is taken later doesn't wait for the next login.
    player.Take(R"({"towns":{"upserted":[{"town_id":4500002,"user_id":7,"owner":7}]}})");
    // The second check finds the same town again and must not raise the counter to 2.
    for (int i = 0; i < 2; ++i) Service::CheckMissions();
    EXPECT_THAT(player.missions(), HasSubstr("3:1"));
}

TEST(CommonMissionsDistribution, TellsOnceWhatTheServerDoesNotTake) {
    Player player{{"CommonMissions", Missions({{79, 4500001, 1}})}, {"Achievements", Achievements({})}};
    player.Take(R"({"towns":{"upserted":[{"town_id":4500001,"user_id":7,"owner":7}]}})");
    Service::CheckMissions();
    // The counter empties when the answer comes, although the reply brings no new value for the
    // mission and the town is still the player's.
    ASSERT_TRUE(player.app.StepUntil([&] { return !player.heard.empty() && player.missions().empty(); }));
    // Four more seconds, well beyond the pause before a request. What has been told once is
    // remembered, so the town isn't counted anew.
    player.app.Step(200);
    EXPECT_THAT(player.heard, SizeIs(1));
}

TEST(CommonMissionsDistribution, CountsTheTownsWithWhichAPlayerBegins) {
    // No missions table and no Player here: the user, the achievement and the first town come in a
    // single reply, as for somebody who has just begun.
    LoggedInPlayer player{{"Achievements", Achievements({{134, 0, 2}})}};
    player.Take(R"({"user":{"user_id":7},"achievements":{"upserted":[{"ach_id":1}]},
        "towns":{"upserted":[{"town_id":4500001,"user_id":7,"owner":7}]}})");
    Steps<LoginStep>::Run(LoginStep::checkMissions);
    // The town was there before anything could see it arrive, so it is the check after the login
    // that counts it.
    EXPECT_EQ(Player::Of(*player.mine.achievements), "1:1");
}

TEST(CommonMissionsDistribution, CountsADayOfLoginsWhenItHasCome) {
    Player player{{"CommonMissions", Missions({{997, 1, 1}, {997, 7, 1}, {997, 3, 1}})},
                  {"Achievements", Achievements({})}};
    // Marks a mission as done and rewarded at ten o'clock of the given day.
    const auto accepted = [&](int id, const char* day) {
        player.Take(R"({"commonMissions":{"upserted":[{"mission_id":)" + std::to_string(id) +
                    R"(,"record_value":1,"reward_date":")" + day + R"( 10:00:00","upd_date":")" + day +
                    R"( 10:00:00"}]}})");
    };
    accepted(1, "2020-03-01");
    accepted(3, "2020-03-03");
    const struct {
        const char* now;
        const char* counted;
    } cases[] = {{"2020-03-06 20:00:00", ""}, {"2020-03-07 01:00:00", "2:1"}};
    // The days are counted by the calendar from the reward of the first mission, 1 March being day
    // 1. So 7 March is day 7 from its first hours, though six full days haven't passed since ten
    // o'clock. Counting from the mission rewarded on 3 March would put it off until the 9th.
    for (const auto& [now, counted] : cases) {
        ServerTime::Set(*DateTime::Parse(now));
        Service::CheckAllCommonMissionsAndAchievements();
        EXPECT_EQ(player.missions(), counted) << now;
    }
}
