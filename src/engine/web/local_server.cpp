#include "engine/web/local_server.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <openssl/sha.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <charconv>
#include <condition_variable>
#include <list>
#include <thread>

#include "engine/files/crypto.h"
#include "engine/log.h"

namespace engine {
namespace {

constexpr std::size_t longestHead = 64 << 10, longestBody = ServerSocket::longestText;
constexpr std::size_t mostUnsent = 16 << 20;  // for one socket, of which the other side reads too little
// Each connection takes a thread. Sockets leave places for requests. When places run short,
// LocalServer::State::MakeRoom tells who makes way.
constexpr std::size_t mostConnections = 100, mostSockets = 75;
constexpr std::size_t pieceSize = 64 << 10;  // of an answer: whoever takes one is still reading
constexpr int patience = 30;                 // seconds

// Sets how long the server waits for the other side to speak (SO_RCVTIMEO) or to listen (SO_SNDTIMEO); 0: for
// ever.
void SetPatience(int socket, int option, int seconds) {
    const timeval time{seconds, 0};
    ::setsockopt(socket, SOL_SOCKET, option, &time, sizeof time);
}

bool SendAll(int socket, std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t sent = ::send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (sent <= 0) return false;
        bytes.remove_prefix(static_cast<std::size_t>(sent));
    }
    return true;
}

enum SocketFrame { continuation = 0, text = 1, close = 8, ping = 9, pong = 10 };

}  // namespace

struct LocalServer::Connection {
    int socket;
    std::string received = {};  // bytes that are still to be read
    std::atomic<bool> ended = false;
    // Since when the server has waited for the other side: to ask, to read the answer, or to make itself
    // known over a socket.
    std::atomic<std::chrono::steady_clock::time_point> waitingSince = std::chrono::steady_clock::now();
    std::atomic<bool> isKnown = false;
    bool isSocket = false, isLeaving = false;  // guarded by the state's mutex
    std::thread thread = {};

    // The value of waitingSince while a request is handled, and of sockets that keep their place.
    static constexpr auto inUse = std::chrono::steady_clock::time_point::max();

    void Wait() { waitingSince = std::chrono::steady_clock::now(); }

    bool Receive() {
        char bytes[16384];
        const ssize_t count = ::recv(socket, bytes, sizeof bytes, 0);
        if (count <= 0) return false;
        received.append(bytes, static_cast<std::size_t>(count));
        return true;
    }
    std::optional<std::string> Take(std::size_t count) {
        while (received.size() < count) {
            if (!Receive()) return {};
        }
        std::string taken = received.substr(0, count);
        received.erase(0, count);
        return taken;
    }
    // Takes the line off the room that is left for a request's head.
    std::optional<std::string> TakeLine(std::size_t& room) {
        std::size_t end;
        while ((end = received.find("\r\n")) == received.npos) {
            if (received.size() > room || !Receive()) return {};
        }
        if (end + 2 > room) return {};
        room -= end + 2;
        auto line = Take(end + 2);
        line->resize(end);
        return line;
    }
    // Reads only the head; the body is read once the request is accepted.
    std::optional<ServerRequest> TakeHead() {
        std::size_t room = longestHead;
        const auto first = TakeLine(room);
        if (!first) return {};
        ServerRequest request;
        const std::size_t target = first->find(' ') + 1;
        request.method = first->substr(0, target - 1);
        request.path = first->substr(target, first->find(' ', target) - target);
        if (const std::size_t query = request.path.find('?'); query != std::string::npos) {
            request.query = request.path.substr(query + 1);
            request.path.resize(query);
        }
        while (true) {
            const auto line = TakeLine(room);
            if (!line) return {};
            if (line->empty()) break;
            const std::size_t colon = std::min(line->find(':'), line->size() - 1);
            const std::size_t value = std::min(line->find_first_not_of(' ', colon + 1), line->size());
            request.headers.emplace_back(line->substr(0, colon), line->substr(value));
        }
        return request;
    }
    bool TakeBody(ServerRequest& request) {
        const std::string_view length = FindHeader(request.headers, "Content-Length");
        std::size_t count = 0;
        std::from_chars(length.data(), length.data() + length.size(), count);
        auto body = count <= longestBody ? Take(count) : std::nullopt;
        if (body) request.body = std::move(*body);
        return body.has_value();
    }
};

