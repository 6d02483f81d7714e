// The log: one line per message, to the console and to the listeners.
#pragma once

#include <functional>
#include <source_location>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

enum class LogLevel { debug, info, warning, error };

// The developers' log also tells where a message comes from.
using LogPlace = std::source_location;
void Log(LogLevel level, std::string_view message, const LogPlace& place = LogPlace::current());
inline void LogInfo(std::string_view message, const LogPlace& place = LogPlace::current()) {
    Log(LogLevel::info, message, place);
}
inline void LogWarning(std::string_view message, const LogPlace& place = LogPlace::current()) {
    Log(LogLevel::warning, message, place);
}
inline void LogError(std::string_view message, const LogPlace& place = LogPlace::current()) {
    Log(LogLevel::error, message, place);
}

// Logs the exception that is being handled; call it inside a catch block.
void LogCurrentException(std::string_view where, const LogPlace& place = LogPlace::current());

// Runs a call whose failure must end that call only: hooks, routines, event handlers, button callbacks.
template <class Call>
bool Guard(std::string_view where, Call&& call, const LogPlace& place = LogPlace::current()) {
    try {
        call();
        return true;
    } catch (...) {
        LogCurrentException(where, place);
        return false;
    }
}

// Errors logged since the start. A headless run ends with a failure when there were any.
int ErrorCount();

// While a LogCapture lives, log lines are kept in it, and are neither counted nor printed. For tests that
// expect them.
class LogCapture {
public:
    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    void Add(LogLevel level, std::string_view message) { m_lines.emplace_back(level, message); }
    int Count(LogLevel level) const;
    bool Has(std::string_view part) const;
    const std::vector<std::pair<LogLevel, std::string>>& lines() const { return m_lines; }

private:
    std::vector<std::pair<LogLevel, std::string>> m_lines;
    LogCapture* m_outer;
};

// The answer of a feature that isn't built yet: the neutral value of whatever type is asked for.
struct NotBuilt {
    template <class T>
    operator T() const {
        return T{};
    }
};
NotBuilt WarnNotBuilt(const char* what);

}  // namespace engine

// Marks a body that is still to be written. Warns once for each place.
#define NOT_BUILT(what)                                          \
    ([]() -> ::engine::NotBuilt {                                \
        static const auto answer = ::engine::WarnNotBuilt(what); \
        return answer;                                           \
    }())
