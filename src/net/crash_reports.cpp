// Errors that the client has caught reach the game's makers through the platform's crash reports.
#include "core/central_timer.h"
#include "engine/recent_log.h"
#include "net/platform.h"
#include "net/plugin_manager.h"

namespace {

// Number of the newest log line looked at so far; RecentLog gets it as its starting point.
std::int64_t lastLine = 0;

// Errors are logged as "where: why".
void SendNewFaults() {
    for (const engine::LogLine& line : engine::RecentLog(lastLine)) {
        // Moves on before the level is checked, so lines that aren't errors are not looked at
        // again either.
        lastLine = line.number;
        if (line.level != engine::LogLevel::error) continue;
        const std::size_t colon = line.message.find(": ");
        const bool tellsWhere = colon != std::string::npos;
        // "Shop: no price" is reported as "Shop Exception" with the reason "no price"; a line
        // without ": " becomes a "Client Exception" with the whole line as its reason.
        PluginManager::CrashReport_RecordCustomException(
            (tellsWhere ? line.message.substr(0, colon) : "Client") + " Exception",
            tellsWhere ? line.message.substr(colon + 2) : line.message);
    }
}

}  // namespace

void PluginManager::CrashReport_Init() {
    // Taking the timer out first keeps a second call from adding it twice.
    CentralTimer::instance().RemoveTimer(SendNewFaults);
    CentralTimer::instance().AddTimer(CentralTimer::SEC, SendNewFaults);
}
void PluginManager::CrashReport_SetUserIdentifier(std::string_view userIdentifier) {
    Platform::instance().Call("setUserIdentifier", {userIdentifier});
}
void PluginManager::CrashReport_RecordCustomException(std::string_view name, std::string_view reason) {
    Platform::instance().Call("recordCustomException", {name, reason});
}
