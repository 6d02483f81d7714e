// A socket.io connection (Engine.IO protocol 4 over a WebSocket): events by name, each with a JSON object.
// Handlers of an event that brings something else, or nothing, get an object without members.
//
//     m_socket = object().Add<SocketIoClient>();
//     m_socket->On("entered", {this, &Session::OnEntered});
//     m_socket->Connect("127.0.0.1:8080");
//
// The socket itself tells "connect", "disconnect" (a connection is lost) and "error" (none came about, or the
// server has refused it). It tries again until it is closed or destroyed, which a handler may do.
#pragma once

#include <map>
#include <memory>

#include "core/json.h"
#include "engine/objects/object.h"
#include "engine/web/socket_client.h"
#include "net/http_request.h"

class SocketIoClient : public engine::Component {
public:
    using Handler = engine::Callback<void(const JsonObject& data)>;

    double reconnectDelay = 5;  // seconds from a failure to the next attempt
    // The server is silent for these seconds at most; each connection brings the server's own value.
    double pingInterval = 25;
    double pingTimeout = 20;

    void On(std::string_view event, const Handler& handler) { m_handlers[std::string(event)] = handler; }

    // The address is "host:port", or whole when it begins with "ws://" or "wss://".
    void Connect(std::string_view address);
    // Ends the connection without calling any handler. Events that were emitted before are still sent.
    void Close();
    bool IsConnected() const { return m_isConnected; }
    bool IsConnecting() const { return m_socket && !m_isConnected; }

    // Does nothing while there is no connection.
    void Emit(std::string_view event, const RequestArguments& data = {});
    void EmitJson(std::string_view event, std::string_view json);

    void OnUpdate() override;
    void OnDestroyed() override { Close(); }

private:
    void Open();
    void Receive(const std::string& packet);
    void ReceiveMessage(std::string_view message);
    void Lose(const std::string& error);
    void Tell(std::string_view event, const JsonObject& data = {});

    std::string m_url;  // empty while no connection is wanted
    std::map<std::string, Handler, std::less<>> m_handlers;
    std::unique_ptr<engine::SocketClient> m_socket;
    bool m_isConnected = false;
    double m_heardAt = 0;
    double m_lostAt = 0;
};
