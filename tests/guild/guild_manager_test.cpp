/*
 * Checks the guild's requests against prepared replies, and its rules on succession, storage and
 * present limits without any requests. SetPacket lays down the reply for a path, Await runs one
 * request to its end, and the tests then read what GuildManager and MyGuildData have kept. The
 * list player.heard shows which requests really went out, so that shared and repeated ones can be
 * counted. Much of the state is static and outlives a fixture, which is why some tests put things
 * back at their end.
 */
#include "guild/guild_manager.h"

#include <gmock/gmock.h>

#include "data/tables/guilds.h"
#include "guild/guild_permission.h"
#include "guild/missions/guild_missions.h"
#include "guild/siege/guild_siege_war_decks.h"
#include "net/server_time.h"
#include "player/user_options.h"
#include "support/logged_in_player.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// A piece of a packet without outer braces, so that tests can join several with commas. Some tests
// also alter a copy of it by searching for its exact text, so its spelling matters.
const char* const me = R"("me":{"user_id":7,"guild_id":3,"guild_point":50,"name":"나","exp":0,"guild_job":"2",
    "total_contribution":5,"total_activity_point":6,"join_date":"2020-01-01 00:00:00"})";
// The emblem is JSON inside a JSON string. The raw literal keeps the backslashes, and the parser
// needs them to find the inner quotes.
const char* const guild = R"("guild":{"guild_id":3,"owner":11,"name":"새벽별","exp":600,"accept_type":"r",
    "emblem":"{\"atlas\":\"\",\"sprite\":4}","user_count":2,"reg_date":"2020-01-01 00:00:00"})";

// The text in more is put right behind the last field, so it has to begin with a comma unless it
// is empty.
std::string Member(int uid, const std::string& job, const std::string& more = "") {
    return R"({"user_id":)" + std::to_string(uid) + R"(,"guild_id":3,"guild_point":0,"name":"","exp":0,
        "guild_job":")" +
           job + R"(","total_contribution":0,"total_activity_point":0)" + more + "}";
}

struct GuildRequests : testing::Test {
    // Wraps the fields as a successful reply. A later call for the same path replaces the earlier
    // reply, which is how tests let the server's state move on.
    void SetPacket(const char* path, const std::string& packet) {
        player.replies[path] = R"({"success":true,"packet":{)" + packet + "}}";
    }
    // Sends the request and steps until it has been answered.
    Reply Await(GuildManager::Answer answer) {
        // The routine writes its result here through a reference, so it has to finish while this
        // function is still running. An empty optional means that no reply has come yet.
        std::optional<Reply> reply;
        auto& host = HttpRequest::instance();
        host.StartRoutine(Wait(std::move(answer), reply));
        EXPECT_TRUE(player.app.StepUntil([&] { return reply.has_value(); }));
        return reply.value_or(Reply());
    }
    // The answer is taken by value so that it lives in the coroutine's frame across the
    // suspension; a reference to a caller's temporary would not last that long.
    static engine::Routine Wait(GuildManager::Answer answer, std::optional<Reply>& reply) {
        reply = co_await answer;
    }
    // Each table is a name and tab-separated text, whose first line gives the columns and their
    // types. In Guilds, level 2 starts at 500 experience, so the guild above with 600 is at level
    // 2.
    LoggedInPlayer player{
        {"LevelExps", "id:int\tuserNeedEXP:int\tuserExpSum:int\n1\t-1\t0"},
        {"GuildWeeklyMissions",
         "id:int\tenableClassic:int\tcheckType:int\tcountVal:int\tmaxCount:int\n1\t1\t8\t50\t1"},
        {"Guilds", "id:int\tlevel:int\texpSum:int\tmaxUser:int\n1\t1\t0\t18\n2\t2\t500\t21"}};
};

}  // namespace

