/*
 * Runs the game's requests against a local server that deciphers what it hears and enciphers its
 * usual replies, and checks their order, retries and end when the session goes. Fixture tests that
 * need a session log in first, set replies or failures by path, then step the application until
 * the callbacks have filled one shared list. Other tests use a ready LoggedInPlayer, or read
 * replies and files with no server at all.
 */
#include "net/http_request.h"

#include <gmock/gmock.h>

#include "engine/device/device.h"
#include "engine/files/crypto.h"
#include "engine/files/settings.h"
#include "engine/web/local_server.h"
#include "net/server_setting.h"
#include "server/game_server.h"
#include "support/logged_in_player.h"
#include "ui/popups/panel_popup_2buttons.h"

using engine::ServerRequest;
using engine::ServerResponse;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// A game server that keeps up its side of the cipher.
class Server {
public:
    explicit Server(const engine::Settings& settings) : m_cipher(settings) {}
    std::string url() const { return m_server.url(); }

    // The replies by path, to which "success" is added.
    std::map<std::string, std::string> replies;
    std::map<std::string, ServerResponse> failures;  // by path, each used once
    std::vector<std::string> heard;                  // the path and body of each request

private:
    // The request is deciphered with one copy of the session and the reply enciphered with the
    // other, which still is as it was before the request.
    ServerResponse Answer(const ServerRequest& request) {
        const bool hasSession = request.path != "/patch/versionFilePath";
        PacketSession before = m_session, after = m_session;
        heard.push_back(request.path + " " + ToJson(m_cipher.Decipher(request.body, after, hasSession)));
        // A failure leaves before m_session moves on, so a retry is deciphered from the same
        // session as the failed try. Its body also goes out as it stands, without the cipher.
        if (const auto failure = failures.extract(request.path)) return failure.mapped();
        m_session = after;
        const auto reply = replies.find(request.path);
        const std::string body = reply == replies.end() ? R"({"success":true})" : reply->second;
        std::string packet = *m_cipher.Encipher(body, before, hasSession);
        // Set only after the packet is made: the login reply is still enciphered with the old
        // session, while its UUID header already tells the new one.
        if (request.path == "/user/login") m_session = {"1234"};
        return {.body = std::move(packet), .headers = {{"UUID", hasSession ? m_session.uuid : ""}}};
    }

    PacketCipher m_cipher;
    PacketSession m_session;
    // Declared last, so that it starts after the members Answer uses and stops before they are
    // destroyed.
    engine::LocalServer m_server{[this](const ServerRequest& request) { return Answer(request); }};
};

class HttpRequestTest : public testing::Test {
protected:
    void SetUp() override {
        ServerSetting::Reset();
        app.settings().Set("GAME_SERVER_HOST_URL", server.url());
    }
    // Makes a callback that adds its name and outcome to the list. Being dropped is asked first,
    // so a reply that is both dropped and failed counts as dropped.
    HttpRequest::ResponseCallback Note(std::string what) {
        return [this, what](const Reply& reply) {
            told.push_back(what + (reply.wasDropped() ? " dropped" : reply.failed() ? " failed" : ""));
        };
    }
    // Both lists are emptied at the end, so that a test sees its own requests and answers only. A
    // failed assertion in here leaves this helper, not the test that called it.
    void Login() {
        HttpRequest::Send("/user/login", {}, Note("login"));
        ASSERT_TRUE(app.StepUntil([&] { return !told.empty(); }));
        told.clear();
        server.heard.clear();
    }

    TestApplication app;
    // Comes after app because the cipher is built from the settings of app.
    Server server{app.settings()};
    std::vector<std::string> told;
};

// Waits for a reply inside a routine, where the other tests use a callback. A dropped request must
// wake the routine too, with a reply that converts to false; otherwise it would hang.
struct Asker : engine::Component {
    engine::Routine Ask(std::vector<std::string>& told) {
        const Reply reply = co_await HttpRequest::SendAndWait("/town/info", {{"id", 3}});
        told.push_back(reply ? "waited for " + reply.packet().Get("name", "") : "waited in vain");
    }
};

}  // namespace

