/*
 * Sends the client's requests one after another. Enqueue puts a Context into m_requestQueue, and
 * OnUpdate moves the front one on by its status: Post sends it, the web answer sets the next
 * status, and then it is done, failed, retried or dropped. Send answers by callback, SendAndWait
 * by a routine that waits for isOver. Dropped requests are told at a later update through
 * m_dropped. The cookies and m_session carry over from one request to the next.
 */
#include "net/http_request.h"

#include "core/build.h"
#include "core/client_const.h"
#include "core/looks/common_sounds.h"
#include "core/restart.h"
#include "engine/application.h"
#include "engine/drawing/text.h"
#include "engine/web/web.h"
#include "net/plugin_manager.h"
#include "net/server_setting.h"
#include "net/socket_io_client.h"
#include "player/my_user_data.h"
#include "ui/application_popups.h"
#include "ui/network_indicator.h"

namespace {

// How far the oldest waiting request has come. It moves on once a frame.
enum class Status {
    // The order counts: ShowIndicator takes the statuses up to didSent as a request on its way.
    init,
    willBeSend,
    didSent,
    isDone,
    failed,  // the caller decides what the failure means
    willRetry,
    retryPopupFocused,
    disConnect,
    ignored,
    versionError,
    versionErrorPopup  // the player is told, and no more requests are sent
};

// How many frames the indicator still stays without a request, and the number of its last wish.
int indicatorFrames = 0, indicatorWish = 0;

template <std::size_t size>
bool IsOneOf(std::string_view errorType, const char* const (&known)[size]) {
    return std::ranges::any_of(known,
                               [&](const char* type) { return text::EqualsIgnoreCase(type, errorType); });
}

std::string PacketArrayToPacketString(const RequestArguments& arguments) {
    // Without arguments the packet is empty text, not an object that holds only the version.
    if (arguments.empty()) return {};
    JsonWriter writer;
    writer.BeginObject();
    writer.Write("version", std::string(CurrentBundleVersion::version));
    // Taken while the object is still open, so that the members, which are JSON already, can be
    // appended by hand and the brace closed at the end: {"version":"1.0","a":3}.
    std::string text = writer.text();
    // The player's own id goes first in requests about a player; the member "uid" then stands there twice.
    if (arguments.front().name == "uid") text += ",\"uid\":\"" + std::to_string(Mine().info->uid) + '"';
    for (const RequestArgument& argument : arguments)
        text += ",\"" + std::string(argument.name) + "\":" + argument.json;
    return text + '}';
}

std::array<int, 5> Purse() {
    const UserInfo& user = *Mine().info;
    return {user.gold, user.silver(), user.food(), user.stamp(), user.fame()};
}

// The name of an error: a text, a number, or a record with either as its "code".
std::optional<std::string> ErrorName(const json::value* type) {
    if (type && type->is_object()) type = JsonObject(*type).Find("code");
    if (!type || (!type->is_string() && !type->is_number())) return std::nullopt;
    std::string name;
    ReadJson(*type, name);
    return name;
}

// A reply that its reading thread hands to the main thread.
struct ReadReply {
    // Stays null if the answer couldn't be read; error then says why.
    std::shared_ptr<const json::value> body;
    PacketSession session;
    std::string error;
};

}  // namespace

// The readers of a reply don't throw: to its caller a malformed reply is a failure like any other.
bool Reply::success() const {
    try {
        return body().Get("success", false);
    } catch (const JsonError&) {
        return false;
    }
}
std::string Reply::errorType() const {
    const json::value* const packet = success() ? nullptr : body().Find("packet");
    const JsonObject inside = packet && packet->is_object() ? JsonObject(*packet) : JsonObject();
    // The first name that can be read wins: the body's errorType, then its result, then the
    // errorType inside the packet. An errorType of {"code":"busy"} gives "busy".
    for (const json::value* type :
         {body().Find("errorType"), body().Find("result"), inside.Find("errorType")})
        if (const auto name = ErrorName(type)) return *name;
    return {};
}
// nullopt means that nothing was refused, while an empty text means a refusal without a name.
std::optional<std::string> Reply::Refusal(std::string_view key) const {
    // Some servers always send the key.
    constexpr std::string_view nothing[] = {"0", R"("0")", "false", R"("")", "[]", "{}"};
    const JsonObject told = packet();
    const json::value* const error = told.Find(key);
    // Compared as JSON text, so the number 0 and the text "0" both count as no error.
    if (!error || std::ranges::count(nothing, ToJson(*error)) > 0) return std::nullopt;
    const json::value* const inside = error->is_object() ? JsonObject(*error).Find("errorType") : nullptr;
    return ErrorName(inside ? inside : told.Find("errorType")).value_or("");
}

