// The way to the game server. Requests are sent one at a time, in the order in which they were made; what a
// reply tells of the player's data is taken over before any callback runs.
//
//     const Reply reply = co_await HttpRequest::SendAndWait("/town/harvest", {{"srl", srl}});
//     if (!reply.success()) …
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/json.h"
#include "core/singleton.h"
#include "engine/objects/callback.h"
#include "net/packet_cipher.h"

namespace engine {
class CookieStore;
}

// The reply to a request. It is empty when the request was dropped, or failed without a reply.
class Reply {
public:
    Reply() = default;
    explicit Reply(std::shared_ptr<const json::value> body) : m_body(std::move(body)) {}
    static Reply Dropped() {
        Reply reply;
        reply.m_wasDropped = true;
        return reply;
    }

    explicit operator bool() const { return m_body != nullptr; }
    JsonObject body() const { return m_body ? JsonObject(*m_body) : JsonObject(); }
    JsonObject packet() const { return body().Object("packet"); }
    // Where the member stands: servers tell some things beside the packet, and others in it.
    JsonObject With(std::string_view member) const { return body().Find(member) ? body() : packet(); }
    bool success() const;
    bool failed() const { return !success() && !m_wasDropped; }
    // A dropped request was neither granted nor refused: an equal one was on its way already, no session was
    // open, the player has logged out, or it failed with disableRetryPopup. There is nothing to report.
    bool wasDropped() const { return m_wasDropped; }
    std::string errorType() const;  // the server's name for the reason of a failure
    // The reason why a successful reply still refuses what was asked: its packet tells so under "error" or
    // "billingError". None when it refuses nothing; empty when it gives no reason.
    std::optional<std::string> Refusal(std::string_view key) const;

private:
    std::shared_ptr<const json::value> m_body;
    bool m_wasDropped = false;
};

// A named value of a request. Numbers, texts, lists, and records with Serialize.
struct RequestArgument {
    template <class T>
    RequestArgument(std::string_view name, const T& value) : name(name) {
        JsonWriter writer;
        writer.Write(value);
        json = writer.text();
    }
    std::string_view name;
    std::string json;
};
using RequestArguments = std::vector<RequestArgument>;

struct RequestOptions {
    bool showNetworkIndicator = true;
    bool disableAutoRetry = false;   // waits longer for the reply, and asks the player at the first failure
    bool disableRetryPopup = false;  // drops a failed request without asking the player
    // Asks the player in place of the common popup, and then calls RetryOnPopup or Clear.
    engine::Callback<void(const std::string& failReason)> retryPopupCallback = {};
};

class HttpRequest : public Singleton<HttpRequest> {
public:
    using ResponseCallback = engine::Callback<void(const Reply&)>;

    // The path is one of the game server's, or the full address of a server that it has named.
    // The callback runs once, before the listeners of the path; also when the request was dropped, but never
    // before Send returns.
    static void Send(std::string_view path, RequestArguments arguments, ResponseCallback callback = {},
                     RequestOptions options = {});
    // Goes on after the listeners of the path have run, or when the request was dropped.
    static engine::RoutineOf<Reply> SendAndWait(std::string_view path, RequestArguments arguments,
                                                RequestOptions options = {});

    // The listener hears all successful replies of the path; listeners of a lower priority hear them first.
    void AddResponseHandler(std::string_view path, const ResponseCallback& listener, int priority = 0);
    void RemoveResponseHandler(std::string_view path, const ResponseCallback& listener);

    // Sends the failed request again about which the player was asked.
    void RetryOnPopup();
    // Drops every request, the one on its way too, so that no caller waits any longer.
    void Clear();

    bool HasSession() const { return m_session.IsOpen(); }
    void ExpireSession();  // forgets the session's cookies too
    const PacketCipher& cipher() const { return *m_cipher; }

    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override;

private:
    struct Context;
    struct Listener {
        ResponseCallback callback;
        int priority;
    };

    std::shared_ptr<Context> Enqueue(std::string_view path, const RequestArguments& arguments,
                                     RequestOptions options);
    void Drop(std::shared_ptr<Context> context);
    static engine::RoutineOf<Reply> WaitFor(std::shared_ptr<Context> context);
    void Post(const std::shared_ptr<Context>& context);
    void Done(const Context& context);
    void ShowIndicator(const Context& context) const;

    std::shared_ptr<const PacketCipher> m_cipher;
    PacketSession m_session;
    std::shared_ptr<engine::CookieStore> m_cookies;
    std::vector<std::shared_ptr<Context>> m_requestQueue;  // only the first request is on its way
    std::vector<std::shared_ptr<Context>> m_dropped;  // dropped requests whose callers have yet to be told
    std::map<std::string, std::vector<Listener>, std::less<>> m_path2Listeners;
};
