/*
 * Keeps the latest log lines in memory and sends each new one either to the innermost LogCapture
 * or to the error output. One mutex guards the kept lines and the chain of captures. Captures
 * apply to the whole process, so they also take the lines of other threads.
 */
#include "engine/log.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <deque>
#include <mutex>

#include "engine/recent_log.h"

namespace engine {
namespace {

std::mutex logMutex;
// Atomic, since ErrorCount reads it without the lock.
std::atomic<int> errorCount = 0;
LogCapture* currentCapture = nullptr;

// The lines are never destroyed, since objects that end last may still log.
std::deque<LogLine>& RecentLines() {
    static auto& lines = *new std::deque<LogLine>;
    return lines;
}

}  // namespace

void Log(LogLevel level, std::string_view message, const LogPlace& place) {
    static constexpr const char* names[] = {"debug", "info", "warning", "error"};
    const std::lock_guard lock(logMutex);
    constexpr std::size_t mostKept = 1000;
    std::deque<LogLine>& recentLines = RecentLines();
    if (recentLines.size() == mostKept) recentLines.pop_front();
    // Numbers go on when old lines drop out: with 1 to 1000 kept, the next line removes 1 and
    // becomes 1001.
    recentLines.push_back({recentLines.empty() ? 1 : recentLines.back().number + 1, level,
                           std::chrono::system_clock::now(), std::string(message), place});
    // A captured line is kept above, but neither printed nor counted as an error. Add runs under
    // the lock, so it must not log.
    if (currentCapture) return currentCapture->Add(level, message);
    if (level == LogLevel::error) ++errorCount;
    std::fprintf(stderr, "%s: %.*s\n", names[static_cast<int>(level)], static_cast<int>(message.size()),
                 message.data());
}

// Must be called while an exception is being handled; a bare throw without one ends the program.
void LogCurrentException(std::string_view where, const LogPlace& place) {
    try {
        throw;
    } catch (const std::exception& error) {
        LogError(std::string(where) + ": " + error.what(), place);
    } catch (...) {
        LogError(std::string(where) + ": unknown exception", place);
    }
}

int ErrorCount() { return errorCount; }

std::vector<LogLine> RecentLog(std::int64_t afterNumber) {
    const std::lock_guard lock(logMutex);
    const std::deque<LogLine>& recentLines = RecentLines();
    // The numbers ascend, so a binary search finds the first later line: after 5, with 3 to 8
    // kept, come 6 to 8.
    const auto first = std::ranges::upper_bound(recentLines, afterNumber, {}, &LogLine::number);
    return {first, recentLines.end()};
}

LogCapture::LogCapture() {
    const std::lock_guard lock(logMutex);
    // Captures nest, and must end in the reverse order of their start for the right one to come
    // back.
    m_outer = currentCapture;
    currentCapture = this;
}

LogCapture::~LogCapture() {
    const std::lock_guard lock(logMutex);
    currentCapture = m_outer;
}

int LogCapture::Count(LogLevel level) const {
    const std::lock_guard lock(logMutex);
    return static_cast<int>(std::ranges::count(m_lines, level, [](const auto& line) { return line.first; }));
}

bool LogCapture::Has(std::string_view part) const {
    const std::lock_guard lock(logMutex);
    return std::ranges::any_of(m_lines,
                               [&](const auto& line) { return line.second.find(part) != std::string::npos; });
}

NotBuilt WarnNotBuilt(const char* what) {
    LogWarning(std::string("not built yet: ") + what);
    return {};
}

}  // namespace engine