TEST_F(GuildRequests, BringTheGuildAndThePlayersPlaceInIt) {
    // Member 11 has an empty name in the list and a real one in the details. Finding the name
    // later shows that the two were joined by user_id.
    SetPacket("/guild/get", std::string(guild) + "," + me + R"(,"guild_members":[)" + Member(7, "2") + "," +
                                Member(11, "1") +
                                R"(],"guild_members_details":[{"user_id":11,"name":"대장","rank":9}])");
    EXPECT_FALSE(GuildManager::isGuildMember());
    EXPECT_TRUE(Await(GuildManager::RequestMyGuild()).success());
    EXPECT_EQ(GuildManager::myGuildId(), 3u);
    const MyGuildData& mine = MyGuildData::instance();
    EXPECT_EQ(mine.info.level, 2);
    EXPECT_EQ(mine.info.markTextureIndex(), 4);
    EXPECT_EQ(mine.members[7], mine.myInfo.get()) << "the player's record is also in the list of members";
    EXPECT_EQ(mine.members[11]->name, "대장");
    // Office 2 carries some rights and not others, so both answers are checked.
    EXPECT_TRUE(GuildPermission::HasPermission(GuildPermission::AcceptJoin));
    EXPECT_FALSE(GuildPermission::HasPermission(GuildPermission::Ban));

    // A member who stays keeps the GuildMember object; a player who changes the guild keeps nothing of the
    // old one.
    GuildMember* const commander = mine.members[11];
    // The new list has 11 again, adds 12 and lacks 7. Code that holds a pointer to 11 must be able
    // to go on using it, while 7 has to disappear.
    SetPacket("/guild/get_guild_members",
              R"("guild_members":[)" + Member(12, "4") + "," + Member(11, "1") + "]");
    Await(GuildManager::GetGuildMember(3));
    EXPECT_EQ(mine.members[11], commander);
    EXPECT_FALSE(mine.members[7]);
    // Another guild_id with neither members nor exp in the packet: both must fall to zero instead
    // of keeping the values of guild 3.
    SetPacket("/guild/get", R"("guild":{"guild_id":4,"name":"은빛강","accept_type":"a"})");
    Await(GuildManager::RequestMyGuild());
    EXPECT_EQ(mine.members.size(), 0);
    EXPECT_EQ(mine.info.exp, 0);

    mine.myInfo->siegeWarAttackDeck = std::make_shared<GuildSiegeWarAttackDeck>();
    std::string moved = me;
    // The 12 characters of the old field, quotes included, give way to 12 new ones, and the rest
    // of the record stays as it was.
    moved.replace(moved.find(R"("guild_id":3)"), 12, R"("guild_id":4)");
    SetPacket("/guild/get_me", moved);
    Await(GuildManager::RequestMe());
    EXPECT_FALSE(mine.myInfo->siegeWarAttackDeck) << "the attackers were chosen for the old guild";
}

TEST_F(GuildRequests, EqualRequestsAreSentOnceAndShareTheirFailure) {
    player.replies["/guild/apply"] = R"({"success":false,"errorType":{"code":"guild_err_not_in_guild"}})";
    // The player has to be in a guild first, or the loss of membership checked at the end would
    // prove nothing. The list of heard requests is then emptied so that it holds just the
    // applications.
    SetPacket("/guild/get", std::string(guild) + "," + me);
    Await(GuildManager::RequestMyGuild());
    player.heard.clear();

    std::vector<std::string> errors;
    // Kept in a variable because Remove needs the same handler that was added.
    const engine::Event<const std::string&, bool&>::Handler hear = [&](const std::string& code,
                                                                       bool& isHandled) {
        errors.push_back(code);
        isHandled = true;
    };
    GuildManager::OnGuildError.Add(hear);
    // The second call is made before the first has been answered, so it joins the request under
    // way. The call for guild 6 differs in its argument and is sent by itself, though nobody
    // awaits it.
    auto first = GuildManager::ApplyGuild(5), same = GuildManager::ApplyGuild(5);
    GuildManager::ApplyGuild(6);
    EXPECT_TRUE(Await(std::move(first)).failed());
    EXPECT_TRUE(Await(std::move(same)).failed()) << "both requests get the same reply";
    // Errors are reported once for each request sent, not for each caller: three calls, two
    // requests, two errors.
    player.app.StepUntil([&] { return errors.size() == 2; });
    // The event is static and the handler refers to local variables, so it must be gone before
    // this test returns.
    GuildManager::OnGuildError.Remove(hear);
    EXPECT_THAT(player.heard, ElementsAre(HasSubstr("5"), HasSubstr("6")));
    EXPECT_EQ(errors, std::vector<std::string>(2, "guild_err_not_in_guild"));
    // The error code itself ends the membership, even though the handler has marked the error as
    // handled.
    EXPECT_FALSE(GuildManager::isGuildMember());
}

