/*
 * Fetches web addresses and local files on one worker thread and hands the answers over on the
 * main thread. Send wraps a request in a transfer that the call and the worker share. The worker
 * fills its arriving half through the library's callbacks, judges the result and puts the transfer
 * on the finished list; Step then moves that half into the answer and calls the handler. The
 * worker's mutex guards the lists between the threads, and atomics carry progress and abortion.
 * Cookies live in a store of their own, which a transfer attaches to if its request names one.
 */
#include "engine/web/web.h"

#include <curl/curl.h>

#include <atomic>
#include <condition_variable>
#include <mutex>
#include <thread>

#include "engine/background.h"
#include "engine/drawing/text.h"
#include "engine/files/files.h"
#include "engine/log.h"
#include "engine/objects/owned.h"

namespace engine {
namespace {

constexpr std::string_view fileScheme = "file://";

using EasyHandle = Owned<CURL, curl_easy_cleanup>;
using TextList = Owned<curl_slist, curl_slist_free_all>;

void Append(TextList& list, const std::string& text) {
    // Appending gives back the head of the same list, so the old pointer is released first;
    // otherwise reset would free the list it has just been given.
    list.reset(curl_slist_append(list.release(), text.c_str()));
}

class Address {
public:
    // Blanks and letters beyond ASCII are allowed, and sent escaped.
    explicit Address(const std::string& url) : m_address(curl_url()) {
        curl_url_set(m_address.get(), CURLUPART_URL, url.c_str(), CURLU_URLENCODE);
    }
    std::string Part(CURLUPart part) const {
        char* text = nullptr;
        if (curl_url_get(m_address.get(), part, &text, 0) != CURLUE_OK) return {};
        const Owned<char, curl_free> owner(text);
        return text;
    }

private:
    Owned<CURLU, curl_url_cleanup> m_address;
};

}  // namespace

// The first match wins. The view points into the headers, which must outlive it, and an absent
// header looks the same as an empty one.
std::string_view FindHeader(const Headers& headers, std::string_view name) {
    for (const auto& [key, value] : headers) {
        if (text::EqualsIgnoreCase(key, name)) return value;
    }
    return {};
}

struct CookieStore::Share {
    CURLSH* handle = curl_share_init();
    // Transfers on the worker and the handles of Get and Set may use the cookies at the same
    // moment, so the library takes this lock around its use of them.
    std::mutex mutex;

    Share() {
        curl_share_setopt(handle, CURLSHOPT_SHARE, CURL_LOCK_DATA_COOKIE);
        curl_share_setopt(handle, CURLSHOPT_USERDATA, this);
        curl_share_setopt(
            handle, CURLSHOPT_LOCKFUNC, +[](CURL*, curl_lock_data, curl_lock_access, void* self) {
                static_cast<Share*>(self)->mutex.lock();
            });
        curl_share_setopt(
            handle, CURLSHOPT_UNLOCKFUNC,
            +[](CURL*, curl_lock_data, void* self) { static_cast<Share*>(self)->mutex.unlock(); });
    }
    ~Share() { curl_share_cleanup(handle); }

