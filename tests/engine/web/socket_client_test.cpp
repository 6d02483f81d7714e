/*
 * Runs SocketClient against a LocalServer in the same process and checks what its handlers are
 * told: opening, texts, and closing with or without an error. StepUntil drives the client, which
 * has to be stepped by its owner. A close that either side asked for comes with an empty error
 * text, a failure with a reason. The last test destroys the client from within its handlers, which
 * is why the helper looks at the pointer anew in each round.
 */
#include "engine/web/socket_client.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/web/local_server.h"

using namespace engine;

namespace {

// Takes the owning pointer by reference and not the client, so that it notices when a handler
// resets it. Gives up after 2000 rounds of at least a millisecond, and asks the condition a last
// time for the result.
bool StepUntil(const std::unique_ptr<SocketClient>& client, const std::function<bool()>& condition) {
    for (int i = 0; i < 2000 && !condition(); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        if (client) client->Step();
    }
    return condition();
}

std::string SocketUrl(const LocalServer& server) {
    return "ws://127.0.0.1:" + std::to_string(server.port()) + "/socket.io/?EIO=4&transport=websocket";
}

}  // namespace

TEST(SocketClient, CarriesTextsUntilEitherSideCloses) {
    std::string asked;
    const LocalServer server(nullptr,
                             {.opened = [&](ServerSocket& socket) { asked = socket.request().query; },
                              .received =
                                  [](ServerSocket& socket, const std::string& text) {
                                      if (text == "end") return socket.Close();
                                      socket.Send(text);
                                      socket.Send("한글");
                                  }});
    // More than the 65'535 bytes that a 2-byte frame length can tell, so the frame needs the
    // 8-byte form.
    const std::string longText(70'000, 'x');
    for (const bool serverCloses : {true, false}) {
        std::vector<std::string> told;
        const auto client = std::make_unique<SocketClient>(
            SocketUrl(server),
            SocketClient::Handlers{[&] { told.push_back("opened"); },
                                   [&](const std::string& text) { told.push_back(text); },
                                   [&](const std::string& error) { told.push_back("closed" + error); }});
        client->Send(longText);  // the text waits for the connection
        // The three are the opening, the long text sent back and the Korean one.
        ASSERT_TRUE(StepUntil(client, [&] { return told.size() == 3; }));
        EXPECT_TRUE(client->IsOpen());
        if (serverCloses) {
            client->Send("end");
        } else {
            client->Close();
        }
        EXPECT_TRUE(StepUntil(client, [&] { return !client->IsOpen(); }));
        // The closing is told exactly once and without an error, also when the client itself has
        // closed. "end" gets no answer, since the handler returns before it sends.
        EXPECT_TRUE((told == std::vector<std::string>{"opened", longText, "한글", "closed"}));
    }
    EXPECT_EQ(asked, "EIO=4&transport=websocket");
}

TEST(SocketClient, TellsWhyItFailed) {
    auto server = std::make_unique<LocalServer>(nullptr);
    std::optional<std::string> error;
    const SocketClient::Handlers handlers{.closed = [&](const std::string& text) { error = text; }};
    auto client = std::make_unique<SocketClient>(SocketUrl(*server), handlers);
    ASSERT_TRUE(StepUntil(client, [&] { return client->IsOpen(); }));
    // Kept before the server goes, as its port can't be asked for afterwards.
    const std::string url = SocketUrl(*server);
    server.reset();
    EXPECT_TRUE(StepUntil(client, [&] { return error && !error->empty(); })) << "the server has gone";
    // Without this the old error would satisfy the next wait at once.
    error.reset();
    client = std::make_unique<SocketClient>(url, handlers);
    EXPECT_TRUE(StepUntil(client, [&] { return error && !error->empty(); }))
        << "the server refuses the connection";
}

TEST(SocketClient, SecureSocketsRefuseAPlainServer) {
    bool hasOpened = false;
    auto server = std::make_unique<LocalServer>(
        nullptr, ServerSocketHandlers{.opened = [&](ServerSocket&) { hasOpened = true; }});
    std::optional<std::string> error;
    const auto client = std::make_unique<SocketClient>(
        "wss" + SocketUrl(*server).substr(2),
        SocketClient::Handlers{.closed = [&](const std::string& text) { error = text; }});
    // Gives the client's first secure bytes time to reach the plain server; its end then breaks
    // the connection, and the client must report that.
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    server.reset();
    EXPECT_TRUE(StepUntil(client, [&] { return error && !error->empty(); }));
    EXPECT_FALSE(hasOpened);
}

TEST(SocketClient, ClosesAtATextWithoutEnd) {
    // 20 << 20 is 20'971'520 bytes, sent as a single text. The client must give up on it and not
    // hand over a part.
    const LocalServer server(
        nullptr, {.opened = [](ServerSocket& socket) { socket.Send(std::string(20 << 20, 'x')); }});
    std::optional<std::string> error;
    const auto client = std::make_unique<SocketClient>(
        SocketUrl(server), SocketClient::Handlers{.received = [](const std::string&) { ADD_FAILURE(); },
                                                  .closed = [&](const std::string& text) { error = text; }});
    EXPECT_TRUE(StepUntil(client, [&] { return error == "a text without end"; }));
}

TEST(SocketClient, MayBeDestroyedInItsOwnHandlers) {
    const LocalServer server(nullptr, {.opened = [](ServerSocket& socket) {
                                 socket.Send("1");
                                 socket.Send("2");
                                 socket.Close();
                             }});
    // The client is destroyed in its first, second or third call: at the opening, at "1" or at
    // "2".
    for (int last = 0; last < 3; ++last) {
        int calls = 0;
        std::unique_ptr<SocketClient> client;
        const auto tell = [&] {
            // Nothing may be touched after the reset, since it destroys the client and with it the
            // handlers it holds.
            if (calls++ == last) client.reset();
        };
        client = std::make_unique<SocketClient>(
            SocketUrl(server), SocketClient::Handlers{tell, [tell](const std::string&) { tell(); }});
        EXPECT_TRUE(StepUntil(client, [&] { return !client; }));
        // A larger count would mean that the client went on telling after its destruction.
        EXPECT_EQ(calls, last + 1);
    }
}