struct HttpRequest::Context {
    std::string url;
    std::string packet;
    ResponseCallback callback;
    RequestOptions options;

    Status status = Status::init;
    std::string failReason, serverMessage;
    int failedCount = 0;
    engine::WebCall call;
    Reply reply;          // the reply to the last attempt
    bool isOver = false;  // the request has left the queue

    void Fail(std::string_view error);
    // For calls that brought no answer at all. They become willRetry whatever the reason, while
    // Fail chooses by the error's name.
    void FailInTransit(std::string_view reason) {
        ++failedCount;
        failReason = reason;
        status = Status::willRetry;
    }
    bool MayRetryQuietly() const {
        // The first failure makes failedCount 1 and is retried quietly, the second makes it 2 and
        // isn't. The count isn't reset when the player retries from the popup, so a further
        // failure goes straight to the popup again.
        constexpr int most = 2;
        return !options.disableAutoRetry && (failReason == "timeout" || failReason == "web exception") &&
               failedCount < most;
    }
};

void HttpRequest::Context::Fail(std::string_view error) {
    ++failedCount;
    // The status is set first: reading more of a malformed reply may throw.
    if (text::EqualsIgnoreCase(error, "invalid version")) {
        status = Status::versionError;
        if (const auto url = reply.packet().Get("iOSAppStoreUrl", ""); !url.empty())
            ClientConst::iOSAppStoreUrl = url;
    } else if (IsOneOf(error, ClientConst::failErrorType)) {
        status = Status::disConnect;
        if (error == "server mainternance") reply.body().Read("correspond", serverMessage);
    } else if (IsOneOf(error, ClientConst::retryErrorType)) {
        failReason = error;
        status = Status::willRetry;
    } else {
        // Any other error, even one without a name, is left to the caller, who gets the reply.
        status = Status::failed;
    }
}

void HttpRequest::OnCreated() {
    m_cipher = std::make_shared<PacketCipher>(engine::Application::instance().settings());
    // Shared, because a call on its way keeps the store it was sent with, even after ExpireSession
    // has put a new one here.
    m_cookies = std::make_shared<engine::CookieStore>();
}

void HttpRequest::OnDestroyed() { Clear(); }

// ---- Sending requests

std::shared_ptr<HttpRequest::Context> HttpRequest::Enqueue(std::string_view path,
                                                           const RequestArguments& arguments,
                                                           RequestOptions options) {
    auto context = std::make_shared<Context>();
    // A path with "://" is a full address and goes out as it is; others are appended to the game
    // server's address.
    const bool isElsewhere = path.find("://") != std::string_view::npos;
    context->url = (isElsewhere ? "" : ServerSetting::instance().GAME_SERVER_HOST_URL) + std::string(path);
    context->packet = PacketArrayToPacketString(arguments);
    context->options = std::move(options);
    // A request with the same address and packet as one still in the queue, waiting or running,
    // isn't sent again, and its caller gets the dropped reply. Differing options don't make it
    // another request.
    const bool hasTwin = std::ranges::any_of(m_requestQueue, [&](const auto& queued) {
        return queued->url == context->url && queued->packet == context->packet;
    });
    if (hasTwin)
        Drop(context);
    else
        m_requestQueue.push_back(context);
    return context;
}

// The caller of a dropped request hears of it at the next update, since Send never calls back at once.
void HttpRequest::Drop(std::shared_ptr<Context> context) {
    context->call.Abort();
    context->reply = Reply::Dropped();
    context->isOver = true;
    m_dropped.push_back(std::move(context));
}

