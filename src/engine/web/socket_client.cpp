/*
 * Moves WebSocket texts on a thread of its own and hands what comes to the main thread. The
 * client's calls change queues and flags and then wake that thread, which sends one text each time
 * the library reports room. What happens on the line becomes an entry in a list, which Step
 * empties and turns into handler calls. Client and thread share the link, so either may let go
 * first. One mutex guards the queues, the ping and the library's context, while the flags for
 * closing, stopping and ending are atomic.
 */
#include "engine/web/socket_client.h"

#include <libwebsockets.h>

#include <atomic>
#include <condition_variable>
#include <mutex>
#include <thread>

#include "engine/background.h"
#include "engine/log.h"
#include "engine/objects/owned.h"

namespace engine {

// The thread that moves the texts. The library is only touched there, but for the call that wakes it.
class SocketLink {
public:
    // The detached thread's copy of the pointer keeps the link alive after the client has gone, so
    // nobody has to join a thread that is stuck in a connection attempt.
    static std::shared_ptr<SocketLink> Open(std::string url) {
        auto link = std::make_shared<SocketLink>(std::move(url));
        std::thread([link] { link->Run(); }).detach();
        return link;
    }
    enum class News { opened, received, closed };
    using NewsList = std::vector<std::pair<News, std::string>>;

    explicit SocketLink(std::string url) : m_url(std::move(url)) {}
    // The news and m_changed are declared after the context, so they would already be gone if it
    // were destroyed in member order.
    ~SocketLink() { m_context.reset(); }  // still calls Handle

    // A farewell that was sent just before still goes out. Where the line is stuck, or a name is still being
    // looked up, nobody waits: the thread ends by itself.
    void Leave() {
        m_stopping = true;
        Wake();
        // Run sets m_isOver once the queue has drained. After 200 ms m_ended stops its loop even
        // with texts left, and the second Wake gets it out of its wait.
        std::unique_lock lock(m_mutex);
        if (m_changed.wait_for(lock, std::chrono::milliseconds(200), [this] { return m_isOver; })) return;
        m_ended = true;
        lock.unlock();
        Wake();
    }

    void Send(std::string_view text) {
        {
            const std::lock_guard lock(m_mutex);
            m_outgoing.push_back(std::string(LWS_PRE, '\0').append(text));  // room for the library's frame
        }
        Wake();
    }
    void Close() {
        m_closing = true;
        Wake();
    }
    // Waits for the echo of a ping, which comes after all that the server has said until then.
    void WaitForEcho() {
        {
            const std::lock_guard lock(m_mutex);
            m_ping = Ping::wanted;
        }
        Wake();
        std::unique_lock lock(m_mutex);
        // End sets m_ended and then notifies under the mutex, so this wait can't miss it. The ten
        // seconds are for a server that stays silent.
        m_changed.wait_for(lock, std::chrono::seconds(10),
                           [this] { return m_ping == Ping::none || m_ended; });
    }
    NewsList TakeNews() {
        const std::lock_guard lock(m_mutex);
        return std::exchange(m_news, {});
    }

private:
    void Run() {
        lws_set_log_level(0, nullptr);  // failures reach the handlers
        lws_context_creation_info info = {};
        info.port = CONTEXT_PORT_NO_LISTEN;
        info.protocols = protocols;
        info.user = this;
        if (m_url.starts_with("wss://")) info.options = LWS_SERVER_OPTION_DO_SSL_GLOBAL_INIT;
        lws_context* const context = lws_create_context(&info);
        {
            const std::lock_guard lock(m_mutex);
            m_context.reset(context);
        }
        if (context) {
            Connect();
            Wake();  // for what was asked meanwhile
            while (!m_ended && !(m_stopping && HasSaidAll())) lws_service(context, 0);
        } else {
            End("no WebSocket connections on this machine");
        }
        const std::lock_guard lock(m_mutex);
        m_isOver = true;
        m_changed.notify_all();
    }
    void Wake() {
        const std::lock_guard lock(m_mutex);
        if (m_context) lws_cancel_service(m_context.get());
    }
    bool HasSaidAll() {
        const std::lock_guard lock(m_mutex);
        // A connection that was never established has nobody to say farewell to, so its texts
        // don't hold up the stop.
        return !m_established || m_outgoing.empty();
    }

    void Connect() {
        // The parser writes into the text it is given, and host and path then point into it, so
        // this copy must last until the connect call below.
        std::string url = m_url;
        const char *scheme = nullptr, *host = nullptr, *path = nullptr;
        int port = 0;
        const bool isSecure = url.starts_with("wss://");
        if ((!isSecure && !url.starts_with("ws://")) ||
            lws_parse_uri(url.data(), &scheme, &host, &port, &path) != 0)
            return End("no such address");
        const std::string target = std::string("/") + path;
        lws_client_connect_info info = {};
        info.context = m_context.get();
        info.address = info.host = host;
        info.port = port;
        info.path = target.c_str();
        info.alpn = "http/1.1";
        info.ssl_connection = isSecure ? LCCSCF_USE_SSL : 0;  // LCCSCF_USE_SSL checks certificate and name
        info.pwsi = &m_connection;
        if (!lws_client_connect_via_info(&info)) End("no connection");
    }

    void Tell(News news, std::string text = {}) {
        const std::lock_guard lock(m_mutex);
        m_news.emplace_back(news, std::move(text));
    }
    void End(std::string error) {
        // Only the first end is told, so closed arrives once. The news goes in before m_ended is
        // set, so a Step that waits for the echo finds it on waking.
        if (!m_ended) Tell(News::closed, std::move(error));
        m_ended = true;
        const std::lock_guard lock(m_mutex);
        m_changed.notify_all();
    }

