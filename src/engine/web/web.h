// Web requests in the background: one thread moves the bytes, the answers are handed over on the main thread.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/objects/callback.h"

namespace engine {

using Headers = std::vector<std::pair<std::string, std::string>>;
// The value of a header, whatever the case of its name; empty when there is none.
std::string_view FindHeader(const Headers& headers, std::string_view name);

// The cookies of the requests that are sent with it. A request that runs keeps the store it was sent with, so
// giving the next ones a new store forgets everything.
class CookieStore {
public:
    struct Cookie {
        std::string name;
        std::string value;
    };

    CookieStore();
    ~CookieStore();
    CookieStore(const CookieStore&) = delete;
    CookieStore& operator=(const CookieStore&) = delete;

    // The cookies that a request to the address would carry.
    std::vector<Cookie> Get(const std::string& url) const;
    // Adds or replaces a cookie for every path of the address's host.
    void Set(const std::string& url, const Cookie& cookie);

private:
    friend class WebWorker;
    struct Share;
    std::unique_ptr<Share> m_share;
};

struct WebAnswer;

struct WebRequest {
    std::string url;  // "http://…", "https://…", or "file://" before the path of a file as it stands
    std::string method = "GET";
    Headers headers = {};
    std::string body = {};
    int timeout = 0;  // milliseconds for the whole exchange; 0: none
    std::shared_ptr<CookieStore> cookies = {};
    std::filesystem::path file =
        {};                         // takes the body in place of the answer, and exists only once it is whole
    std::uint64_t most = 64 << 20;  // the most bytes that the body may have
    bool mayBeFile = false;         // "file://" is refused otherwise: most addresses come from servers
    // Handles a good answer where that takes long, such as parsing it. Runs on the thread that moves the
    // bytes.
    std::function<void(WebAnswer&)> read = {};
};

enum class WebResult {
    ok,
    status,      // the server answered with an error status; the body is what it sent along
    timeout,     // the request's own
    failed,      // no connection, a cut one, or a file that cannot be read
    unwritable,  // the file for the body; the device may be full
    tooLong,     // more than the request takes
    aborted,
};

struct WebAnswer {
    WebResult result = WebResult::ok;
    int status = 0;
    std::string error = {};  // in words; empty when all went well
    Headers headers = {};
    std::string body = {};
};

struct WebTransfer;

// A request on its way. Dropping it changes nothing; only Abort does.
class WebCall {
public:
    WebCall() = default;

    // True from the step that hands over the answer, or from Abort on.
    bool IsDone() const;
    WebAnswer& answer() const;  // once done; the body may be taken out

    std::uint64_t received() const;  // bytes of the body
    double progress() const;         // 0 to 1; stays 0 while the server does not tell the length

    // Ends the connection without calling anybody.
    void Abort();

private:
    friend class Web;
    std::shared_ptr<WebTransfer> m_transfer;
};

class Web {
public:
    using Answered = Callback<void(WebAnswer&)>;

    Web();
    ~Web();  // aborts what still runs

    WebCall Send(WebRequest request, Answered answered = nullptr);
    // Hands over the answers that have come, in the order of their coming. The application calls it each
    // frame.
    void Step();
    // Holds the thread until an answer can be handed over, or for that long. Returns at once when nothing
    // runs.
    void WaitForAnswer(double seconds) const;

private:
    std::unique_ptr<class WebWorker> m_worker;  // from the first request on
};

}  // namespace engine