void HttpRequest::Send(std::string_view path, RequestArguments arguments, ResponseCallback callback,
                       RequestOptions options) {
    // The callback is set after Enqueue has returned. That is in time for a dropped twin too,
    // since m_dropped is only read in OnUpdate.
    instance().Enqueue(path, arguments, std::move(options))->callback = std::move(callback);
}

engine::RoutineOf<Reply> HttpRequest::SendAndWait(std::string_view path, RequestArguments arguments,
                                                  RequestOptions options) {
    // This is no routine itself: the request is queued by the call, and WaitFor needs only the
    // context, so path and arguments needn't outlive it.
    return WaitFor(instance().Enqueue(path, arguments, std::move(options)));
}

engine::RoutineOf<Reply> HttpRequest::WaitFor(std::shared_ptr<Context> context) {
    co_await engine::Until([&context] { return context->isOver; });
    // Together with the wait for isOver this makes the short gap between two requests that
    // ShowIndicator bridges.
    co_await engine::NextFrame();
    co_return context->reply;
}

// A listener of the empty path hears the replies of all paths.
void HttpRequest::AddResponseHandler(std::string_view path, const ResponseCallback& listener, int priority) {
    // A listener that is added twice for a path is heard once, at its newest priority.
    RemoveResponseHandler(path, listener);
    auto& listeners = m_path2Listeners[std::string(path)];
    // Lower priorities come first, and equal ones keep the order of adding: 0, 5 and another 0 end
    // up as 0, 0, 5.
    listeners.insert(std::ranges::upper_bound(listeners, priority, {}, &Listener::priority),
                     {listener, priority});
}

void HttpRequest::RemoveResponseHandler(std::string_view path, const ResponseCallback& listener) {
    const auto found = m_path2Listeners.find(path);
    if (found != m_path2Listeners.end())
        std::erase_if(found->second, [&](const Listener& other) { return other.callback == listener; });
}

void HttpRequest::RetryOnPopup() {
    // Works only while the front request waits for the popup, so a second press can't start a
    // running request anew.
    if (!m_requestQueue.empty() && m_requestQueue.front()->status == Status::retryPopupFocused)
        m_requestQueue.front()->status = Status::init;
}

// A restart drops the player's data next. A socket that connected again after that would register nobody.
static const bool clearsOnRestart = Steps<RestartStep>::Fill(RestartStep::clearRequests, [] {
    if (HttpRequest::HasInstance()) HttpRequest::instance().Clear();
    for (SocketIoClient* const socket : engine::Stage::Current().FindComponents<SocketIoClient>())
        socket->Close();
});

void HttpRequest::Clear() {
    if (!m_requestQueue.empty() || indicatorFrames > 0) NetworkIndicator::Off();
    indicatorFrames = 0;
    for (auto& context : std::exchange(m_requestQueue, {})) Drop(std::move(context));
}

void HttpRequest::ExpireSession() {
    // A new store instead of an emptied one: cookies of an answer still on its way land in the old
    // store and can't bring the session back.
    m_cookies = std::make_shared<engine::CookieStore>();
    m_session = {};
}

// ---- The running request