TEST_F(HttpRequestTest, SendsInOrderAndTellsInOrder) {
    Login();
    HttpRequest& requests = HttpRequest::instance();
    server.replies["/town/info"] = R"({"success":true,"packet":{"name":"강변"}})";
    // Added in the order 5, -1 but told in the order -1, 5: the lower number hears first, and both
    // hear before the one who asked.
    requests.AddResponseHandler("/town/info", Note("listener 5"), 5);
    requests.AddResponseHandler("/town/info", Note("listener -1"), -1);

    auto* const asker = app.stage().Create("asker")->Add<Asker>();
    asker->StartRoutine(asker->Ask(told));
    // Has the same path and arguments as the request the routine has just made, so it is dropped
    // and the server hears /town/info once. Its callback still comes, but in a later step.
    HttpRequest::Send("/town/info", {{"id", 3}}, Note("duplicate"));
    // The large number must arrive with all its digits, 1152921504606846976, and the arguments in
    // the order given, after the version.
    HttpRequest::Send("/town/list", {{"ids", std::vector{1, 2}}, {"uid", 1ull << 60}}, Note("list"));
    EXPECT_THAT(told, IsEmpty()) << "asking never calls back at once";
    ASSERT_TRUE(app.StepUntil([&] { return told.size() == 5; }));
    EXPECT_THAT(told,
                ElementsAre("duplicate dropped", "listener -1", "listener 5", "waited for 강변", "list"));
    EXPECT_THAT(server.heard,
                ElementsAre(R"(/town/info {"version":"78595","id":3})",
                            R"(/town/list {"version":"78595","ids":[1,2],"uid":1152921504606846976})"));
}

TEST_F(HttpRequestTest, SendsNothingWithoutASessionThatNeedsOne) {
    auto* const asker = app.stage().Create("asker")->Add<Asker>();
    asker->StartRoutine(asker->Ask(told));
    HttpRequest::Send("/town/list", {}, Note("list"));
    HttpRequest::Send("/patch/versionFilePath", {}, Note("open to all"));
    ASSERT_TRUE(app.StepUntil([&] { return told.size() == 3; }));
    // The order is left open here; what counts is that the two requests needing a session end
    // without reaching the server, and that the patch request gets through.
    EXPECT_THAT(told, testing::UnorderedElementsAre("waited in vain", "list dropped", "open to all"));
    EXPECT_THAT(server.heard, ElementsAre("/patch/versionFilePath {}"));
}

TEST_F(HttpRequestTest, SendsNothingThatCantBeEnciphered) {
    app.settings().Set("PACKET_VECTOR", "");
    HttpRequest::Send("/user/login", {{"authID", "7"}}, Note("login"));
    ASSERT_TRUE(app.StepUntil([&] { return !told.empty(); }));
    // The request ends on the client, yet its callback must hear of it, and as a failure rather
    // than as dropped.
    EXPECT_THAT(told, ElementsAre("login failed"));
    EXPECT_THAT(server.heard, IsEmpty());
}

TEST_F(HttpRequestTest, RetriesQuietlyOnceAndThenAsks) {
    Login();
    const auto ask = [this](const std::string& reason) { told.push_back("asked: " + reason); };
    // Used up by the first try, so the quiet retry gets the usual success and the player is never
    // asked.
    server.failures["/a"] = {.status = 500};
    HttpRequest::Send("/a", {}, Note("a"), {.retryPopupCallback = ask});
    ASSERT_TRUE(app.StepUntil([&] { return !told.empty(); }));
    EXPECT_THAT(told, ElementsAre("a"));

    told.clear();
    // Unlike a failure, a reply stays, so the quiet retry meets dbError again and the question
    // comes up. The caller hears nothing until that is answered.
    server.replies["/a"] = R"({"success":false,"errorType":"dbError"})";
    HttpRequest::Send("/a", {}, Note("a"), {.retryPopupCallback = ask});
    ASSERT_TRUE(app.StepUntil([&] { return !told.empty(); }));
    EXPECT_THAT(told, ElementsAre("asked: dbError"));
    // Changed before the retry, which now meets a refusal that is no server fault: it goes to the
    // callback at once, without a second question.
    server.replies["/a"] = R"({"success":false,"errorType":"not enough silver"})";
    HttpRequest::instance().RetryOnPopup();
    ASSERT_TRUE(app.StepUntil([&] { return told.size() == 2; }));
    EXPECT_EQ(told.back(), "a failed") << "the caller handles refusals of the game itself";
}

