// For tests with a clock of their own.
#pragma once

#include "core/date_time.h"

// DateTime::UtcNow answers this date until another one is set. MinValue lets the clock run again.
void SetUtcNow(DateTime now);
// The clock runs from this date on, instead of the machine's.
void BeginUtcAt(DateTime now);
