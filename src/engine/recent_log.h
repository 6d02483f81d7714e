// The last log records, for the log viewers in the client.
#pragma once

#include <chrono>
#include <cstdint>

#include "engine/log.h"

namespace engine {

struct LogLine {
    std::int64_t number;  // from 1 on
    LogLevel level;
    std::chrono::system_clock::time_point time;
    std::string message;
    LogPlace place;
};
// Up to a thousand lines, the oldest first.
std::vector<LogLine> RecentLog(std::int64_t afterNumber = 0);

}  // namespace engine