    void Attach(CURL* easy) const {
        curl_easy_setopt(easy, CURLOPT_SHARE, handle);
        curl_easy_setopt(easy, CURLOPT_COOKIEFILE, "");  // turns cookies on
    }
};

CookieStore::CookieStore() : m_share(std::make_unique<Share>()) {}
CookieStore::~CookieStore() = default;

std::vector<CookieStore::Cookie> CookieStore::Get(const std::string& url) const {
    const EasyHandle easy(curl_easy_init());
    m_share->Attach(easy.get());
    curl_slist* lines = nullptr;
    curl_easy_getinfo(easy.get(), CURLINFO_COOKIELIST, &lines);
    const TextList owner(lines);

    const Address address(url);
    const std::string host = address.Part(CURLUPART_HOST);
    const std::string path = address.Part(CURLUPART_PATH);
    const bool secure = address.Part(CURLUPART_SCHEME) == "https";
    std::vector<Cookie> cookies;
    for (; lines; lines = lines->next) {
        // domain, whether it holds for those below, path, secure, expiry, name, value
        const auto fields = text::Split(lines->data, '\t');
        if (fields.size() != 7) continue;
        std::string_view domain = fields[0];
        if (domain.starts_with("#HttpOnly_")) domain.remove_prefix(10);
        if (domain.starts_with('.')) domain.remove_prefix(1);
        // The added dot keeps lookalikes out: with domain "example.org", "play.example.org" fits
        // and "myexample.org" doesn't.
        const bool below = fields[1] == "TRUE" && host.ends_with("." + std::string(domain));
        // For the cookie path "/game" the addresses "/game" and "/game/list" fit, but "/games"
        // doesn't, as its character at 5 isn't a slash.
        const bool inPath = path.starts_with(fields[2]) &&
                            (fields[2].ends_with('/') || path == fields[2] || path[fields[2].size()] == '/');
        if ((host != domain && !below) || !inPath || (fields[3] == "TRUE" && !secure)) continue;
        cookies.push_back({std::string(fields[5]), std::string(fields[6])});
    }
    return cookies;
}

void CookieStore::Set(const std::string& url, const Cookie& cookie) {
    const EasyHandle easy(curl_easy_init());
    m_share->Attach(easy.get());
    const Address address(url);
    const auto add = [&](const std::string& path, const char* expiry) {
        // The same seven fields that Get reads. The first FALSE ties the cookie to this very host,
        // without those below it.
        const std::string line = address.Part(CURLUPART_HOST) + "\tFALSE\t" + path + "\tFALSE\t" + expiry +
                                 '\t' + cookie.name + '\t' + cookie.value;
        curl_easy_setopt(easy.get(), CURLOPT_COOKIELIST, line.c_str());
    };
    // One that only holds for the address's own folder would go first, and grow old there.
    const std::string path = address.Part(CURLUPART_PATH);
    // For "/login/start" the last slash is at 6, so "/login" gets a cookie with expiry 1, a second
    // into 1970 and long past. The one for "/" has expiry 0 and lasts for the session. "/start"
    // has its slash at 0 and needs no such step.
    if (const std::size_t end = path.rfind('/'); end != path.npos && end > 0) add(path.substr(0, end), "1");
    add("/", "0");
}

// One request on its way. The members are split by thread: the worker owns arriving until Finish
// puts the transfer on the finished list under the mutex, after which the main thread may take it.
// The shared pointer keeps it alive for the worker even if the caller drops the call.
struct WebTransfer {
    WebRequest request;

    // Only the worker touches these members until it has finished.
    WebAnswer arriving;
    std::string source;  // the address that has sent the headers
    std::unique_ptr<NewFile> file;
    std::uint64_t taken = 0;  // bytes of the body
    TextList headers;
    EasyHandle easy;  // goes before the cookies of the request

    // Both threads touch these members.
    std::atomic<std::uint64_t> received = 0;
    std::atomic<std::uint64_t> expected = 0;
    std::atomic<bool> aborted = false;

    // Only the main thread touches these members.
    bool done = false;
    WebAnswer answer;
    Web::Answered answered;
};

// The thread that moves the bytes.
class WebWorker {
public:
    using Transfers = std::vector<std::shared_ptr<WebTransfer>>;

    WebWorker() : m_thread([this] { Run(); }) {}
    // The wakeup ends a poll that might last another second. Transfers still moving are dropped,
    // and their handlers aren't called.
    ~WebWorker() {
        {
            const std::lock_guard lock(m_mutex);
            m_stopping = true;
        }
        curl_multi_wakeup(m_multi.get());
        m_thread.join();
    }

    void Add(std::shared_ptr<WebTransfer> transfer) {
        {
            const std::lock_guard lock(m_mutex);
            m_added.push_back(std::move(transfer));
            // Counted from here, before the worker has seen the transfer, so that WaitForFinished
            // doesn't take a waiting one for none.
            ++m_running;
        }
        // Waking is the one call on the multi handle that other threads may make while it is in
        // use; the rest belongs to Run.
        curl_multi_wakeup(m_multi.get());
    }

    Transfers TakeFinished() {
        const std::lock_guard lock(m_mutex);
        return std::exchange(m_finished, {});
    }

