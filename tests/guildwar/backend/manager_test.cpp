// The client follows a war whose server sends its steps as it likes.
#include "guildwar/backend/manager.h"

#include <gmock/gmock.h>

#include <atomic>

#include "engine/files/crypto.h"
#include "guildwar/store/buffer_writer.h"
#include "net/socket_io_client.h"
#include "sample_data.h"
#include "server/game_server.h"
#include "support/content_folder.h"
#include "support/test_application.h"

namespace GuildWar {

namespace {

using testing::ElementsAre;

// Runs the guild war's client against a local game server and a local socket server, and checks in
// which order it applies the war's steps and reports its orders. War packs a state in which the
// military power of corps 1 equals the step's number, so one look at that corps tells which step
// was applied last. The fixture answers the login and names the servers; a test sets the world's
// data with AnswerData before it calls Enter, and may replace an answer later to change what the
// client meets next.
std::string War(int seq, bool isWhole = false) {
    Corps corps;
    corps.mutate_corps_id(1);
    corps.mutate_military_power(seq);
    BufferWriter writer;
    writer.Add(&dataBuilder::add_corps, {corps}).Add(&dataBuilder::add_world_seq, WorldSeq(1, 2, 0, seq, 0));
    if (isWhole) writer.Add(&dataBuilder::add_world, World());
    return engine::ToBase64(writer.Finish({"Land"}));
}
// The keys are numbers written as text, in the order given. As text "9" would come after "11", so
// the client has to compare them as numbers.
json::object Steps(std::initializer_list<int> numbers) {
    json::object steps;
    for (const int number : numbers) steps[std::to_string(number)] = War(number);
    return steps;
}

// The members are made in the order of their declaration, before the constructor's body runs: land
// exists before app reads its path, and sockets before server takes its handlers. They go in
// reverse order, so that order has to be kept.
struct GuildWarManager : testing::Test {
    GuildWarManager() {
        HttpRequest::Send("/user/login", {{"authID", std::string("20009")}});
        EXPECT_TRUE(app.WaitUntil([] { return HttpRequest::instance().HasSession(); }));
        sockets.AcceptRegistration(
            "login", "UUID", "AuthKey",
            [](SocketIoServer::Peer& peer, const JsonObject&) { peer.Emit("logined"); });
        sockets.On("enterToWorld", [](SocketIoServer::Peer& peer, const JsonObject&) {
            peer.Emit("enterToWorld", {{"clanDbShard", 1}, {"worldID", 2}});
        });
        sockets.On("leaveFromWorld", [this](SocketIoServer::Peer&, const JsonObject&) { hasLeft = true; });
        app.server().Answer("/guildWar/getAuthKey", [this](const JsonObject& arguments) {
            return json::value{
                {"success", true},
                {"packet", {{"authKey", sockets.GetKey(arguments.Get("userId", std::uint64_t{0}))}}}};
        });
        // The map's name is read at each request, so a test can change it between two attempts to
        // enter.
        app.server().Answer("/guildWar/getWorldMetaData", [this](const JsonObject&) {
            json::object world{{"clan_db_shard", 1}, {"world_id", 2}, {"map", map}};
            const std::string url = app.server().url();
            // Only "socket" begins with an s and gets the socket server's port. The other two
            // share the game server's port, cut from its URL after the last colon: an ending of
            // ":8080" gives 8080. The URL therefore has to end with the port.
            for (const char* const name : {"socket", "logic", "distributor"}) {
                const std::string prefix = name + std::string("_server_");
                world[prefix + "uuid"] = name;
                world[prefix + "ip"] = "127.0.0.1";
                world[prefix + "port"] =
                    *name == 's' ? socketPort() : *text::Parse<int>(url.substr(url.rfind(':') + 1));
            }
            return json::value{{"success", true}, {"packet", {{"guildwarWorld", world}}}};
        });
    }
    // The manager is a singleton and would outlive the test. It is destroyed here because the
    // destructor's body runs before app and the servers go.
    ~GuildWarManager() { Manager::DestroyInstance(); }

