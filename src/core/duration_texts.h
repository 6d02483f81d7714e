// Spans of time as players read them, in their language.
#pragma once

#include <string>

#include "core/date_time.h"

namespace Util {

// Its largest parts that aren't 0, such as "1일 3시간"; empty when nothing is left.
std::string GetRemainingTime(TimeSpan timeSpan, int mostParts);
// "2일 3분 남음", "1분 이내 남음", or "-".
std::string GetRemainingTime(TimeSpan timeSpan);
// "2일 3분 전", "1분 이내", or "-".
std::string GetTimeBeforeFromNow(TimeSpan timeSpan);

}  // namespace Util
