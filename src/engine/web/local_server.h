// A small web server for this machine only. It carries the game server that the client brings along for local
// play, and plays the bad servers that tests ask for, which is why it writes its answers byte by byte.
#pragma once

#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>

#include "engine/web/web.h"

namespace engine {

struct ServerRequest {
    std::string method;
    std::string path;   // as sent, up to the "?"
    std::string query;  // after it
    Headers headers;
    std::string body;
};

struct ServerResponse {
    int status = 200;
    std::string body = {};
    Headers headers = {};  // sent as they stand; the true Content-Length is added unless one is given
    bool isKnown = false;  // whether the handler knows who has asked: strangers make way first

    // Faults of a slow line or a bad server, for tests.
    double delay = 0;                          // seconds before the answer begins
    double duration = 0;                       // seconds over which the body is spread
    std::size_t cutAfter = std::string::npos;  // bytes of the body after which the connection ends
};

// The server's end of a WebSocket connection. It lives until its closed handler has run.
class ServerSocket {
public:
    static constexpr std::size_t longestText = 1'000'000;  // a longer text ends the client's connection

    const ServerRequest& request() const { return m_request; }
    // Sends a text in a thread of its own, so that a slow reader holds up nobody else. A socket with too much
    // waiting is closed.
    void Send(std::string_view text);
    void Close();
    // Keeps the socket's place, whoever comes: the handlers know the other side by now.
    void KeepPlace() { m_keepPlace(); }

private:
    friend class LocalServer;
    ServerSocket(int socket, const ServerRequest& request, std::function<void()> keepPlace)
        : m_socket(socket), m_request(request), m_keepPlace(std::move(keepPlace)) {}
    void SendFrame(int kind, std::string_view payload);
    void SendWaiting();
    void EndSending();
    void Drop();
    bool IsClosed();

    int m_socket;
    const ServerRequest& m_request;
    const std::function<void()> m_keepPlace;

    std::mutex m_mutex;  // guards what follows
    std::condition_variable m_changed;
    std::string m_waiting;  // frames
    bool m_isClosed = false, m_isEnding = false;
};

struct ServerSocketHandlers {
    std::function<void(ServerSocket&)> opened = {};
    std::function<void(ServerSocket&, const std::string& text)> received = {};
    std::function<void(ServerSocket&)> closed = {};
};

class LocalServer {
public:
    using Handler = std::function<ServerResponse(const ServerRequest&)>;
    // Handlers run on the server's threads: one at a time, so that what they share needs no lock, or at once.
    enum class Turns { oneAtATime, atOnce };

    // Without a port the server takes a free one.
    explicit LocalServer(Handler handler, ServerSocketHandlers socketHandlers = {}, int port = 0,
                         Turns turns = Turns::oneAtATime);
    ~LocalServer();

    int port() const;
    std::string url() const { return "http://127.0.0.1:" + std::to_string(port()); }

private:
    struct Connection;
    struct State;

    void Accept();
    void Serve(Connection& connection);
    bool Answer(Connection& connection, const ServerResponse& response);
    void ServeSocket(Connection& connection, const ServerRequest& request);

    std::unique_ptr<State> m_state;
};

}  // namespace engine