struct LocalServer::State {
    Handler handler;
    ServerSocketHandlers socketHandlers;
    const Turns turns;
    int socket = -1;
    int port = 0;
    std::mutex handling = {};

    std::mutex mutex = {};  // guards what follows
    std::condition_variable stopped = {};
    bool stopping = false;
    std::list<Connection> connections = {};
    std::thread thread = {};

    // False when the server stops meanwhile.
    bool Wait(double seconds) {
        std::unique_lock lock(mutex);
        return !stopped.wait_for(lock, std::chrono::duration<double>(seconds), [this] { return stopping; });
    }
    template <class Work>
    void Handle(const Work& work) {
        std::unique_lock lock(handling, std::defer_lock);
        if (turns == Turns::oneAtATime) lock.lock();
        Guard("server handler", work);
    }
    template <class... Args, class... Given>
    void Call(const std::function<void(Args...)>& handler, Given&&... args) {
        if (handler) Handle([&] { handler(std::forward<Given>(args)...); });
    }
    // Closes the connection that makes way; false when it is still in use. Strangers go before those whom the
    // server knows, and whoever has kept it waiting for longest before the others.
    bool MakeRoom(bool amongSockets) {
        const auto order = [](const Connection& each) {
            return std::pair(each.isKnown.load(), each.waitingSince.load());
        };
        Connection* first = nullptr;
        for (Connection& each : connections) {
            if (each.isLeaving || (amongSockets && !each.isSocket)) continue;
            if (!first || order(each) < order(*first)) first = &each;
        }
        if (!first || first->waitingSince.load() == Connection::inUse) return false;
        first->isLeaving = true;
        ::shutdown(first->socket, SHUT_RDWR);
        return true;
    }
    void RemoveEnded() {
        std::erase_if(connections, [](Connection& connection) {
            if (!connection.ended) return false;
            connection.thread.join();
            ::close(connection.socket);
            return true;
        });
    }
    bool HasPlace() {
        const auto leaving = std::ranges::count(connections, true, &Connection::isLeaving);
        if (connections.size() >= 2 * mostConnections) return false;  // those who leave take a thread, too
        return std::ssize(connections) - leaving < std::ptrdiff_t{mostConnections} || MakeRoom(false);
    }
    bool HasPlaceForSocket(Connection& connection) {
        const std::lock_guard lock(mutex);
        const auto open = std::ranges::count_if(connections, [](const Connection& each) {
            return each.isSocket && !each.isLeaving && !each.ended;
        });
        connection.isSocket = open < std::ptrdiff_t{mostSockets} || MakeRoom(true);
        return connection.isSocket;
    }
};

LocalServer::LocalServer(Handler handler, ServerSocketHandlers socketHandlers, int port, Turns turns)
    : m_state(new State{std::move(handler), std::move(socketHandlers), turns}) {
    sockaddr_in address = {};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<std::uint16_t>(port));
    socklen_t size = sizeof address;
    auto* const place = reinterpret_cast<sockaddr*>(&address);
    m_state->socket = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const int yes = 1;  // the port of a server that was just killed
    ::setsockopt(m_state->socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    if (::bind(m_state->socket, place, size) != 0 || ::listen(m_state->socket, 64) != 0 ||
        ::getsockname(m_state->socket, place, &size) != 0) {
        ::close(m_state->socket);
        throw std::runtime_error("no port for the local server");
    }
    m_state->port = ntohs(address.sin_port);
    m_state->thread = std::thread([this] { Accept(); });
}