    int socketPort() const { return server.port(); }
    // The members that answer returns are laid over the packet's defaults, so a test may also
    // replace to_seq. The tests tell the first load, which asks for the whole state, by a negative
    // from; later requests name a step.
    void AnswerData(std::function<json::object(int from)> answer) {
        app.server().Answer("/guildWar/getWorldData", [answer](const JsonObject& arguments) {
            json::object packet{{"clan_db_shard", 1}, {"world_id", 2}, {"to_seq", 99}};
            for (const auto& member : answer(arguments.Get("from_seq", 0)))
                packet[member.key()] = member.value();
            return json::value{{"success", true}, {"packet", packet}};
        });
    }
    // Whether the guild war's world could be entered; empty when no answer came in time.
    std::optional<bool> Enter() {
        std::optional<bool> result;
        Manager::instance().OnLoginResult = [&](bool isThere) { result = isThere; };
        Manager::OnLogin(1, 2, 3, 4);
        app.WaitUntil([&] { return result.has_value(); });
        return result;
    }

    std::string map = "Land";
    const SampleData data;
    const ContentFolder land{
        {"GuildWarMap/Land.asset",
         "<GuildWarMap><XCount>1</XCount><YCount>1</YCount><Tiles><Tile><TileId>1</TileId><Position>"
         "<X>0</X><Y>0</Y></Position></Tile></Tiles></GuildWarMap>"}};
    TestApplication app{{SOURCE_FOLDER "/sample", land.path()}};
    std::atomic<bool> hasLeft = false;
    SocketIoServer sockets;
    engine::LocalServer server{nullptr, sockets.handlers()};
};

}  // namespace

TEST_F(GuildWarManager, AppliesStepsInTheirOrderWhereverTheyComeFrom) {
    AnswerData([](int from) -> json::object {
        // The snapshot stands at 10, so step 9 is already past and 11 can follow at once. Step 13
        // has to wait until the next request, with from no longer negative, brings 12; then the
        // war stands at 13.
        if (from < 0)
            return {{"dataType", "snapshotAndHistory"},
                    {"snapshot_data", War(10, true)},
                    {"histories", Steps({9, 11, 13})}};
        return {{"dataType", "history"}, {"histories", Steps({12})}};
    });
    EXPECT_EQ(Enter(), true);
    Manager& war = Manager::instance();
    EXPECT_EQ(war.GetWorldSeq(), 13) << "the missing step 12 has been fetched";
    const CorpsData& corps = *war.GetDataTable()->corpsDataTables[CorpsKey(1)];
    EXPECT_EQ(corps.military_power(), 13);

    // An order is confirmed when its effect can be seen, which another order's reply brings.
    app.server().Answer("/guildWar/createUser", [](const JsonObject&) {
        return json::value{{"success", true},
                           {"packet", {{"guildWarSuccess", true}, {"guildWarSeqNumber", 15}}}};
    });
    app.server().Answer("/guildWar/dismissUnits", [](const JsonObject&) {
        // The first order's reply names step 15 but brings no steps, while the client stands at
        // 13. This reply names 14 and brings 15 before 14, so it completes both orders, provided
        // the steps are sorted before they are applied.
        return json::value{
            {"success", true},
            {"packet",
             {{"guildWarSuccess", true}, {"guildWarSeqNumber", 14}, {"guildWarHistories", Steps({15, 14})}}}};
    });
    app.server().Answer("/guildWar/noticePing", [](const JsonObject&) {
        return json::value{{"success", true}, {"packet", {{"guildWarErrMsg", "too many"}}}};
    });
    // Requests for the world's data now bring nothing, so the missing steps can come only with an
    // order's reply.
    AnswerData([](int) { return json::object{{"dataType", "none"}}; });
    std::vector<std::string> heard;
    war.onBeforeResponse.Add([&](int index) { heard.push_back("reply " + std::to_string(index)); });
    war.onResponse.Add([&](int index, const std::string& error) {
        heard.push_back("done " + std::to_string(index) + error + " at " +
                        std::to_string(corps.military_power()));
    });
    EXPECT_EQ(war.RequestCreateUser(), 0);
    ASSERT_TRUE(app.WaitUntil([&] { return heard.size() == 1; }));
    EXPECT_EQ(war.RequestCorpsDismiss(1), 1);
    EXPECT_EQ(war.RequestNoticePing(1, {0, 0}), 2);
    ASSERT_TRUE(app.WaitUntil([&] { return heard.size() == 6; }));
    // Order 0 stays open after its reply until step 15 is applied, and both orders then report a
    // power of 15. The ping's reply has an error and no step number, so it is done without waiting
    // for a step.
    EXPECT_THAT(heard, ElementsAre("reply 0", "reply 1", "done 0 at 15", "done 1 at 15", "reply 2",
                                   "done 2too many at 15"));

    // Steps that are no object are as good as none.
    app.server().Answer("/guildWar/changeUserFace", [](const JsonObject&) {
        return json::value{{"success", true},
                           {"packet", {{"guildWarSuccess", true}, {"guildWarHistories", json::array()}}}};
    });
    EXPECT_EQ(war.RequestChangeUserFace(1, 0), 3);
    EXPECT_TRUE(app.WaitUntil([&] { return heard.back() == "done 3 at 15"; }));

    Manager::OnLogout();
    EXPECT_TRUE(app.WaitUntil([] { return !Manager::HasInstance(); }));
    // A second logout finds no manager and mustn't create one.
    Manager::OnLogout();
    EXPECT_FALSE(Manager::HasInstance());
}

TEST_F(GuildWarManager, HearsOfStepsOverItsSocket) {
    AnswerData([](int from) -> json::object {
        if (from >= 0) return {{"dataType", "none"}};
        return {
            {"dataType", "snapshotAndHistory"}, {"snapshot_data", War(10, true)}, {"histories", Steps({})}};
    });
    sockets.On("tellMore", [](SocketIoServer::Peer& peer, const JsonObject&) {
        // Both updates carry step 11, but world 7 sends a power of 70 and world 2 one of 11. The
        // step's number alone couldn't tell which was applied, so the test looks at the power too.
        const json::object other{{"11", War(70)}};
        peer.Emit("updateHistory", {{"clanDbShard", 1}, {"worldID", 7}, {"toSeq", 11}, {"datas", other}});
        peer.Emit("updateHistory",
                  {{"clanDbShard", 1}, {"worldID", 2}, {"toSeq", 11}, {"datas", Steps({11})}});
    });
    EXPECT_EQ(Enter(), true);
    Manager& war = Manager::instance();
    // The socket enters the world on its own, apart from the result that Enter waits for, so the
    // test waits before it emits.
    ASSERT_TRUE(app.WaitUntil([&] { return war.object().Get<Session>()->IsInWorld(); }));
    war.object().Get<SocketIoClient>()->Emit("tellMore");
    EXPECT_TRUE(app.WaitUntil([&] { return war.GetWorldSeq() == 11; }));
    EXPECT_EQ(war.GetDataTable()->corpsDataTables[CorpsKey(1)]->military_power(), 11)
        << "steps of another world are left out";
    Manager::OnLogout();
    EXPECT_TRUE(app.WaitUntil([&] { return hasLeft.load(); }));
}

TEST_F(GuildWarManager, LearnsFromRefusals) {
    AnswerData([](int from) -> json::object {
        if (from >= 0) return {{"dataType", "history"}, {"histories", Steps({11, 12})}};
        return {
            {"dataType", "snapshotAndHistory"}, {"snapshot_data", War(10, true)}, {"histories", Steps({})}};
    });
    app.server().Answer("/guildWar/dismissUnits", [](const JsonObject&) {
        // The outer success says that the request was answered, the inner one that the order was
        // refused. The refusal names step 12 while the client stands at 10, so the client fetches
        // 11 and 12.
        return json::value{
            {"success", true},
            {"packet", {{"guildWarSuccess", false}, {"guildWarErrMsg", "gone"}, {"guildWarSeqNumber", 12}}}};
    });
    EXPECT_EQ(Enter(), true);
    Manager& war = Manager::instance();
    std::string refusal, why;
    war.onResponse.Add([&](int, const std::string& error) { refusal = error; });
    war.onShutOut.Add([&](const std::string& reason) { why = reason; });
    war.RequestCorpsDismiss(1);
    EXPECT_TRUE(app.WaitUntil([&] { return war.GetWorldSeq() == 12; })) << "the player's state was old";
    EXPECT_EQ(refusal, "gone");

    // No further order is sent after this, so the manager has to meet the failure when it asks for
    // the world's data by itself.
    app.server().Answer("/guildWar/getWorldData", [](const JsonObject&) {
        return json::value{{"success", false}, {"errorType", "no such war"}};
    });
    EXPECT_TRUE(app.WaitUntil([&] { return !why.empty(); })) << "another war has begun";
}

TEST_F(GuildWarManager, SaysWhenAWorldCantBeEntered) {
    AnswerData([](int) {
        return json::object{
            {"dataType", "snapshotAndHistory"}, {"snapshot_data", "AAAA"}, {"histories", json::object()}};
    });
    EXPECT_EQ(Enter(), false) << "the snapshot is damaged";
    // An order that can't be sent gets -1, as the numbers of real orders begin at 0.
    EXPECT_EQ(Manager::instance().RequestCreateUser(), -1);
    AnswerData([](int) { return json::object{{"dataType", json::array()}}; });
    {
        const engine::LogCapture log;
        EXPECT_EQ(Enter(), false) << "the data can't be read";
    }
    AnswerData([](int) {
        // The data is sound again, so the unknown land remains as the reason for the refusal.
        return json::object{
            {"dataType", "snapshotAndHistory"}, {"snapshot_data", War(10, true)}, {"histories", Steps({})}};
    });
    map = "Lost";
    {
        const engine::LogCapture log;
        EXPECT_EQ(Enter(), false) << "this client doesn't know the land";
        EXPECT_TRUE(log.Has("GuildWarMapData.Load(Lost) failed"));
    }
    app.server().Answer("/guildWar/getWorldMetaData", [](const JsonObject&) {
        return json::value{{"success", true}, {"packet", json::object()}};
    });
    EXPECT_EQ(Enter(), false) << "the answer names no servers";
}

}  // namespace GuildWar

TEST(GuildWarScheduleData, KnowsDatesThatAreStillOpen) {
    GuildWar::ScheduleData schedule;
    schedule.play_end = *DateTime::Parse("2026-05-04 06:00:00");
    // A flag may come as text, and a date of zeros stands for one that isn't set, which becomes an
    // empty DateTime. play_end is left out here to show that Read keeps the earlier value.
    schedule.Read(ParseJson(R"({"season_key":7,"is_created":"1","season_end":"2026-06-01 00:00:00",
                                "play_start":"0000-00-00 00:00:00"})"));
    EXPECT_EQ(schedule.season_detail_key, 7);
    EXPECT_TRUE(schedule.is_created);
    EXPECT_EQ(schedule.season_end, *DateTime::Parse("2026-06-01 00:00:00"));
    EXPECT_EQ(schedule.play_start, DateTime());
    EXPECT_EQ(schedule.play_end, *DateTime::Parse("2026-05-04 06:00:00")) << "what isn't told stays";
    // The flag is true for 1, not for just any number other than zero: 2 turns it off again.
    schedule.Read(ParseJson(R"({"is_created":2})"));
    EXPECT_FALSE(schedule.is_created);
}