    void WaitForFinished(double seconds) {
        std::unique_lock lock(m_mutex);
        // Normally one finished transfer is enough; with framesWait set, all that are running must
        // finish. With nothing under way it returns at once.
        m_finishedOne.wait_for(lock, std::chrono::duration<double>(seconds),
                               [this] { return (!m_finished.empty() && !framesWait) || m_running == 0; });
    }

private:
    void Run() {
        Transfers moving;
        while (true) {
            Transfers added;
            {
                const std::lock_guard lock(m_mutex);
                if (m_stopping) break;
                added = std::exchange(m_added, {});
            }
            for (const auto& transfer : added) {
                if (transfer->request.url.starts_with(fileScheme)) {
                    TakeFile(*transfer);
                    Finish(transfer);
                } else {
                    Prepare(*transfer);
                    curl_multi_add_handle(m_multi.get(), transfer->easy.get());
                    moving.push_back(transfer);
                }
            }
            int count = 0;
            curl_multi_perform(m_multi.get(), &count);
            while (const CURLMsg* const message = curl_multi_info_read(m_multi.get(), &count)) {
                if (message->msg != CURLMSG_DONE) continue;
                // Copied now, because the message is no longer valid once the handle is removed.
                const CURLcode code = message->data.result;
                const auto ended = std::ranges::find(
                    moving, message->easy_handle, [](const auto& transfer) { return transfer->easy.get(); });
                const auto transfer = *ended;
                moving.erase(ended);
                curl_multi_remove_handle(m_multi.get(), transfer->easy.get());
                Judge(*transfer, code);
                Finish(transfer);
            }
            // Waits for traffic, a wakeup or one second. A wakeup from before the poll is
            // remembered, so a transfer added since the list was taken isn't left waiting.
            curl_multi_poll(m_multi.get(), nullptr, 0, 1000, nullptr);
        }
        for (const auto& transfer : moving) curl_multi_remove_handle(m_multi.get(), transfer->easy.get());
    }

    static void Prepare(WebTransfer& transfer) {
        const WebRequest& request = transfer.request;
        transfer.easy.reset(curl_easy_init());
        const auto set = [easy = transfer.easy.get()](CURLoption option, auto value) {
            curl_easy_setopt(easy, option, value);
        };
        const Address address(request.url);
        set(CURLOPT_URL, address.Part(CURLUPART_URL).c_str());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        // A redirection can't lead from https to http.
        const bool isSecure = address.Part(CURLUPART_SCHEME) == "https";
        set(CURLOPT_REDIR_PROTOCOLS_STR, isSecure ? "https" : "http,https");
        set(CURLOPT_PROXY, "");
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_QUICK_EXIT, 1L);  // quitting doesn't wait for a name server
        set(CURLOPT_FOLLOWLOCATION, 1L);
        set(CURLOPT_MAXREDIRS, 10L);
        set(CURLOPT_TIMEOUT_MS, static_cast<long>(request.timeout));
        // The body isn't copied: the library keeps the pointer, so the request has to stay
        // unchanged while it moves. Its size is given, so zero bytes may occur in it. POSTFIELDS
        // makes the request a POST, and other methods then only replace the word.
        if (request.method != "GET") {
            set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
            set(CURLOPT_POSTFIELDS, request.body.c_str());
            if (request.method != "POST") set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
        }
        Append(transfer.headers, "Expect:");  // don't ask before sending a long body
        for (const auto& [name, value] : request.headers) Append(transfer.headers, name + ": " + value);
        set(CURLOPT_HTTPHEADER, transfer.headers.get());
        if (request.cookies) request.cookies->m_share->Attach(transfer.easy.get());

        set(CURLOPT_HEADERDATA, &transfer);
        set(
            CURLOPT_HEADERFUNCTION, +[](char* data, std::size_t, std::size_t size, void* self) {
                TakeHeader(*static_cast<WebTransfer*>(self), {data, size});
                return size;
            });
        set(CURLOPT_WRITEDATA, &transfer);
        set(
            CURLOPT_WRITEFUNCTION, +[](char* data, std::size_t, std::size_t size, void* self) {
                // Taking fewer bytes than offered makes the library stop with a write error, which
                // Judge then interprets.
                return TakeBody(*static_cast<WebTransfer*>(self), {data, size}) ? size : 0;
            });
        set(CURLOPT_NOPROGRESS, 0L);
        set(CURLOPT_XFERINFODATA, &transfer);
        set(
            CURLOPT_XFERINFOFUNCTION,
            +[](void* self, curl_off_t expected, curl_off_t received, curl_off_t, curl_off_t) {
                auto& transfer = *static_cast<WebTransfer*>(self);
                transfer.expected = static_cast<std::uint64_t>(expected);
                transfer.received = static_cast<std::uint64_t>(received);
                return transfer.aborted ? 1 : 0;
            });
    }