void HttpRequest::OnUpdate() {
    // The list is taken out first, since a callback may drop more requests; those are told at the
    // next update.
    for (const auto& dropped : std::exchange(m_dropped, {}))
        engine::Guard(dropped->url, [&] { dropped->callback(dropped->reply); });
    if (m_requestQueue.empty()) {
        // The rest of the countdown: 3 becomes 2 in the update in which the last request leaves, 1
        // in the next, and 0 in the one after, unless a new request comes before.
        if (indicatorFrames > 0 && --indicatorFrames == 0)
            NetworkIndicator::OffUnlessWishedSince(indicatorWish);
        return;
    }
    // A copy of the pointer, since the context is still used after it has been erased from the
    // queue.
    const std::shared_ptr<Context> context = m_requestQueue.front();
    const auto leave = [&] {
        m_requestQueue.erase(m_requestQueue.begin());
        context->isOver = true;
    };
    switch (context->status) {
        case Status::init:
            context->status = Status::willBeSend;
            break;
        case Status::willBeSend:
            Post(context);
            break;
        case Status::isDone:
            // Leaves the queue before its callback runs, so that the callback can send the same
            // request again without it being taken for a twin.
            leave();
            Done(*context);
            break;
        case Status::failed:
            leave();
            // Only the request's own callback hears of a failure; the listeners by path are called
            // from Done alone.
            engine::Guard(context->url, [&] { context->callback(context->reply); });
            break;
        case Status::ignored:
            m_requestQueue.erase(m_requestQueue.begin());
            Drop(context);
            break;
        case Status::willRetry:
            if (context->MayRetryQuietly()) {
                context->status = Status::init;
            } else if (context->options.disableRetryPopup) {
                context->status = Status::ignored;
            } else {
                // Set before the popup or the callback is called, because RetryOnPopup does
                // nothing in any other status.
                context->status = Status::retryPopupFocused;
                if (context->options.retryPopupCallback) {
                    context->options.retryPopupCallback(context->failReason);
                } else {
                    Util::ShowRetryRequestPopup(context->failReason);
                }
            }
            break;
        // The status doesn't move on here, so a request left in the queue would bring up the popup
        // again at each update.
        case Status::disConnect:
            Util::ShowDisconnectedErrorPopup(context->serverMessage);  // the popup clears all requests
            break;
        case Status::versionError:
            // Moves on first, so the popup is shown once. The request then stays at the front and
            // holds back those behind it.
            context->status = Status::versionErrorPopup;
            Util::ShowClientUpdatePopup();
            break;
        case Status::didSent:
        case Status::retryPopupFocused:
        case Status::versionErrorPopup:
            break;
    }
    ShowIndicator(*context);
}

void HttpRequest::ShowIndicator(const Context& context) const {
    const Status status = context.status;
    // Any queued request counts, so a silent one at the front still shows the indicator if one
    // behind it wants it.
    const bool isWanted = std::ranges::any_of(
        m_requestQueue, [](const auto& queued) { return queued->options.showNetworkIndicator; });
    if (isWanted && (status <= Status::didSent || status == Status::willRetry)) {
        indicatorWish = NetworkIndicator::On();
        // Whoever has waited for the reply may send the next request two frames later, and the player
        // shouldn't get in between.
        indicatorFrames = 3;
    } else if (status == Status::retryPopupFocused || status == Status::versionErrorPopup) {
        // The popup needs the player's answer, so the indicator goes at once, without the
        // countdown.
        NetworkIndicator::Off();
        indicatorFrames = 0;
    } else if (!isWanted && indicatorFrames > 0 && --indicatorFrames == 0) {
        NetworkIndicator::OffUnlessWishedSince(indicatorWish);
    }
}