TEST_F(HttpRequestTest, AReplyThatMakesNoSenseIsAFailure) {
    Login();
    for (const char* const reply : {"nonsense", "[]", "lock", "{}", R"({"success":0})",
                                    R"({"success":false,"errorType":{}})", R"({"success":"true"})"}) {
        SCOPED_TRACE(reply);
        told.clear();
        // Serves one request only. A retry would get the usual success and note a plain \"a\", so
        // hearing \"a failed\" also shows that such replies are not tried again.
        server.failures["/a"] = {.body = reply};
        HttpRequest::Send("/a", {}, Note("a"));
        ASSERT_TRUE(app.StepUntil([&] { return !told.empty(); }));
        EXPECT_THAT(told, ElementsAre("a failed"));
    }
}

TEST_F(HttpRequestTest, ClearAbortsRunningRequests) {
    Login();
    auto* const asker = app.stage().Create("asker")->Add<Asker>();
    // The delay keeps this request running while Clear is called; the one for /town/info is still
    // waiting behind it.
    server.failures["/a"] = {.body = R"({"success":true})", .delay = 0.1};
    HttpRequest::Send("/a", {}, Note("a"));
    asker->StartRoutine(asker->Ask(told));
    // Once the server has heard the request it is surely under way, so Clear meets one running and
    // one waiting request.
    ASSERT_TRUE(app.StepUntil([&] { return server.heard.size() == 1; }));
    HttpRequest::instance().Clear();
    // The same path is accepted again right after Clear, so the aborted request no longer counts
    // as a duplicate.
    HttpRequest::Send("/a", {}, Note("again"));
    ASSERT_TRUE(app.StepUntil([&] { return told.size() == 3; }));
    EXPECT_THAT(told, ElementsAre("a dropped", "waited in vain", "again"));
}

TEST_F(HttpRequestTest, AnExpiredSessionStaysExpired) {
    Login();
    // The late reply brings a UUID header, which must not bring back the session that was ended
    // while the reply was on its way.
    server.failures["/a"] = {.body = R"({"success":true})", .headers = {{"UUID", "1234"}}, .delay = 0.1};
    HttpRequest::Send("/a", {}, Note("a"));
    ASSERT_TRUE(app.StepUntil([&] { return server.heard.size() == 1; }));
    HttpRequest::instance().ExpireSession();
    ASSERT_TRUE(app.StepUntil([&] { return !told.empty(); }));
    EXPECT_FALSE(HttpRequest::instance().HasSession());
}