    static void TakeHeader(WebTransfer& transfer, std::string_view line) {
        // A status line starts each answer, also those along a chain of redirections, so headers
        // and source end up being those of the last.
        if (line.starts_with("HTTP/")) {
            transfer.arriving.headers.clear();  // earlier headers belong to a redirection
            const char* url = nullptr;
            curl_easy_getinfo(transfer.easy.get(), CURLINFO_EFFECTIVE_URL, &url);
            transfer.source = url ? url : "";
        }
        const std::size_t colon = line.find(':');
        if (colon == line.npos) return;
        transfer.arriving.headers.emplace_back(text::Trim(line.substr(0, colon)),
                                               text::Trim(line.substr(colon + 1)));
    }

    static int StatusOf(const WebTransfer& transfer) {
        long status = 0;
        curl_easy_getinfo(transfer.easy.get(), CURLINFO_RESPONSE_CODE, &status);
        return static_cast<int>(status);
    }
    static bool IsGood(int status) { return status >= 200 && status < 300; }

    static bool TakeBody(WebTransfer& transfer, std::string_view bytes) {
        transfer.taken += bytes.size();
        if (transfer.taken > transfer.request.most) return false;
        // The body of an error answer goes to memory even if a file was asked for, so that an
        // error page doesn't end up in the file.
        if (transfer.request.file.empty() || !IsGood(StatusOf(transfer))) {
            transfer.arriving.body += bytes;
            return true;
        }
        if (!transfer.file) transfer.file = std::make_unique<NewFile>(transfer.request.file);
        return transfer.file->Write(bytes);
    }

    // The order of the cases matters: a body that is too long also ends as a write error, so its
    // count is tested before that code. The status is only judged once the transfer itself went
    // well, and a file is finished only after both.
    static void Judge(WebTransfer& transfer, CURLcode code) {
        WebAnswer& answer = transfer.arriving;
        answer.status = StatusOf(transfer);
        if (code == CURLE_OPERATION_TIMEDOUT) {
            answer.result = WebResult::timeout;
            answer.error = "timeout";
        } else if (transfer.taken > transfer.request.most) {
            Fail(answer, "the answer is too long", WebResult::tooLong);
        } else if (code == CURLE_WRITE_ERROR) {
            FailToWrite(answer);
        } else if (code != CURLE_OK) {
            answer.result = WebResult::failed;
            answer.error = curl_easy_strerror(code);
        } else if (!IsGood(answer.status)) {
            answer.result = WebResult::status;
            answer.error = "HTTP status " + std::to_string(answer.status);
        } else if (!transfer.request.file.empty()) {
            if (!transfer.file)
                transfer.file = std::make_unique<NewFile>(transfer.request.file);  // no bytes came
            if (!transfer.file->Finish()) FailToWrite(answer);
        }
    }

    static void TakeFile(WebTransfer& transfer) {
        if (!transfer.request.mayBeFile) return Fail(transfer.arriving, "no web address");
        const std::filesystem::path source = transfer.request.url.substr(fileScheme.size());
        std::error_code error;
        const std::uint64_t size = std::filesystem::file_size(source, error);
        if (error) return Fail(transfer.arriving, "no such file");
        transfer.received = transfer.expected = size;
        if (transfer.request.file.empty()) {
            transfer.arriving.body = ReadFile(source).value_or("");
            return;
        }
        std::ifstream in(source, std::ios::binary);
        NewFile copy(transfer.request.file);
        // Reads up to 262,144 bytes at a time. A file of 300,000 gives that and then 37,856; the
        // short second read turns the stream false, but its bytes are still written.
        for (std::string piece(1 << 18, '\0'); in;) {
            in.read(piece.data(), static_cast<std::streamsize>(piece.size()));
            copy.Write({piece.data(), static_cast<std::size_t>(in.gcount())});
        }
        if (!in.eof() || !copy.Finish()) FailToWrite(transfer.arriving);
    }

    static void Fail(WebAnswer& answer, std::string_view error, WebResult result = WebResult::failed) {
        answer.result = result;
        answer.error = error;
    }
    static void FailToWrite(WebAnswer& answer) {
        Fail(answer, "the file cannot be written", WebResult::unwritable);
    }