void HttpRequest::Post(const std::shared_ptr<Context>& context) {
    context->failReason.clear();
    context->reply = {};
    const bool withSession = NeedCypher(context->url);
    // A request that needs a session isn't sent without one. It is dropped at the next update,
    // with no popup.
    if (NeedSession(context->url) && !HasSession()) {
        context->status = Status::ignored;
        return;
    }
    const ServerSetting& server = ServerSetting::instance();
    // The guild war has servers of its own, which know the player by the game server's cookie.
    if (context->url.find("guildWar/") != std::string::npos && m_cookies->Get(context->url).empty()) {
        // Done only while the store holds nothing for this address, so a cookie already there
        // isn't overwritten.
        const auto own = m_cookies->Get(server.GAME_SERVER_HOST_URL);
        if (!own.empty()) m_cookies->Set(context->url, {"Zorvik", own.front().value});
    }

    // The context keeps the plain packet, so a retry enciphers it afresh with the session of that
    // time.
    std::string body = context->packet;
    if (server.USE_PACKET_ENCRYPT) {
        auto packet = m_cipher->Encipher(body, m_session, withSession);
        if (!packet) return context->Fail("the request can't be enciphered");
        body = std::move(*packet);
    }
    // Set before the call is sent, so that it can't overwrite the status that the answer sets.
    context->status = Status::didSent;

    const auto read = std::make_shared<ReadReply>();
    engine::WebRequest request;
    request.url = context->url;
    request.method = "POST";
    request.headers = {{"service_zone", std::to_string(ToInt(Util::GetCountryCode()))},
                       {"Content-Type", server.USE_PACKET_ENCRYPT ? "text/plain" : "application/json"}};
    request.body = std::move(body);
    // A request that is repeated quietly gives up sooner, after 20000, than one without automatic
    // retries, which gets 30000.
    request.timeout = context->options.disableAutoRetry ? 30000 : 20000;
    request.cookies = m_cookies;
    // Works on copies of the cipher's pointer and the session and writes only to read; the queue,
    // the context and m_session are left to the answer's handler below.
    request.read = [read, cipher = m_cipher, session = m_session, withSession](engine::WebAnswer& answer) {
        read->session = session;
        // This answer is the bare word and not a packet, so it has to be caught before
        // deciphering. It reaches Fail as an error's name.
        if (answer.body == "lock") {
            read->error = "lock";
            return;
        }
        // The answer's UUID must be in the session before Decipher is called with it.
        if (const auto uuid = engine::FindHeader(answer.headers, "UUID"); !uuid.empty())
            read->session.Set(uuid);
        try {
            read->body = std::make_shared<const json::value>(
                cipher->Decipher(answer.body, read->session, withSession));
        } catch (const JsonError& error) {
            read->error = error.what();
        }
    };
    context->call = engine::Application::instance().web().Send(
        std::move(request), {this, [this, context, read, uuid = m_session.uuid](engine::WebAnswer& answer) {
                                 if (answer.result == engine::WebResult::timeout)
                                     return context->FailInTransit("timeout");
                                 if (answer.result != engine::WebResult::ok)
                                     return context->FailInTransit("web exception");
                                 // A session that has expired while the reply was read stays expired.
                                 if (m_session.uuid == uuid) m_session = read->session;
                                 // An answer that is valid JSON but no object, such as [], leaves
                                 // error empty and fails as "response is null".
                                 if (!read->body || !read->body->is_object()) {
                                     context->Fail(read->error.empty() ? "response is null" : read->error);
                                     return;
                                 }
                                 // Stored before Fail is called, which reads the update's address
                                 // and the server's message from it.
                                 context->reply = Reply(read->body);
                                 if (context->reply.success()) {
                                     context->status = Status::isDone;
                                 } else {
                                     context->Fail(context->reply.errorType());
                                 }
                             }});
}

// Brings a successful reply to the game in a fixed order: first the player's data, then the
// request's own callback, then the listeners. Callbacks thus find the data of myData already read
// in.
void HttpRequest::Done(const Context& context) {
    const Reply& reply = context.reply;
    const json::value* const packet = reply.body().Find("packet");
    if (packet && packet->is_object()) {
        const bool isGuildWar = context.url.find("/guildWar/") != std::string::npos;
        const bool isTracked =
            !isGuildWar || context.url.find("/guildWar/battleWorldJoin") != std::string::npos;
        // Stands before myData is read and TrackEventByUserData after it, so the one meets the old
        // data and the other the new.
        if (isTracked) PluginManager::BackUpUserData();
        const auto before = Purse();
        if (reply.packet().Find("myData"))
            engine::Guard("myData", [&] { Mine().Deserialize(reply.packet().Object("myData")); });
        // True if any of the five amounts fell: gold from 100 to 90 is a payment even if food
        // rose, while gains alone are none.
        const bool isPayment = !std::ranges::equal(Purse(), before, std::greater_equal());
        if (isPayment && context.options.showNetworkIndicator) CommonSounds::instance().PlayPayment();
        if (isTracked && context.url.find("/user/login") == std::string::npos)
            PluginManager::TrackEventByUserData(context.url);
    }
    engine::Guard(context.url, [&] { context.callback(reply); });

    const std::size_t host = context.url.find("://");
    const std::size_t path = host == std::string::npos ? host : context.url.find('/', host + 3);
    const std::string served = path == std::string::npos ? "" : context.url.substr(path);
    // Collected before the first is called, since a listener may add or remove handlers.
    // Priorities order the listeners within one path; those of the empty path are not sorted in
    // among them.
    std::vector<Listener> listeners;
    for (const auto& [wanted, theirs] : m_path2Listeners)
        if (wanted.empty() || wanted == served)
            listeners.insert(listeners.end(), theirs.begin(), theirs.end());
    for (const Listener& listener : listeners) engine::Guard(context.url, [&] { listener.callback(reply); });
}
