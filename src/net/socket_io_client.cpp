/*
 * Speaks Socket.IO over a WebSocket and hands the server's events to handlers by name. Connect
 * stores the address and opens the socket; OnUpdate must run regularly, as it drives the socket,
 * notices silence and reconnects. Packets pass from Receive through ReceiveMessage to Tell. Lose
 * drops the socket but keeps the address, so a new attempt follows, while Close clears both and
 * ends the attempts.
 */
#include "net/socket_io_client.h"

#include <chrono>

#include "engine/application.h"

namespace {

double Now() { return engine::Application::instance().time().sinceStart; }
// Timeouts go by the machine's clock, as the server's pings do.
double MachineNow() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// The first character of a packet, and of a message in a packet.
namespace Packet {
enum : char { open = '0', close = '1', ping = '2', pong = '3', message = '4', noop = '6' };
}
namespace Message {
enum : char { connect = '0', disconnect = '1', event = '2', connectError = '4' };
}

}  // namespace

void SocketIoClient::Connect(std::string_view address) {
    Close();
    const bool isWhole = address.starts_with("ws://") || address.starts_with("wss://");
    m_url = (isWhole ? "" : "ws://") + std::string(address) + "/socket.io/?EIO=4&transport=websocket";
    Open();
}

void SocketIoClient::Open() {
    m_lostAt = Now();
    // A new socket starts with a fresh deadline; with the old time OnUpdate could give it up at
    // once.
    m_heardAt = MachineNow();
    m_socket = std::make_unique<engine::SocketClient>(
        m_url, engine::SocketClient::Handlers{.received = {this, &SocketIoClient::Receive},
                                              .closed = {this, &SocketIoClient::Lose}});
}

void SocketIoClient::Close() {
    // The empty address is what keeps OnUpdate from reconnecting. No event is told, unlike in
    // Lose.
    m_url.clear();
    m_socket.reset();
    m_isConnected = false;
}

void SocketIoClient::OnUpdate() {
    if (m_socket) {
        m_socket->Step();
        // Tested again because Step may run handlers that lose or close the socket. With an
        // interval of 25 s and a timeout of 20 s, the connection counts as lost after more than 45
        // s of silence.
        if (m_socket && MachineNow() - m_heardAt > pingInterval + pingTimeout)
            Lose("the server has fallen silent");
    } else if (!m_url.empty() && Now() - m_lostAt >= reconnectDelay) {
        Open();
    }
}

void SocketIoClient::Emit(std::string_view event, const RequestArguments& data) {
    std::string json;
    // Each member's value must already be JSON text, and names go in unescaped. Two members give
    // "a":1,"b":2.
    for (const RequestArgument& member : data)
        json += (json.empty() ? "\"" : ",\"") + std::string(member.name) + "\":" + member.json;
    EmitJson(event, '{' + json + '}');
}

void SocketIoClient::EmitJson(std::string_view event, std::string_view json) {
    // Events sent before the server has confirmed the connection are dropped, not queued. While
    // the flag is set there is a socket, since Close and Lose clear both.
    if (!m_isConnected) return;
    JsonWriter name;
    name.Write(std::string(event));
    // The event "chat" with {"a":1} goes out as 42["chat",{"a":1}]. The json must not be empty, or
    // the list would end in a comma.
    m_socket->Send(std::string{Packet::message, Message::event, '['} + name.text() + ',' + std::string(json) +
                   ']');
}

// ---- Receiving

void SocketIoClient::Receive(const std::string& packet) {
    // Any packet proves that the server is alive, not only a ping.
    m_heardAt = MachineNow();
    // An empty packet has no character to cut off; substr(1) would throw. It ends up as an unknown
    // packet below.
    const std::string_view rest = std::string_view(packet).substr(packet.empty() ? 0 : 1);
    try {
        switch (packet.empty() ? char() : packet.front()) {
            case Packet::open: {
                const json::value greeting = ParseJson(rest);
                // The server tells milliseconds, the clocks here count seconds: 25000 becomes 25.
                pingInterval = JsonObject(greeting).Get("pingInterval", 25000) / 1000.0;
                pingTimeout = JsonObject(greeting).Get("pingTimeout", 20000) / 1000.0;
                // The open packet only readies the transport. The server answers this request with
                // a connect message, and only that sets m_isConnected.
                m_socket->Send(std::string{Packet::message, Message::connect});
                break;
            }
            case Packet::ping:
                m_socket->Send(std::string{Packet::pong} + std::string(rest));
                break;
            case Packet::message:
                ReceiveMessage(rest);
                break;
            case Packet::close:
                Lose("");
                break;
            case Packet::noop:
                break;
            default:
                throw JsonError("unknown packet");
        }
    } catch (const JsonError& error) {
        // A malformed packet is logged, cut to 80 characters, and skipped; the connection stays
        // up.
        engine::LogWarning("socket: " + std::string(error.what()) + ": " + packet.substr(0, 80));
    }
}

void SocketIoClient::ReceiveMessage(std::string_view message) {
    const char kind = message.empty() ? char() : message.front();
    // A number before the list asks for an answer, which this client doesn't give.
    const std::size_t begin = std::min(message.find_first_not_of("0123456789", 1), message.size());
    // In 212["a"] the search starts after the kind 2 and skips 12, so the list begins at index 3.
    // A message without content leaves a null value.
    const json::value content = begin < message.size() ? ParseJson(message.substr(begin)) : json::value();
    switch (kind) {
        case Message::connect:
            m_isConnected = true;
            Tell("connect");
            break;
        case Message::disconnect:
            Lose("");
            break;
        case Message::event: {
            const json::array* const list = content.if_array();
            if (!list || list->empty() || !list->front().is_string())
                throw JsonError("an event without a name");
            // Only the first argument after the name is passed on, and only if it is an object;
            // otherwise the handler gets an empty one.
            const json::object* const data = list->size() > 1 ? (*list)[1].if_object() : nullptr;
            Tell(list->front().get_string(), data ? JsonObject(*data) : JsonObject());
            break;
        }
        case Message::connectError:
            Lose(JsonObject(content).Get("message", "refused"));
            break;
        default:
            throw JsonError("unknown message");
    }
}

void SocketIoClient::Lose(const std::string& error) {
    if (!error.empty()) engine::LogInfo("socket: " + error);
    m_lostAt = Now();
    // "disconnect" is told only for a connection that had been confirmed, "error" for an attempt
    // that failed before that.
    const bool wasConnected = std::exchange(m_isConnected, false);
    // Emptying m_socket before Tell also lets a handler call Connect: the new socket is stored
    // there and outlives this call.
    const auto gone = std::move(m_socket);  // the socket's handlers may be running
    Tell(wasConnected ? "disconnect" : "error");
}

void SocketIoClient::Tell(std::string_view event, const JsonObject& data) {
    const auto found = m_handlers.find(event);
    if (found == m_handlers.end()) return;
    const Handler handler = found->second;  // the handler may replace itself
    engine::Guard(event, [&] { handler(data); });
}