// Servers write the same things in several ways, and in the packet or beside it.
TEST(HttpRequest, ReadsRepliesHoweverTheyAreWritten) {
    const auto read = [](const char* body) {
        return Reply(std::make_shared<const json::value>(ParseJson(body)));
    };
    // The three bodies say the same: success as true or 1, the key as text or number, a flag as
    // true, 1 or -1, and an empty list as [], {} or empty text.
    for (const char* const granted : {R"({"success":true,"packet":{"key":"47","isOpen":true,"posts":[]}})",
                                      R"({"success":1,"key":47,"isOpen":1,"posts":{},"packet":""})",
                                      R"({"success":true,"key":"47","isOpen":-1,"posts":"","packet":[]})"}) {
        const Reply reply = read(granted);
        EXPECT_TRUE(reply.success() && reply.errorType().empty()) << granted;
        // With picks the object that holds the key, be it the packet or the reply around it, so
        // callers need not know where a server put it.
        const JsonObject told = reply.With("key");
        EXPECT_EQ(told.Get("key", ""), "47") << granted;
        EXPECT_TRUE(told.Get("isOpen", false) && told.Array("posts").empty()) << granted;
        EXPECT_TRUE(reply.packet().Object("myData").members().empty()) << granted;
    }
    // The reason is looked for in several places, and the outer errorType wins over the packet's:
    // the first body gives 1004, not 7. A number becomes text, and an object gives its code.
    for (const char* const refused :
         {R"({"success":false,"errorType":"1004","packet":{"errorType":7}})",
          R"({"success":0,"result":1004})", R"({"success":false,"errorType":{"code":1004}})",
          R"({"success":false,"packet":{"errorType":1004}})"})
        EXPECT_EQ(read(refused).errorType(), "1004") << refused;

    // Covers replies that succeed as a whole while their packet holds an error.
    const auto refusal = [&](const std::string& packet) {
        return read((R"({"success":true,"packet":{)" + packet + "}}").c_str()).Refusal("error");
    };
    // All these values mean that there is no error, even with an errorType of \"full\" beside
    // them.
    for (const char* const none : {"0", R"("0")", "false", "null", R"("")", "[]", "{}"})
        EXPECT_FALSE(refusal(R"("errorType":"full","error":)" + std::string(none))) << none;
    // The reason may stand inside the error, beside it, or as the code of an object beside it.
    for (const char* const full : {R"("error":{"errorType":"full"})", R"("error":1,"errorType":"full")",
                                   R"("error":1,"errorType":{"code":"full"})"})
        EXPECT_EQ(refusal(full), "full") << full;
    EXPECT_EQ(refusal(R"("error":true)"), "");
}

TEST(HttpRequest, TellsThePlayersIdWhenOneIsAskedAbout) {
    LoggedInPlayer player;
    player.Take(R"({"user":{"user_id":42}})");
    HttpRequest::Send("/user/info", {{"uid", 5}, {"full", true}});
    ASSERT_TRUE(player.app.StepUntil([&] { return !player.heard.empty(); }));
    // The id of the logged-in player, 42, comes first and as text; the uid asked about follows as
    // the number 5. The key thus appears twice, since arguments are kept as a list and not merged.
    EXPECT_EQ(player.heard[0], R"(/user/info {"version":"78595","uid":"42","uid":5,"full":true})");
}

TEST(HttpRequest, OtherServersKnowThePlayerByTheGameServersCookie) {
    LoggedInPlayer player;
    std::string heard;
    // Compares the raw body: a request to a full address goes out as plain JSON, and its reply is
    // read as plain JSON too.
    const engine::LocalServer other([&heard](const ServerRequest& request) {
        const auto cookie = engine::FindHeader(request.headers, "Cookie");
        heard = request.path + ' ' + request.body + ' ' + std::string(cookie);
        return ServerResponse{.body = R"({"success":true,"packet":{"myData":{"user":{"user_id":42}}}})"};
    });
    player.cookie = "session=abc; Path=/";
    HttpRequest::Send("/user/info", {});
    RequestArguments arguments = {{"world_id", 7}};
    arguments.push_back({"user_id", 42});
    bool isOver = false;
    // The other server goes by another host name, since cookies don't ask for the port.
    std::string address = other.url() + "/guildWar/moveCorps";
    address.replace(address.find("127.0.0.1"), 9, "localhost");
    HttpRequest::Send(address, arguments, [&](const Reply& reply) { isOver = reply.success(); });
    ASSERT_TRUE(player.app.StepUntil([&] { return isOver; }));
    EXPECT_EQ(heard, R"(/guildWar/moveCorps {"version":"78595","world_id":7,"user_id":42} Zorvik=abc)");
}