TEST_F(GuildRequests, AskOnceForTheGuildOfAnotherPlayer) {
    SetPacket("/guild/getGuildSummary",
              R"("user_id":11,"guild":{"guild_id":3,"name":"새벽별","accept_type":"n"},"member":)" +
                  Member(11, "1"));
    GuildSummary summary;
    bool isDone = false;
    // The coroutine gets its targets as parameters. Captures would belong to the lambda object and
    // not to the coroutine's frame.
    const auto ask = [](std::uint64_t uid, GuildSummary& summary, bool& isDone) -> engine::Routine {
        summary = co_await GuildManager::RequestGuildSummary(uid);
        isDone = true;
    };
    // The second round must be answered from what the first one brought; the flag is reset so that
    // its own end is awaited.
    for (int i = 0; i < 2; ++i) {
        isDone = false;
        HttpRequest::instance().StartRoutine(ask(11, summary, isDone));
        EXPECT_TRUE(player.app.StepUntil([&] { return isDone; }));
        ASSERT_TRUE(summary.guild);
        EXPECT_EQ(summary.guild->info.name, "새벽별");
    }
    EXPECT_EQ(player.heard.size(), 1u);
    EXPECT_EQ(GuildManager::myGuild().guildId, 0u) << "another player's guild isn't the player's own";
}

// The week's missions have begun in the game's time zone, where it is Monday, while it is still Sunday
// elsewhere.
TEST_F(GuildRequests, MissionReportsOfANewMemberAreSentAndRepeatedWhenLost) {
    // At nine hours ahead, 20:00 UTC on Sunday the 8th is 05:00 on Monday the 9th. The week of the
    // missions below is therefore 20200309.
    UserOptions::instance().GMTZONE = 9;
    ServerTime::Set(*DateTime::Make(2020, 3, 8, 20, 0, 0, DateTimeKind::Utc));
    std::string applicant = me;
    // The first quoted 2 in the record is the office, and the added 1 steps over the quote. The
    // value of the enum is the very character that the server sends.
    applicant[applicant.find(R"("2")") + 1] = static_cast<char>(EnumData::GuildJopType::Applicant);
    SetPacket("/guild/get", applicant);
    Await(GuildManager::RequestMyGuild());
    ASSERT_TRUE(GuildManager::isApplicant());
    // From here on get_me answers with a full member's record. This test doesn't send that request
    // itself.
    SetPacket("/guild/get_me", std::string(guild) + "," + me);
    SetPacket("/guild/get_mission_info", R"("guildMissions":[])");
    // Every report is refused, so a report that was sent still has to be repeated.
    player.replies["/guild/update_mission"] = R"({"success":false})";
    const auto count = [&](const char* path) {
        return std::ranges::count_if(player.heard,
                                     [&](const std::string& each) { return each.starts_with(path); });
    };
    const auto posts = [&] { return count("/guild/update_mission"); };
    // The report is made while no missions are known, so it has to be held back until they are.
    GuildMissions::OnUpdateMission(EnumData::GuildMissionCheckType::GET_REINFORCE, 1,
                                   GuildMissions::FlushType::Immediately);
    for (int second = 0; second < 300; ++second) {
        // The condition is never met, so every round runs to the given limit and time passes
        // without waiting for anything.
        player.app.StepUntil([] { return false; }, 3);
        player.app.Step(1, 1);
    }
    EXPECT_LT(count("/guild/get_mission_info"), 10) << "a guild can be without missions for long";

    SetPacket("/guild/get_mission_info", R"("guildMissions":[{"srl":1,"guild_id":3,"mission_id":1,"count":0,
        "slot":1,"mondayOfWeek":"20200309"}],"userMissions":[])");
    Await(GuildManager::RequestGuildMissions());
    EXPECT_TRUE(player.app.StepUntil([&] { return posts() == 1; })) << "missions count once they are known";
    player.app.Step(20);
    // The first report has failed by now. Asking for the missions again must send it once more,
    // without a new call to OnUpdateMission.
    Await(GuildManager::RequestGuildMissions());
    EXPECT_TRUE(player.app.StepUntil([&] { return posts() == 2; }));
    // The missions and the server's time are kept outside the fixture and would reach into later
    // tests.
    GuildMissions::Clear();
    ServerTime::Set({});
}

