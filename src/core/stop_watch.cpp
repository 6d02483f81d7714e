/*
 * Measures time on a steady clock and logs it as a warning. Named watches share one map: starting
 * makes or resumes an entry, pausing banks the stretch that just ran, and printing adds the banked
 * and the running part. The fast watch is a single time point that each start overwrites.
 */
#include "core/stop_watch.h"

#include <chrono>
#include <map>

#include "core/texts/format.h"
#include "engine/log.h"

namespace {

using Clock = std::chrono::steady_clock;

struct TimerInfo {
    Clock::time_point startupTime;
    float accumTime = 0;  // seconds before the last pause
    bool paused = false;
};
std::map<std::string, TimerInfo> timers;
Clock::time_point lastFastTime;

float Since(Clock::time_point begin) { return std::chrono::duration<float>(Clock::now() - begin).count(); }

}  // namespace

void StopWatch::StartFastTime() { lastFastTime = Clock::now(); }
void StopWatch::PrintFastElapsedTime() {
    engine::LogWarning(Format("[Stop Watch Fast] {0}", Since(lastFastTime)));
}

void StopWatch::StartTime(const std::string& name) {
    timers[name].startupTime = Clock::now();
    timers[name].paused = false;
}
void StopWatch::PauseTime(const std::string& name) {
    const auto timer = timers.find(name);
    // The exchange also marks the watch as paused, so a second pause doesn't bank the same stretch
    // again.
    if (timer == timers.end() || std::exchange(timer->second.paused, true)) return;
    timer->second.accumTime += Since(timer->second.startupTime);
}
void StopWatch::PrintElapsedTime(const std::string& name) {
    const auto timer = timers.find(name);
    if (timer == timers.end()) return;
    const auto& [startupTime, accumTime, paused] = timer->second;
    // Paused after 2 seconds and resumed for 3, it prints 5.
    engine::LogWarning(Format("[Stop Watch] {0} - {1}", name, accumTime + (paused ? 0 : Since(startupTime))));
}
