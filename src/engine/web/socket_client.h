// A WebSocket connection for texts. Its own thread moves them; its handlers run in Step, on the main thread.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/objects/callback.h"

namespace engine {

// A SocketClient is one connection, from its making to its end. A handler may destroy the client.
class SocketClient : public Living {
public:
    struct Handlers {
        Callback<void()> opened = {};
        Callback<void(const std::string& text)> received = {};
        // The last call, on either side's end. The error says why it failed, and is empty after an orderly
        // end.
        Callback<void(const std::string& error)> closed = {};
    };

    // The address begins with "ws://", or with "wss://" for a server that proves who it is.
    SocketClient(const std::string& url, Handlers handlers);
    ~SocketClient();
    SocketClient(const SocketClient&) = delete;
    SocketClient& operator=(const SocketClient&) = delete;

    bool IsOpen() const { return m_open; }
    // Before the connection is open, texts wait for it.
    void Send(std::string_view text);
    void Close();
    // Hands over what has come. Call it each frame.
    void Step();

private:
    Handlers m_handlers;
    bool m_open = false;
    std::shared_ptr<class SocketLink> m_link;  // the link's thread holds it, too
};

}  // namespace engine
