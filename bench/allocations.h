// Counts what is allocated while something is measured.
#pragma once

#include <atomic>
#include <cstdint>

extern std::atomic<std::int64_t> allocations;