TEST(GuildRules, CommandersWhoStayAwayAreSucceeded) {
    // The hour of the last visit doesn't count. Fifteen days from the start of 1 March end at
    // midnight on the 16th: that very second is too early for an adviser, and the next one is
    // enough.
    const DateTime played = *DateTime::Parse("2020-03-01 20:00:00");
    using Job = EnumData::GuildJopType;
    const auto may = [&](Job job, const char* now, bool hasAdviser, bool hasGeneral) {
        return GuildPermission::MaySucceed(job, played, *DateTime::Parse(now), hasAdviser, hasGeneral);
    };
    EXPECT_FALSE(may(Job::Adviser, "2020-03-16 00:00:00", true, true));
    EXPECT_TRUE(may(Job::Adviser, "2020-03-16 00:00:01", true, true));
    // While there is an adviser, an admiral has to wait longer: still refused at the start of the
    // 18th, accepted just after the start of the 19th. Without one, the adviser's date applies to
    // the admiral.
    EXPECT_FALSE(may(Job::Admiral, "2020-03-18 00:00:00", true, false));
    EXPECT_TRUE(may(Job::Admiral, "2020-03-19 00:00:01", true, false));
    EXPECT_TRUE(may(Job::Admiral, "2020-03-16 00:00:01", false, false));
    EXPECT_FALSE(may(Job::General, "2020-03-18 00:00:00", false, true));
}

TEST(GuildRecords, AddUpWhatLiesInTheStore) {
    GuildStorage storage;
    // Both spellings of the goods type stand for gold, so 100 and 50 add up to 150 in one entry.
    // The item with amount 0 gets no entry, which leaves a size of 1.
    storage.Read(ParseJson(R"([{"srl":1,"guild_id":3,"goods_type":"T","amount":100},
        {"srl":2,"guild_id":3,"goods_type":"t","amount":50},{"srl":3,"guild_id":3,"item_id":9001,"amount":0}])")
                     .as_array());
    ASSERT_EQ(storage.all.size(), 1u);
    EXPECT_EQ(storage[ToInt(EnumData::GoodsType::Gold)]->amount, 150);
    // The storage has no item 5000, so that history must not be added to the gold: 9 and not 18.
    storage.ReadPresentHistories(
        ParseJson(R"([{"user_id":7,"goods_type":"t","amount":9},{"user_id":7,"item_id":5000,"amount":9}])")
            .as_array());
    EXPECT_EQ(storage.all[0].GetHistory(7), 9);

    GuildMember member;
    constexpr int bounds[] = {100, 200, 300}, limits[] = {1, 2, 3};
    GuildPresent present{};
    present.contribution = Ints(bounds, 3);
    present.maxLimit = Ints(limits, 3);
    // The limit belongs to the first bound that the activity doesn't exceed: 100 is within 100 and
    // gives 1, while 150 is within 200 and gives 2. Past the last bound, as with 350, the last
    // limit holds.
    for (const auto& [activity, limit] : {std::pair(100, 1), {150, 2}, {350, 3}}) {
        member.totalActivityPoint = activity;
        EXPECT_EQ(member.GetPresentLimit(present), limit);
    }
}
