#include "net/server_time.h"

#include <chrono>

namespace {

using Clock = std::chrono::steady_clock;

DateTime told;
Clock::time_point toldAt = Clock::now();

}  // namespace

void ServerTime::Set(DateTime now) {
    told = now;
    toldAt = Clock::now();
}

DateTime ServerTime::Now() {
    return told + TimeSpan::FromSeconds(std::chrono::duration<double>(Clock::now() - toldAt).count());
}