LocalServer::~LocalServer() {
    {
        const std::lock_guard lock(m_state->mutex);
        m_state->stopping = true;
        for (const Connection& connection : m_state->connections) ::shutdown(connection.socket, SHUT_RDWR);
    }
    m_state->stopped.notify_all();
    ::shutdown(m_state->socket, SHUT_RDWR);
    m_state->thread.join();
    for (Connection& connection : m_state->connections) {
        connection.thread.join();
        ::close(connection.socket);
    }
    ::close(m_state->socket);
}

int LocalServer::port() const { return m_state->port; }

void LocalServer::Accept() {
    while (true) {
        const int socket = ::accept4(m_state->socket, nullptr, nullptr, SOCK_CLOEXEC);
        std::unique_lock lock(m_state->mutex);
        m_state->RemoveEnded();
        // Whoever comes while everybody is in use, or still leaving, waits until that is over.
        while (socket >= 0 && !m_state->stopping && !m_state->HasPlace()) {
            m_state->stopped.wait_for(lock, std::chrono::milliseconds(10));
            m_state->RemoveEnded();
        }
        if (m_state->stopping) {
            if (socket >= 0) ::close(socket);
            return;
        }
        if (socket < 0) continue;
        for (const int option : {SO_RCVTIMEO, SO_SNDTIMEO}) SetPatience(socket, option, patience);
        const int yes = 1;  // a short answer doesn't wait for company
        ::setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
        Connection& connection = m_state->connections.emplace_back(socket);
        connection.thread = std::thread([this, &connection] {
            Serve(connection);
            ::shutdown(connection.socket, SHUT_RDWR);
            connection.ended = true;
        });
    }
}

void LocalServer::Serve(Connection& connection) {
    while (true) {
        connection.Wait();
        auto request = connection.TakeHead();
        if (!request) return;
        // The client never sends an origin: it is some page in the player's browser.
        if (!FindHeader(request->headers, "Origin").empty()) {
            Answer(connection, {.status = 403});
            return;
        }
        if (!FindHeader(request->headers, "Sec-WebSocket-Key").empty())
            return ServeSocket(connection, *request);
        if (!connection.TakeBody(*request)) return;
        connection.waitingSince = Connection::inUse;
        ServerResponse response{500};
        m_state->Handle([&] { response = m_state->handler(*request); });
        if (response.isKnown) connection.isKnown = true;  // and stays so while it fetches files
        if (!Answer(connection, response)) return;
    }
}

bool LocalServer::Answer(Connection& connection, const ServerResponse& response) {
    if (response.delay > 0 && !m_state->Wait(response.delay)) return false;
    std::string head = "HTTP/1.1 " + std::to_string(response.status) + " \r\n";
    for (const auto& [name, value] : response.headers) head += name + ": " + value + "\r\n";
    if (FindHeader(response.headers, "Content-Length").empty())
        head += "Content-Length: " + std::to_string(response.body.size()) + "\r\n";
    connection.Wait();
    if (!SendAll(connection.socket, head + "\r\n")) return false;

    std::string_view rest = std::string_view(response.body).substr(0, response.cutAfter);
    const std::size_t piece = response.duration > 0 ? rest.size() / 20 + 1 : pieceSize;
    while (!rest.empty()) {
        connection.Wait();
        if (!SendAll(connection.socket, rest.substr(0, piece))) return false;
        rest.remove_prefix(std::min(piece, rest.size()));
        if (response.duration > 0 && !m_state->Wait(response.duration / 20)) return false;
    }
    return response.cutAfter >= response.body.size();
}

