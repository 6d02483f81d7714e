// The rules of time boxes.
#pragma once

#include "core/client_const.h"
#include "core/date_time.h"

namespace TimeBoxUtil {

// The gold for which a box opens that much too early: for each minute that has begun.
constexpr int GetOpenBoxImmediateCost(TimeSpan remainTime) {
    const std::int64_t seconds = std::max<std::int64_t>(0, remainTime.ticks() / TimeSpan::ticksPerSecond);
    return static_cast<int>((seconds + 59) / 60) * ClientConst::TIMEBOX_COST_GOLD_PER_MIN;
}

}  // namespace TimeBoxUtil
