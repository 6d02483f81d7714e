// The server's clock, run on by the device's own.
#pragma once

#include "core/date_time.h"

namespace ServerTime {

void Set(DateTime now);  // as a reply has just told it
DateTime Now();

}  // namespace ServerTime
