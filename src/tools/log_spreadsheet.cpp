/*
 * Sends records to a web script as form posts, without making the caller wait. Write turns a
 * record into JSON and queues it, and the first one starts Begin, which opens the sheet, posts a
 * description of the device and then goes on emptying the queue. Each post is a routine of its
 * own, and m_sending counts those under way. If the sheet can't be opened, the state becomes
 * ERROR, and Write drops records from then on.
 */
#include "tools/log_spreadsheet.h"

#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>
#include <cmath>

#include "core/json.h"
#include "core/texts/format.h"
#include "engine/application.h"
#include "engine/device/device.h"
#include "engine/files/settings.h"
#include "engine/web/web.h"
#include "tools/tool_utils.h"

COMPONENT(MLogSpreadsheetWriter)

namespace {

// The first try counts as an attempt, so there are at most four retries.
constexpr int mostAttempts = 5, mostAtOnce = 50;
constexpr int patience = 10'000;  // milliseconds that each attempt may take

// Encodes a text for addresses and forms.
std::string Encoded(std::string_view text) {
    std::string encoded;
    for (const char letter : text) {
        // isalnum needs the unsigned value, as a negative one is undefined for it. Slashes stay,
        // so folders in a path remain readable.
        const bool isPlain = std::isalnum(static_cast<unsigned char>(letter)) || std::strchr("-_.~/", letter);
        constexpr const char* digits = "0123456789ABCDEF";
        // A space becomes "%20", and a letter of two bytes such as C3 A9 becomes "%C3%A9".
        if (isPlain)
            encoded += letter;
        else
            encoded += {'%', digits[static_cast<unsigned char>(letter) >> 4], digits[letter & 15]};
    }
    return encoded;
}

std::string DescribeDevice() {
    const engine::DeviceDescription device = engine::DescribeDevice();
    return json::serialize(json::object{{"title", "SystemInfo"},
                                        {"deviceModel", device.model},
                                        {"deviceName", device.name},
                                        {"deviceType", device.type},
                                        {"operatingSystem", device.system},
                                        {"processorCount", text::From(device.processorCount)},
                                        {"processorType", device.processor},
                                        {"systemMemorySize", text::From(device.memory)}});
}

// Opening and posting both go through here, so neither waits on an attempt without a limit.
engine::WebCall Send(engine::WebRequest request) {
    request.timeout = patience;
    return engine::Application::instance().web().Send(std::move(request));
}

}  // namespace

void MLogSpreadsheetWriter::OnCreated() {
    scriptURL = engine::Application::instance().settings().Text("LOG_SPREADSHEET_URL");
}

void MLogSpreadsheetWriter::Write(const MLogData& data) {
    if (m_state == State::ERROR || scriptURL.empty()) return;
    // The text is made at once, so records are numbered in the order of the calls and the caller's
    // data isn't needed later.
    m_waiting.push_back(data.ToJSONString(++m_index));
    if (m_state == State::NONE) StartRoutine(Begin());
}

// Opens the sheet, and then sends one record a frame, while the script isn't behind with too many.
engine::Routine MLogSpreadsheetWriter::Begin() {
    m_state = State::INITIALIZING;
    // Records written during this wait stay in the queue, since the state is no longer NONE and no
    // second Begin starts.
    if (!co_await OpenSheet()) {
        engine::LogWarning("[MLogSpreadsheetWriter] No sheet could be opened: records are lost");
        m_state = State::ERROR;
        m_waiting.clear();
        co_return;
    }
    m_state = State::READY;
    // Must come after OpenSheet, which sets the id that each post carries.
    StartRoutine(Post(DescribeDevice(), "ADDITION"));
    while (true) {
        co_await engine::Until([this] { return !m_waiting.empty() && m_sending < mostAtOnce; });
        StartRoutine(Post(std::move(m_waiting.front()), "LOG"));
        m_waiting.pop_front();
    }
}

static std::string ZoneOffset() {
    // The two clocks are read one after the other, so the difference is slightly off whole minutes
    // and has to be rounded. For -210 minutes the result is "-03:30".
    const auto minutes = std::lround((DateTime::Now() - DateTime::UtcNow()).totalMinutes());
    return Format("{0}{1:00}:{2:00}", minutes < 0 ? "-" : "+", std::abs(minutes) / 60,
                  std::abs(minutes) % 60);
}

// A script that refuses or doesn't answer is asked again; without a connection nobody is.
engine::RoutineOf<bool> MLogSpreadsheetWriter::OpenSheet() {
    static const std::string start = DateTime::Now().ToString("yyyy-MM-ddTHH:mm:ss.fffffff") + ZoneOffset();
    const std::string path =
        text::Replace(text::Replace(logPath, "$PROJECT_NAME", MUtils::GetProjectName()), "$TIME", start);
    for (int attempt = 0; attempt < mostAttempts; ++attempt) {
        if (attempt > 0)
            engine::LogInfo("[MLogSpreadsheetWriter] initSpreadsheet() retry : " + text::From(attempt));
        // Encoding matters for the time in the path: a bare "+" of its zone could be read as a
        // space in a query.
        const engine::WebCall call = Send({.url = scriptURL + "?path=" + Encoded(path)});
        co_await engine::Until([&call] { return call.IsDone(); });
        if (call.answer().result == engine::WebResult::timeout) continue;
        if (call.answer().result != engine::WebResult::ok) co_return false;
        std::error_code error;
        const json::value answer = json::parse(call.answer().body, error);
        // An answer that isn't a JSON object ends the attempts at once, while one with a status
        // other than 200, or with none, is tried again.
        if (error || !answer.is_object()) co_return false;
        if (JsonObject(answer).Get("status", 0) != 200) continue;
        m_spreadsheetId = JsonObject(answer).Get("id", "");
        co_return true;
    }
    co_return false;
}

// Both texts are taken by value, because the routine outlives the strings of its caller; Begin
// removes the queue's entry right after starting it.
engine::Routine MLogSpreadsheetWriter::Post(std::string text, std::string type) {
    ++m_sending;
    const std::string form = "id=" + Encoded(m_spreadsheetId) + "&logData=" + Encoded(text) + "&type=" + type;
    for (int attempt = 0; attempt < mostAttempts; ++attempt) {
        if (attempt > 0)
            engine::LogInfo("[SpreadsheetWriteItem] sendLog() retry : " + text::From(attempt) +
                            "\n _logData : " + text);
        const engine::WebCall call = Send({.url = scriptURL,
                                           .method = "POST",
                                           .headers = {{"Content-Type", "application/x-www-form-urlencoded"}},
                                           .body = form});
        co_await engine::Until([&call] { return call.IsDone(); });
        // Only a timeout is worth another attempt; any other result, good or bad, ends the loop.
        if (call.answer().result != engine::WebResult::timeout) break;
    }
    // Has to be reached however the attempts end, or Begin would stop sending once fifty posts
    // were counted as under way.
    --m_sending;
}
