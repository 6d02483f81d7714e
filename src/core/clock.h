// For tests with a clock of their own.
#pragma once

#include "core/date_time.h"

// DateTime::UtcNow answers this date until another one is set. MinValue gives it back the machine's clock.
void SetUtcNow(DateTime now);