    // A cookie without a path holds for its whole host, or a session that a login opens would end there.
    static void SpreadCookies(const WebTransfer& transfer) {
        if (!transfer.request.cookies) return;
        for (const auto& [name, value] : transfer.arriving.headers) {
            if (!text::EqualsIgnoreCase(name, "Set-Cookie")) continue;
            const auto fields = text::Split(value, ';');
            const bool hasPath = std::ranges::any_of(fields, [](std::string_view field) {
                return text::EqualsIgnoreCase(text::Trim(field).substr(0, 5), "path=");
            });
            // Only the first "=" separates: "token=a=b" gives the name "token" and the value
            // "a=b".
            const std::size_t end = fields[0].find('=');
            if (hasPath || end == value.npos) continue;
            transfer.request.cookies->Set(transfer.source,
                                          {std::string(text::Trim(fields[0].substr(0, end))),
                                           std::string(text::Trim(fields[0].substr(end + 1)))});
        }
    }

    // What needs the worker comes before the handover: cookies, the library's handle, the file and
    // the request's read, which runs on this thread and only for a good answer. Once the transfer
    // is on the list the main thread owns it, and the worker lets it be.
    void Finish(const std::shared_ptr<WebTransfer>& transfer) {
        SpreadCookies(*transfer);
        transfer->easy.reset();
        transfer->file.reset();
        if (transfer->request.read && transfer->arriving.result == WebResult::ok && !transfer->aborted)
            Guard("web answer", [&] { transfer->request.read(transfer->arriving); });
        const std::lock_guard lock(m_mutex);
        m_finished.push_back(transfer);
        --m_running;
        m_finishedOne.notify_all();
    }

    Owned<CURLM, curl_multi_cleanup> m_multi{curl_multi_init()};
    std::mutex m_mutex;  // guards what follows
    std::condition_variable m_finishedOne;
    Transfers m_added;
    Transfers m_finished;
    int m_running = 0;
    bool m_stopping = false;
    std::thread m_thread;  // last: it uses everything else
};

bool WebCall::IsDone() const { return m_transfer && m_transfer->done; }
WebAnswer& WebCall::answer() const { return m_transfer->answer; }
std::uint64_t WebCall::received() const { return m_transfer ? m_transfer->received.load() : 0; }

double WebCall::progress() const {
    if (!m_transfer) return 0;
    if (IsDone() && answer().result == WebResult::ok) return 1;
    // Read once, because the worker may change it between the test and the division. 250 of 1000
    // bytes give 0.25.
    const std::uint64_t expected = m_transfer->expected;
    return expected == 0 ? 0 : static_cast<double>(m_transfer->received) / static_cast<double>(expected);
}

// Takes effect at once for the caller, without waiting for the worker: that one sees aborted at
// its next progress call, and Step passes over the transfer since done is set. arriving isn't
// touched, as the worker may still be filling it.
void WebCall::Abort() {
    if (!m_transfer || m_transfer->done) return;
    m_transfer->aborted = true;
    m_transfer->done = true;
    m_transfer->answer.result = WebResult::aborted;
    m_transfer->answer.error = "aborted";
    m_transfer->answered = nullptr;
}

Web::Web() = default;
Web::~Web() = default;

WebCall Web::Send(WebRequest request, Answered answered) {
    WebCall call;
    call.m_transfer = std::make_shared<WebTransfer>();
    call.m_transfer->request = std::move(request);
    call.m_transfer->answered = std::move(answered);
    if (!m_worker) m_worker = std::make_unique<WebWorker>();
    m_worker->Add(call.m_transfer);
    return call;
}

void Web::Step() {
    if (!m_worker) return;
    if (framesWait) m_worker->WaitForFinished(10);
    for (const auto& transfer : m_worker->TakeFinished()) {
        if (transfer->done) continue;  // aborted
        // The answer is in place and done is set before the handler runs, so the call already
        // shows both there.
        transfer->answer = std::move(transfer->arriving);
        transfer->done = true;
        Guard("web answer", [&] { TakeAndCall(transfer->answered, transfer->answer); });
    }
}

// Only waits. The answers that have come are handed over by the next Step.
void Web::WaitForAnswer(double seconds) const {
    if (m_worker) m_worker->WaitForFinished(seconds);
}

}  // namespace engine