    static int Handle(lws* connection, lws_callback_reasons reason, void*, void* data, std::size_t size) {
        auto* const self = static_cast<SocketLink*>(lws_context_user(lws_get_context(connection)));
        return self->Handle(reason, std::string_view(static_cast<const char*>(data), data ? size : 0));
    }
    int Handle(lws_callback_reasons reason, std::string_view data) {
        switch (reason) {
            case LWS_CALLBACK_CLIENT_ESTABLISHED:
                m_established = true;
                Tell(News::opened);
                lws_callback_on_writable(m_connection);
                break;
            case LWS_CALLBACK_EVENT_WAIT_CANCELLED:  // woken
                if (m_established && !m_ended) lws_callback_on_writable(m_connection);
                if (m_closing && !m_established) End({});
                break;
            case LWS_CALLBACK_CLIENT_WRITEABLE:
                return Write() ? 0 : -1;
            case LWS_CALLBACK_CLIENT_RECEIVE:
                if (m_incoming.size() + data.size() > longestText) {
                    // End comes first, so that this reason stands when the library then reports
                    // the closed connection.
                    End("a text without end");
                    return -1;
                }
                m_incoming += data;
                // A text may be spread over frames, and a frame over several calls: 150,000 bytes
                // with the receive buffer of 65,536 take at least three. It is complete only at
                // the end of the last frame.
                if (lws_is_final_fragment(m_connection) && lws_remaining_packet_payload(m_connection) == 0)
                    Tell(News::received, std::exchange(m_incoming, {}));
                break;
            case LWS_CALLBACK_CLIENT_CONNECTION_ERROR:
                End(data.empty() ? "no connection" : std::string(data));
                break;
            case LWS_CALLBACK_CLIENT_RECEIVE_PONG: {
                const std::lock_guard lock(m_mutex);
                m_ping = Ping::none;
                m_changed.notify_all();
                break;
            }
            case LWS_CALLBACK_WS_PEER_INITIATED_CLOSE:
                m_closing = true;
                break;
            case LWS_CALLBACK_CLIENT_CLOSED:
                End(m_closing ? "" : "the connection was cut");
                break;
            default:
                break;
        }
        return 0;
    }

    // False to end the connection.
    bool Write() {
        std::string text;
        {
            const std::lock_guard lock(m_mutex);
            if (m_outgoing.empty() && !m_closing && m_ping == Ping::wanted) {
                m_ping = Ping::sent;
                unsigned char frame[LWS_PRE] = {};
                return lws_write(m_connection, frame + LWS_PRE, 0, LWS_WRITE_PING) >= 0;
            }
            // With nothing left to send, a wanted close ends the connection; until then queued
            // texts still go out.
            if (m_outgoing.empty()) return !m_closing;
            text = std::move(m_outgoing.front());
            m_outgoing.erase(m_outgoing.begin());
        }
        const std::size_t size = text.size() - LWS_PRE;
        auto* const start = reinterpret_cast<unsigned char*>(text.data()) + LWS_PRE;
        lws_callback_on_writable(m_connection);
        return lws_write(m_connection, start, size, LWS_WRITE_TEXT) >= static_cast<int>(size);
    }

    static constexpr std::size_t longestText = 16 << 20;
    static constexpr lws_protocols protocols[] = {{"", &SocketLink::Handle, 0, 65536, 0, nullptr, 0}, {}};

    const std::string m_url;
    lws* m_connection = nullptr;
    bool m_established = false;
    std::string m_incoming;
    std::atomic<bool> m_ended = false;
    // Set by Close and by a close from the server; it decides whether the end counts as orderly.
    std::atomic<bool> m_closing = false;
    std::atomic<bool> m_stopping = false;
    std::mutex m_mutex;  // guards what follows
    Owned<lws_context, lws_context_destroy> m_context;
    std::vector<std::string> m_outgoing;
    NewsList m_news;
    bool m_isOver = false;
    // WaitForEcho sets wanted, Write turns it into sent so that one ping goes out, and the pong
    // sets none again.
    enum class Ping { none, wanted, sent } m_ping = Ping::none;
    std::condition_variable m_changed;
};

SocketClient::SocketClient(const std::string& url, Handlers handlers)
    : m_handlers(std::move(handlers)), m_link(SocketLink::Open(url)) {}
SocketClient::~SocketClient() { m_link->Leave(); }

void SocketClient::Send(std::string_view text) { m_link->Send(text); }
void SocketClient::Close() { m_link->Close(); }

void SocketClient::Step() {
    if (framesWait) m_link->WaitForEcho();
    const Ref<SocketClient> self = this;
    const Handlers handlers = m_handlers;  // the handlers may destroy this object
    // The list is taken out whole, so the link's mutex is free while handlers run, and they may
    // call Send or Close.
    for (const auto& [news, text] : m_link->TakeNews()) {
        m_open = news != SocketLink::News::closed;
        Guard("socket handler", [&] {
            if (news == SocketLink::News::opened) handlers.opened();
            if (news == SocketLink::News::received) handlers.received(text);
            if (news == SocketLink::News::closed) handlers.closed(text);
        });
        // self turns empty once a handler has destroyed the client; no member may be touched then.
        if (!self) return;
    }
}

}  // namespace engine
