/*
 * Talks to a LocalServer over raw TCP sockets, so that the tests can send requests and WebSocket
 * frames that a well-behaved client wouldn't. Stranger is that client: it connects when it is
 * made, says bytes and hears the answer. The tests check whom the server turns away, who keeps a
 * connection in a crowd, and that one reader who takes nothing doesn't delay the others. What the
 * handlers write to is declared before the server, so it outlives the server.
 */
#include "engine/web/local_server.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <list>
#include <thread>

using namespace engine;

namespace {

// A client that says anything to the server, byte by byte.
struct Stranger {
    // The socket already exists here, since its initializer runs before this body although it
    // stands last in the struct.
    explicit Stranger(const LocalServer& server) {
        sockaddr_in place = {};
        place.sin_family = AF_INET;
        place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        place.sin_port = htons(static_cast<std::uint16_t>(server.port()));
        EXPECT_EQ(::connect(socket, reinterpret_cast<sockaddr*>(&place), sizeof place), 0);
    }
    ~Stranger() { ::close(socket); }

    void Say(std::string_view bytes) const {
        while (!bytes.empty()) {
            // MSG_NOSIGNAL turns writing to a closed connection into an error; otherwise SIGPIPE
            // would end the whole test program. A send may also take just part of the bytes, hence
            // the loop.
            const ssize_t sent = ::send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
            if (sent <= 0) return;  // the server has left
            bytes.remove_prefix(static_cast<std::size_t>(sent));
        }
    }
    // All that the server says until it leaves; it has 5 seconds.
    std::string HearToTheEnd() const {
        // The time limit holds for a single recv and begins anew with the next one.
        const timeval patience{5, 0};
        ::setsockopt(socket, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        std::string heard;
        char bytes[4096];
        ssize_t count;
        while ((count = ::recv(socket, bytes, sizeof bytes, 0)) > 0)
            heard.append(bytes, static_cast<std::size_t>(count));
        // A reset connection counts as an end too; just running out of time is a failure.
        EXPECT_FALSE(count < 0 && (errno == EAGAIN || errno == EWOULDBLOCK)) << "the server still listens";
        return heard;
    }

    const int socket = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
};

// The blank line that ends a request is left out, so that a test can add further headers first.
constexpr std::string_view upgrade = "GET / HTTP/1.1\r\nSec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\n";

}  // namespace

TEST(LocalServer, RefusesBrowsersAndEndlessRequests) {
    int handled = 0;
    const LocalServer server(
        [&](const ServerRequest&) {
            ++handled;
            return ServerResponse{};
        },
        {.opened = [&](ServerSocket&) { ++handled; }, .received = [&](auto&, auto&) { ++handled; }});
    const std::string upgraded = std::string(upgrade) + "\r\n";
    // The first frame of a longer text: its length in 8 bytes, an empty mask.
    const auto piece = [](std::uint32_t length) {
        // 01 is a text frame without the mark of the last one; ff says "masked" and "the length
        // follows in 8 bytes". The upper four of these are zero, and the loop adds the lower four,
        // highest first: 1'000'001 gives 00 0f 42 41. A mask of zeros leaves the text as it is.
        std::string head("\x01\xff\0\0\0\0", 6);
        for (int i = 3; i >= 0; --i) head += static_cast<char>(length >> (8 * i));
        return head + std::string(4, '\0') + std::string(length, 'x');
    };
    const struct {
        const char* what;
        std::string said, answer;
        int handled;
    } cases[] = {
        {"a page in a browser", "POST / HTTP/1.1\r\nOrigin: http://x\r\nContent-Length: 9\r\n\r\n", "403", 0},
        {"its socket", std::string(upgrade) + "Origin: http://x\r\n\r\n", "403", 0},
        {"a line without end", "GET /" + std::string(100'000, 'x'), "", 0},
        {"lines without end",
         "GET / HTTP/1.1\r\n" + std::string(50'000, 'x') + "\r\n" + std::string(50'000, 'y'), "", 0},
        {"a huge text", upgraded + piece(1'000'001), "101", 1},
        {"a text in endless pieces", upgraded + piece(600'000) + piece(600'000), "101", 1},
    };
    for (const auto& [what, said, answer, count] : cases) {
        SCOPED_TRACE(what);
        handled = 0;
        const Stranger stranger(server);
        stranger.Say(said);
        // "HTTP/1.1 " has 9 characters, so a status code stands at 9. An empty answer is found at
        // 0 in whatever was heard; those cases rest on the server's leaving and on the count.
        EXPECT_EQ(stranger.HearToTheEnd().find(answer), answer.empty() ? 0u : 9u);
        // The 1 of the last two cases is the opening of the socket: the oversized text is never
        // handed to received.
        EXPECT_EQ(handled, count);
    }
}

TEST(LocalServer, HasAPlaceForPlayersWhoeverHoldsConnections) {
    // An answer this long stays partly unsent while its client doesn't read, which keeps the
    // connection busy.
    const std::string longAnswer(8'000'000, 'x');  // more than the system takes from the server
    const LocalServer server(
        [&](const ServerRequest& request) {
            if (request.path == "/long") return ServerResponse{.body = longAnswer};
            return ServerResponse{.body = "done", .isKnown = request.path == "/player"};
        },
        {.received = [](ServerSocket& socket, const std::string& text) {
            socket.KeepPlace();
            socket.Send(text);
        }});
    // The bytes 81 81 are a whole text frame, masked and one letter long; the letter makes
    // received call KeepPlace.
    const std::string ask = "GET /player HTTP/1.1\r\n\r\n", open = std::string(upgrade) + "\r\n",
                      registers("\x81\x81\0\0\0\0x", 7);
    // Waits for the first bytes without a time limit; being closed or told 503 counts as not
    // answered.
    const auto isAnswered = [](const Stranger& player, std::string_view said) {
        player.Say(said);
        char answer[1000] = {};
        return ::recv(player.socket, answer, sizeof answer - 1, 0) > 0 &&
               !std::string_view(answer).starts_with("HTTP/1.1 503");
    };
    const Stranger known(server), chatting(server);
    ASSERT_TRUE(isAnswered(known, ask));
    // The path is not a known one, yet this connection must still have its place in the rounds
    // below: having asked for /player once is enough.
    ASSERT_TRUE(isAnswered(known, "GET /file HTTP/1.1\r\n\r\n"));
    ASSERT_TRUE(isAnswered(chatting, open));
    ASSERT_TRUE(isAnswered(chatting, registers));
    const struct {
        const char* whoever;
        std::string said;
    } crowds[] = {{"don't register", open},
                  {"don't end their request", "GET / HTTP/1.1\r\n"},
                  {"don't read the answer", "GET /long HTTP/1.1\r\n\r\n"}};
    for (const auto& [whoever, said] : crowds) {
        SCOPED_TRACE(whoever);
        // A list, because it builds its elements in place and never moves them; a copied Stranger
        // would close the same socket twice. The crowd stays connected until the end of the round.
        std::list<Stranger> crowd;
        for (int i = 0; i < 150; ++i) crowd.emplace_back(server).Say(said);
        EXPECT_TRUE(isAnswered(Stranger(server), ask));
        EXPECT_TRUE(isAnswered(Stranger(server), open));
        EXPECT_TRUE(isAnswered(known, ask)) << "strangers make way first";
        EXPECT_TRUE(isAnswered(chatting, std::string("\x89\x80\0\0\0\0", 6))) << "a ping";
    }
}

TEST(LocalServer, ASlowReaderHoldsUpNobodyElse) {
    std::vector<ServerSocket*> sockets;
    // Atomic because the test's thread watches it while the server's handlers change it.
    std::atomic<int> open = 0;
    const LocalServer server(
        [&](const ServerRequest&) {
            const std::string text(1'000'000, 'x');
            for (int i = 0; i < 40; ++i)  // more than the system takes from the server
                for (ServerSocket* const socket : sockets) socket->Send(text);
            return ServerResponse{.body = "done"};
        },
        {.opened =
             [&](ServerSocket& socket) {
                 sockets.push_back(&socket);
                 ++open;
             },
         .closed =
             [&](ServerSocket& socket) {
                 std::erase(sockets, &socket);
                 --open;
             }});
    const Stranger deaf(server), other(server);
    deaf.Say(std::string(upgrade) + "\r\n");
    // The deaf socket has to be in the list before the request comes, or the handler would have
    // nobody to send to.
    for (int i = 0; i < 5000 && open == 0; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    const auto begin = std::chrono::steady_clock::now();
    other.Say("GET / HTTP/1.1\r\n\r\n");
    char answer[8] = {};
    EXPECT_GT(::recv(other.socket, answer, sizeof answer, 0), 0);
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(2)) << "a socket's patience";
    // The deaf client itself is still connected here, so the count can fall to 0 only because the
    // server gave it up.
    for (int i = 0; i < 5000 && open > 0; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_EQ(open, 0) << "the server has closed the connection";
}
