/*
 * Hands packages to the device's download service and lets the patch pick them up one at a time.
 * The constructor registers three listeners and sends the request; the messages then fill the byte
 * counts and finished marks, on which Take waits. What counts in the end is the size of the file
 * in the folder, so a package left there by an earlier start is used too.
 */
#include "patch/background_download.h"

#include <numeric>

#include "core/json.h"
#include "engine/application.h"
#include "engine/background.h"
#include "engine/drawing/text.h"
#include "net/platform.h"

namespace fs = std::filesystem;

// The folder is beside the patch folder, which may only have finished bundles.
static fs::path Folder() { return engine::Application::instance().dataFolder() / "background"; }
static double Now() { return engine::Application::instance().time().sinceStart; }

BackgroundDownload::BackgroundDownload(std::vector<Package> packages, std::string bundleVersion,
                                       OnProgress onProgress)
    : m_packages(std::move(packages)),
      m_bundleVersion(std::move(bundleVersion)),
      m_onProgress(std::move(onProgress)),
      m_received(m_packages.size()),
      m_finished(m_packages.size()),
      m_heardAt(Now()) {
    Platform& platform = Platform::instance();
    platform.listeners["OnProgress"] = [this](const std::string& text) { Hear(text, false); };
    platform.listeners["OnFinishDownload"] = [this](const std::string& text) { Hear(text, true); };
    platform.listeners["OnError"] = [this](const std::string& text) {
        engine::LogWarning("the download in the background: " + text);
        m_isRunning = false;
    };
    // Files of packages that are no longer wanted are removed, while wanted ones stay for Take. A
    // missing folder gives an empty loop, because the failure goes into the error code and throws
    // nothing.
    std::error_code error;
    for (const auto& old : fs::directory_iterator(Folder(), error))
        if (std::ranges::find(m_packages, old.path().filename().string(), &Package::fileName) ==
            m_packages.end())
            fs::remove(old.path(), error);
    if (m_packages.empty()) return;
    json::array urls;
    for (const Package& package : m_packages) urls.emplace_back(package.url);
    m_answer = platform.Call("requestDownloadFile", {Folder().string(), std::move(urls), m_bundleVersion});
}

BackgroundDownload::~BackgroundDownload() {
    Platform& platform = Platform::instance();
    for (const char* const message : {"OnProgress", "OnFinishDownload", "OnError"})
        platform.listeners.erase(message);
    if (m_isRunning) platform.Call("disposeDownload", {});
}

// A message is "version|index|bytes", or "version|index|path" for a finished package.
void BackgroundDownload::Hear(const std::string& message, bool isFinished) {
    const auto fields = text::Split(message, '|');
    const auto index = fields.size() == 3 ? text::Parse<std::size_t>(fields[1]) : std::nullopt;
    // With version 7 and two packages, "7|1|500" passes, while "7|2|500" has an index out of range
    // and is dropped. m_heardAt is renewed after this check, so foreign messages don't prolong the
    // wait in Take.
    if (!index || *index >= m_packages.size() || fields[0] != m_bundleVersion) return;
    m_heardAt = Now();
    if (isFinished) m_finished[*index] = true;
    const std::int64_t size = m_packages[*index].size;
    m_received[*index] = isFinished ? size : text::Parse<std::int64_t>(fields[2]).value_or(0);
    m_onProgress(std::accumulate(m_received.begin(), m_received.end(), std::int64_t{0}));
}

engine::RoutineOf<bool> BackgroundDownload::Take(std::size_t index, fs::path file) {
    constexpr double patience = 30;  // in seconds, without a message from the service
    const auto isSilent = [this] { return Now() - m_heardAt > patience; };
    co_await engine::While([&] { return m_answer.valid() && !engine::IsReady(m_answer) && !isSilent(); });
    // get() empties the future, so the answer is read once and later calls of Take skip this step.
    if (m_answer.valid() && engine::IsReady(m_answer))
        engine::Guard("requestDownloadFile",
                      [this] { m_isRunning = JsonObject(m_answer.get()).Get("isStarted", false); });
    co_await engine::While([&] { return m_isRunning && !m_finished[index] && !isSilent(); });
    const Package& package = m_packages[index];
    const fs::path left = Folder() / package.fileName;
    std::error_code error;
    // A file that doesn't exist gives a size of -1 here, which differs from the package's size and
    // so also ends in false.
    if (static_cast<std::int64_t>(fs::file_size(left, error)) != package.size) co_return false;
    fs::create_directories(file.parent_path(), error);
    fs::rename(left, file, error);
    co_return !error;
}
