/*
 * Checks the socket server by itself, then within the game server, and last the client against
 * broken packets. In the first part each client sends its key as soon as it is connected and notes
 * what it hears, and the tests wait for the newest note before they go on. In the second part a
 * player first logs in by HTTP, which tells him address and key, and then uses the events
 * registered here and in the game server. The last part turns the roles around: a bare local
 * server sends raw text to one client.
 */
#include "server/socket_io_server.h"

#include <gmock/gmock.h>

#include "net/socket_io_client.h"
#include "sample_data.h"
#include "server/call.h"
#include "server/game_server.h"
#include "server/people/accounts.h"
#include "server/socket_call.h"
#include "support/test_application.h"

using engine::LogCapture;
using testing::ElementsAre;

namespace {

class SocketIoTest : public testing::Test {
protected:
    using Peer = SocketIoServer::Peer;

    void SetUp() override {
        // The two names say in which members of the message the player's number and key stand. The
        // handler runs only for a key that fits; a wrong one costs the connection.
        sockets.AcceptRegistration("login", "UUID", "AuthKey", [](Peer& peer, const JsonObject&) {
            peer.Emit("logined", "a text, which nobody reads");
        });
        sockets.On("joinRoom", [this](Peer& peer, const JsonObject& data) {
            // The peer joins before the news is relayed, so the newcomer hears of his own arrival:
            // player 7 gets "joined 7".
            peer.Join(data.Get("RoomId", ""));
            sockets.Relay("login", data.Get("RoomId", ""), "joined", {{"uid", peer.uid()}});
        });
        sockets.On("say", [this](Peer& peer, const JsonObject& data) {
            // The last argument leaves the speaker out, so nobody hears his own words.
            sockets.Relay("login", "inn", "said", {{"uid", peer.uid()}, {"text", data.Get("text", "")}},
                          &peer);
        });
        sockets.On("disconnect", [this](Peer& peer, const JsonObject&) {
            sockets.Relay("login", "inn", "left", {{"uid", peer.uid()}});
        });
    }

    // A player's client that notes what it hears.
    SocketIoClient& Connect(std::uint64_t uid, const std::string& key) {
        // Several clients may connect with the same number. They all write into the same list of
        // notes.
        auto& client = *app.stage().Create(std::to_string(uid))->Add<SocketIoClient>();
        // A note is the event's name, followed by a blank and the member as JSON if there is one:
        // "joined 7", but "logined" alone. A text keeps its quotation marks, which is why the
        // tests expect said "hello" with them. The names are kept as bare pointers, so pass
        // literals.
        const auto note = [this, uid](const char* event, const char* member) {
            return SocketIoClient::Handler([this, uid, event, member](const JsonObject& data) {
                const json::value* const value = data.Find(member);
                heard[uid].push_back(event + (value ? ' ' + ToJson(*value) : ""));
            });
        };
        // The key is sent at each "connect", not once, so a client that finds its server again
        // logs in again.
        client.On("connect", {&client, [&client, uid, key](const JsonObject&) {
                                  client.Emit("login", {{"UUID", uid}, {"AuthKey", key}});
                              }});
        for (const char* const event : {"disconnect", "error", "logined", "joined", "left"})
            client.On(event, note(event, "uid"));
        client.On("said", note("said", "text"));
        client.Connect("127.0.0.1:" + std::to_string(server->port()));
        return client;
    }
    // Looks at the newest note only. If something else can follow the awaited event, it may hide
    // it, and the wait ends in false.
    bool Hears(std::uint64_t uid, const std::string& what) {
        return app.WaitUntil([&] { return !heard[uid].empty() && heard[uid].back() == what; });
    }

