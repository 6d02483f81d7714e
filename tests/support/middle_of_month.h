// For tests that let time pass up to a certain day: they begin on a morning in the middle of a month,
// whatever day the others play on.
#pragma once

#include "core/clock.h"

class MiddleOfMonth {
public:
    MiddleOfMonth() { BeginUtcAt(DateTime::Parse("2026-12-16 10:00").value()); }
    ~MiddleOfMonth() { BeginUtcAt(m_before); }
    MiddleOfMonth(const MiddleOfMonth&) = delete;
    MiddleOfMonth& operator=(const MiddleOfMonth&) = delete;

private:
    const DateTime m_before = DateTime::UtcNow();
};