void LocalServer::ServeSocket(Connection& connection, const ServerRequest& request) {
    if (!m_state->HasPlaceForSocket(connection)) {
        Answer(connection, {.status = 503});
        return;
    }
    connection.Wait();
    const std::string key = std::string(FindHeader(request.headers, "Sec-WebSocket-Key")) +
                            "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
    std::string digest(SHA_DIGEST_LENGTH, '\0');
    SHA1(reinterpret_cast<const unsigned char*>(key.data()), key.size(),
         reinterpret_cast<unsigned char*>(digest.data()));
    SendAll(connection.socket,
            "HTTP/1.1 101 \r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Accept: " +
                ToBase64(digest) + "\r\n\r\n");

    SetPatience(connection.socket, SO_SNDTIMEO, 2);
    SetPatience(connection.socket, SO_RCVTIMEO, 0);
    ServerSocket socket(connection.socket, request, [&connection] {
        connection.isKnown = true;
        connection.waitingSince = Connection::inUse;
    });
    std::thread sending([&socket] { socket.SendWaiting(); });
    m_state->Call(m_state->socketHandlers.opened, socket);
    std::string message;
    while (true) {
        // Two bytes: last frame and kind; masked and length. A length of 126 or 127 stands for a longer
        // field.
        const auto head = connection.Take(2);
        if (!head) break;
        std::size_t length = (*head)[1] & 0x7f;
        if (length >= 126) {
            const auto field = connection.Take(length == 126 ? 2 : 8);
            if (!field) break;
            length = 0;
            for (const char byte : *field) length = length << 8 | static_cast<unsigned char>(byte);
        }
        const auto mask = connection.Take(4);
        if (length > ServerSocket::longestText || message.size() + length > ServerSocket::longestText) break;
        auto payload = mask ? connection.Take(length) : std::nullopt;
        if (!payload) break;
        for (std::size_t i = 0; i < length; ++i) (*payload)[i] ^= (*mask)[i % 4];
        const int kind = (*head)[0] & 0x0f;
        if (kind == SocketFrame::close) socket.SendFrame(SocketFrame::close, *payload);
        if (kind == SocketFrame::close || socket.IsClosed()) break;
        if (kind == SocketFrame::ping) socket.SendFrame(SocketFrame::pong, *payload);
        if (kind > SocketFrame::text) continue;
        message += *payload;
        if (((*head)[0] & 0x80) == 0) continue;
        m_state->Call(m_state->socketHandlers.received, socket, std::exchange(message, {}));
    }
    m_state->Call(m_state->socketHandlers.closed, socket);
    socket.EndSending();
    sending.join();
}

void ServerSocket::SendFrame(int kind, std::string_view payload) {
    std::string frame(1, static_cast<char>(0x80 | kind));
    const std::size_t size = payload.size();
    const int fieldBytes = size < 126 ? 0 : size <= 0xffff ? 2 : 8;
    frame += static_cast<char>(fieldBytes == 0 ? size : fieldBytes == 2 ? 126 : 127);
    for (int i = fieldBytes - 1; i >= 0; --i) frame += static_cast<char>(size >> (8 * i));
    {
        const std::lock_guard lock(m_mutex);
        if (m_isClosed) return;
        if (m_waiting.size() > mostUnsent) return Drop();
        m_isClosed = kind == SocketFrame::close;
        m_waiting.append(frame).append(payload);
    }
    m_changed.notify_one();
}

void ServerSocket::SendWaiting() {
    std::unique_lock lock(m_mutex);
    while (true) {
        m_changed.wait(lock, [this] { return !m_waiting.empty() || m_isEnding; });
        if (m_waiting.empty()) return;
        const std::string frames = std::exchange(m_waiting, {});
        lock.unlock();
        const bool isSent = SendAll(m_socket, frames);
        lock.lock();
        if (!isSent)
            Drop();
        else if (m_isClosed)
            ::shutdown(m_socket, SHUT_RD);  // nothing more is heard, whether or not the other side closes too
    }
}

void ServerSocket::Drop() {
    m_isClosed = true;
    m_waiting.clear();
    ::shutdown(m_socket, SHUT_RDWR);
}

void ServerSocket::EndSending() {
    {
        const std::lock_guard lock(m_mutex);
        m_isClosed = m_isEnding = true;
    }
    m_changed.notify_one();
}

bool ServerSocket::IsClosed() {
    const std::lock_guard lock(m_mutex);
    return m_isClosed;
}

void ServerSocket::Send(std::string_view text) { SendFrame(SocketFrame::text, text); }
void ServerSocket::Close() { SendFrame(SocketFrame::close, {}); }

}  // namespace engine