    TestApplication app;
    std::map<std::uint64_t, std::vector<std::string>> heard;
    // The short interval lets pings come within the 120 milliseconds that one test sleeps.
    SocketIoServer sockets{std::chrono::milliseconds(50)};
    // Stands after the sockets because it uses their handlers: it is made after them and destroyed
    // before them. It is optional so that a test can take the server away in the middle.
    std::optional<engine::LocalServer> server{std::in_place, nullptr, sockets.handlers()};
};

// Handlers like those that a feature of the game server adds.
const Serves tellsKey({{"/test/getKey", [](Call& call) {
                            // The key belongs to the player who asks, so it is given out only by
                            // way of a request with his session.
                            call.packet["key"] = call.sockets.GetKey(call.player.uid);
                            call.packet["server"] = call.sockets.info();
                        }}});
// An event with names for the number and the key is an entrance. The other one is for peers who
// have come in already.
const Hears hearsTest({{"test.enter", [](SocketCall& call) { call.peer.Emit("entered"); }, "uid", "key"},
                       {"test.gain", [](SocketCall& call) {
                            call.player.ChangeUser()["gold"] = call.data.Get("gold", 0);
                            call.peer.Emit("gained", {{"gold", NumberOf(call.player.user(), "gold")}});
                        }}});

// A player who knows where to connect, and with which key.
struct GameServerSockets : testing::Test {
    GameServerSockets() {
        // The login name "7" isn't the player's number. That is looked up in the world afterwards,
        // for the sockets want the number.
        HttpRequest::Send("/user/login", {{"authID", "7"}});
        EXPECT_TRUE(app.WaitUntil([] { return HttpRequest::instance().HasSession(); }));
        CountSockets();
        app.server().Visit([&](World& world) { uid = FindAccount(world, "7")->uid; });
    }
    // Each call also fetches address and key anew. The count stays -1 until the reply is there, so
    // a count of 0 is a real answer.
    int CountSockets() {
        int count = -1;
        HttpRequest::Send("/test/getKey", {}, [&](const Reply& reply) {
            const JsonObject server = reply.packet().Object("server");
            address = server.Get("ip", "") + ":" + std::to_string(server.Get("port", 0));
            key = reply.packet().Get("key", "refused");
            count = server.Get("cnt", 0);
        });
        EXPECT_TRUE(app.WaitUntil([&] { return count >= 0; }));
        return count;
    }
    const SampleData data;
    TestApplication app;
    std::string key, address;
    std::uint64_t uid = 0;
};

}  // namespace

// Without a match, a room or a war, and with numbers that fit nothing: the server lives on.
TEST_F(GameServerSockets, HearEachEventWheneverItComes) {
    const LogCapture log;
    for (const SocketEvent& entrance : Hears::All()) {
        // Events without a key can't open a connection. They are sent below, once through each
        // entrance.
        if (!entrance.keyMember) continue;
        auto& client = *app.stage().Create("client")->Add<SocketIoClient>();
        // All is sent in one go, without waiting for an answer: the entrance first, since the
        // other events need it, and the closing last.
        client.On("connect", [&](const JsonObject&) {
            client.Emit(entrance.name, {{entrance.uidMember, uid}, {entrance.keyMember, key}});
            for (const SocketEvent& event : Hears::All())
                if (!event.keyMember && event.name != std::string_view("disconnect"))
                    for (const char* const told :
                         {"{}", R"({"battleKey":"1","uid":1,"battleId":1,"turn":1})"})
                        client.EmitJson(event.name, told);
            client.Close();
        });
        client.Connect(address);
        // The handler refers to variables of this round, so the round lasts until the client has
        // done with connecting and the server counts no socket.
        ASSERT_TRUE(app.WaitUntil([&] { return !client.IsConnecting() && CountSockets() == 0; }));
    }
    // The warnings show that the messages did arrive and were turned down. Without this line a
    // server that hears nothing would pass.
    EXPECT_GT(log.Count(engine::LogLevel::warning), 10);
    EXPECT_EQ(log.Count(engine::LogLevel::error), 0);
}

TEST_F(GameServerSockets, ChangeTheWorldLikeRequests) {
    int gold = 0;
    auto& client = *app.stage().Create("client")->Add<SocketIoClient>();
    // Each answer sets off the next step: connect, enter, entered, gain, gained. So nothing is
    // sent before the server has let the player in.
    client.On("connect", [&](const JsonObject&) { client.Emit("test.enter", {{"uid", uid}, {"key", key}}); });
    client.On("entered", [&](const JsonObject&) { client.Emit("test.gain", {{"gold", 5}}); });
    client.On("gained", [&](const JsonObject& data) { data.Read("gold", gold); });
    client.Connect(address);
    ASSERT_TRUE(app.WaitUntil([&] { return gold != 0; }));
    // The answer alone could come from a passing copy, so the world itself is asked, too.
    app.server().Visit([&](World& world) { EXPECT_EQ(NumberOf(world.Of(uid).user(), "gold"), 5); });
}