// The player is asked while scenes change: all later requests wait for the answer.
TEST(HttpRequest, AsksAgainInTheNextScene) {
    LoggedInPlayer player;
    player.replies["/a"] = R"({"success":false,"errorType":"dbError"})";
    bool isAnswered = false;
    HttpRequest::Send("/a", {}, [&](const Reply&) { isAnswered = true; });
    engine::Object* root = &player.app.MakeUIRoot();
    const auto question = [&] { return player.app.stage().FindComponent<PanelPopup2Buttons>(); };
    ASSERT_TRUE(player.app.StepUntil([&] { return question() != nullptr; }));
    // Takes the open question down with its scene, unanswered. The request must remember that it
    // still needs an answer and ask again under the next root.
    root->Destroy();
    player.app.Step(5);
    player.app.MakeUIRoot();
    ASSERT_TRUE(player.app.StepUntil([&] { return question() != nullptr; }));
    // Cleared before the click, or the retry that the click starts would meet dbError again and
    // ask once more instead of answering.
    player.replies.clear();
    question()->ClickYes();
    EXPECT_TRUE(player.app.StepUntil([&] { return isAnswered; }));
}

TEST(HttpRequest, AnOutdatedClientIsSentToTheStoreInEachScene) {
    LoggedInPlayer player;
    const std::string page = "https://store.example/app";
    player.replies["/a"] =
        R"({"success":false,"errorType":"invalid version","packet":{"iOSAppStoreUrl":")" + page + "\"}}";
    HttpRequest::Send("/a", {});
    engine::Object* root = &player.app.MakeUIRoot();
    const auto notice = [&] { return player.app.stage().FindComponent<PanelPopup2Buttons>(); };
    // Two rounds, because the notice goes with its scene and has to come back in the next,
    // although no new request is sent.
    for (int scene = 0; scene < 2; ++scene) {
        ASSERT_TRUE(player.app.StepUntil([&] { return notice() != nullptr; }));
        player.app.Step(10);
        player.app.Tap(*notice()->Part("1btn/btn"));
        EXPECT_EQ(engine::LastOpenedPage(), page);
        // Replaces the page noted last, so that the second round can't pass on what the first one
        // opened.
        engine::OpenPage("https://elsewhere.example");
        root->Destroy();
        player.app.Step(5);
        root = &player.app.MakeUIRoot();
    }
}

TEST_F(HttpRequestTest, ALostSessionDropsEverything) {
    Login();
    auto* const asker = app.stage().Create("asker")->Add<Asker>();
    server.replies["/a"] = R"({"success":false,"result":"session expired"})";
    HttpRequest::Send("/a", {}, Note("a"));
    asker->StartRoutine(asker->Ask(told));
    ASSERT_TRUE(app.StepUntil([&] { return told.size() == 2; }));
    // The expired session drops the request that met it as well as the one waiting behind it, and
    // neither counts as failed.
    EXPECT_THAT(told, ElementsAre("a dropped", "waited in vain"));
    EXPECT_FALSE(HttpRequest::instance().HasSession());
}

TEST(PacketCipher, ReadsFilesOfTheDeliveryNetwork) {
    const std::string password(16, 'k'), vector(16, 'v');
    const auto blocks =
        engine::Encipher(engine::Cipher::aesCbc, engine::Padding::zeros, password, vector, "hello");
    // The file starts with 8 bytes for the length, lowest byte first, then the 16 bytes of the
    // vector, then the blocks. The size 8 is given because the text would otherwise end at its
    // first zero byte.
    std::string file = std::string("\5\0\0\0\0\0\0\0", 8) + vector + *blocks;
    // The 5 bytes of the text were padded with zeros to a block of 16; the told length cuts the
    // padding off again.
    EXPECT_EQ(GetDecryptedBytes(file, password), "hello");
    // One more than the single block of 16 bytes holds.
    file[0] = 17;
    EXPECT_EQ(GetDecryptedBytes(file, password), std::nullopt) << "the told length is longer than the file";
    EXPECT_EQ(GetDecryptedBytes("short", password), std::nullopt);
    EXPECT_EQ(PacketHash("0"), 48u);
}
