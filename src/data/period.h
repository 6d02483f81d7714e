// Periods that two date columns tell. Readers differ in how they take such a date and in whether the end is
// part of the period; what is the same for all stands here.
#pragma once

#include <optional>

#include "core/date_time.h"
#include "data/columns.h"

struct Period {
    DateTime start = DateTime::MinValue;
    DateTime end = DateTime::MaxValue;
};

// An empty date leaves its side open. A date that can't be read is logged, once, and gives no period at all.
// The dates are universal time, or what `meaning` makes of it, such as Util::GetGMTTime.
std::optional<Period> ReadPeriod(Text start, Text end, DateTime (*meaning)(DateTime) = nullptr);