TEST_F(SocketIoTest, TwoPlayersMeetInARoom) {
    SocketIoClient& first = Connect(7, sockets.GetKey(7));
    SocketIoClient& second = Connect(8, sockets.GetKey(8));
    ASSERT_TRUE(Hears(7, "logined") && Hears(8, "logined"));
    first.Emit("joinRoom", {{"RoomId", "inn"}});
    ASSERT_TRUE(Hears(7, "joined 7"));
    second.Emit("joinRoom", {{"RoomId", "inn"}});
    ASSERT_TRUE(Hears(7, "joined 8") && Hears(8, "joined 8"));
    // The app takes no step during this sleep, and the connections must stand nevertheless.
    std::this_thread::sleep_for(std::chrono::milliseconds(120));  // pings come and are answered
    first.Emit("say", {{"text", "안녕"}});
    ASSERT_TRUE(Hears(8, R"(said "안녕")"));
    // A message that is sent right before closing still goes out.
    second.Emit("say", {{"text", "잘 있어"}});
    second.Close();
    ASSERT_TRUE(Hears(7, "left 8"));
    // The full list also shows what is missing: player 7 has not heard his own greeting. The
    // farewell comes before the news that 8 has left.
    EXPECT_THAT(heard[7], ElementsAre("logined", "joined 7", "joined 8", R"(said "잘 있어")", "left 8"));
    // Closing by one's own will brings no "disconnect", so the greeting is still the last note of
    // 8.
    EXPECT_EQ(heard[8].back(), R"(said "안녕")");
}

TEST_F(SocketIoTest, RoomsAreClosedToPlayersOfAnotherService) {
    sockets.AcceptRegistration("registerUser", "UUID", "AuthKey",
                               [](Peer& peer, const JsonObject&) { peer.Emit("logined"); });
    SocketIoClient& member = Connect(7, sockets.GetKey(7));
    SocketIoClient& outsider = Connect(8, sockets.GetKey(8));
    ASSERT_TRUE(Hears(7, "logined") && Hears(8, "logined"));
    member.Emit("joinRoom", {{"RoomId", "inn"}});
    ASSERT_TRUE(Hears(7, "joined 7"));
    // The outsider registers for a second service on the same connection. From then on what is
    // relayed for "login" passes him by, though he joins a room of the same name.
    outsider.Emit("registerUser", {{"UUID", 8}, {"AuthKey", sockets.GetKey(8)}});
    outsider.Emit("joinRoom", {{"RoomId", "inn"}});
    outsider.Emit("say", {{"text", "hello"}});
    ASSERT_TRUE(Hears(7, R"(said "hello")"));
    member.Emit("say", {{"text", "secret"}});
    // Speakers don't hear themselves, so a second joining serves as the mark: once 7 hears of it,
    // the secret has been relayed before.
    member.Emit("joinRoom", {{"RoomId", "inn"}});
    ASSERT_TRUE(Hears(7, "joined 7"));
    ASSERT_TRUE(app.WaitUntil([&] { return heard[8].size() >= 2; }));
    // The steps give a message that went astray the time to arrive before the list is compared.
    app.Step(20);
    EXPECT_THAT(heard[8], ElementsAre("logined", "logined"));
}

TEST_F(SocketIoTest, ClientsWithoutAKeyAreRefused) {
    LogCapture log;
    SocketIoClient& client = Connect(7, "guessed");
    ASSERT_TRUE(Hears(7, "disconnect"));
    // The second connection speaks without having logged in, which is refused for another reason
    // than the wrong key. Both reasons must be in the log.
    client.On("connect", {&client, [&client](const JsonObject&) { client.Emit("say", {{"text", "hi"}}); }});
    client.Connect("127.0.0.1:" + std::to_string(server->port()));
    ASSERT_TRUE(app.WaitUntil([&] { return heard[7].size() == 2; }));
    EXPECT_TRUE(log.Has("a wrong key") && log.Has("not yet allowed"));
    // What somebody offers as a key stays out of the log, even if it is wrong.
    EXPECT_FALSE(log.Has("guessed"));
}

