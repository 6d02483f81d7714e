// For tests that let time pass up to a certain day: they begin on a morning in the middle of a month,
// whatever day the others play on.
#pragma once

#include "core/clock.h"

class MiddleOfMonth {
public:
    static constexpr const char* day = "2026-12-16 10:00";  // a Wednesday

    MiddleOfMonth() { BeginUtcAt(DateTime::Parse(day).value()); }
    ~MiddleOfMonth() { BeginUtcAt(m_before); }
    MiddleOfMonth(const MiddleOfMonth&) = delete;
    MiddleOfMonth& operator=(const MiddleOfMonth&) = delete;

private:
    const DateTime m_before = DateTime::UtcNow();
};