TEST_F(SocketIoTest, NobodyTakesThePlacesOfOthers) {
    constexpr std::uint64_t greedy = 20, newcomer = 99;
    for (std::uint64_t uid = 1; uid <= greedy; ++uid) {
        // Twenty players with four connections each make 80. Whether a connection is let in or
        // closed, it leaves one note, and the wait below counts on that.
        for (int i = 0; i < 4; ++i) Connect(uid, sockets.GetKey(uid));
        ASSERT_TRUE(app.WaitUntil([&] { return heard[uid].size() >= 4; })) << "each is let in or closed";
    }
    Connect(newcomer, sockets.GetKey(newcomer));
    ASSERT_TRUE(Hears(newcomer, "logined"));
    // The newcomer must not only get in but also stay, so these steps leave time for a late
    // "disconnect".
    app.Step(50);
    EXPECT_THAT(heard[newcomer], ElementsAre("logined"));
}

TEST_F(SocketIoTest, ConnectsAgainAfterALoss) {
    SocketIoClient& client = Connect(7, sockets.GetKey(7));
    ASSERT_TRUE(Hears(7, "logined"));
    server.reset();
    ASSERT_TRUE(Hears(7, "disconnect"));
    EXPECT_FALSE(client.IsConnected());
    ASSERT_TRUE(Hears(7, "error")) << "no server answers the next attempt";
    // Without this the client would go on trying. The 400 steps after it show that no further
    // attempt adds a note.
    client.Close();
    app.Step(400);
    EXPECT_THAT(heard[7], ElementsAre("logined", "disconnect", "error"));
}

// Messages that no honest server sends end in a log line or in a lost connection.
TEST(SocketIoClient, SurvivesSenselessMessages) {
    TestApplication app;
    LogCapture log;
    // Each entry must cause exactly one warning, for the count at the end is the length of this
    // list. In Socket.IO "42" begins an event with its name and arguments, and "451-" announces
    // one with a binary attachment.
    constexpr const char* nonsense[] = {"",
                                        "4",
                                        "9",
                                        "42",
                                        "42{}",
                                        "42[]",
                                        "42[1]",
                                        R"(42[{"news":3}])",
                                        "42[\"news\"",
                                        R"(451-["news",{"_placeholder":true,"num":0}])"};
    const engine::LocalServer server(
        nullptr,
        {.opened = [](engine::ServerSocket& socket) { socket.Send("0{}"); },
         .received =
             [&](engine::ServerSocket& socket, const std::string& text) {
                 // The client asks for its namespace with "40". Other texts, such as its answer to
                 // a ping, must not set off the packets again.
                 if (text != "40") return;
                 for (const char* const packet : nonsense) socket.Send(packet);
                 // After the nonsense comes what is valid: the connection, an event with the
                 // acknowledgement number 17 and a second argument, a ping and the goodbye. The
                 // client must still take the 5 out of the first argument.
                 for (const char* const packet : {"40", R"(4217["news",{"id":5},"more"])", "2", "41"})
                     socket.Send(packet);
             }});
    auto& client = *app.stage().Create("client")->Add<SocketIoClient>();
    std::vector<std::string> told;
    client.On("news", [&](const JsonObject& data) { told.push_back(std::to_string(data.Get("id", 0))); });
    client.On("disconnect", [&](const JsonObject&) { told.push_back("gone"); });
    client.Connect("127.0.0.1:" + std::to_string(server.port()));
    ASSERT_TRUE(app.WaitUntil([&] { return told.size() == 2; }));
    EXPECT_THAT(told, ElementsAre("5", "gone"));
    EXPECT_EQ(log.Count(engine::LogLevel::warning), static_cast<int>(std::size(nonsense)));
    EXPECT_EQ(log.Count(engine::LogLevel::error), 0);
}
