// Named conversions from floating point to whole numbers, the same on every machine. Not-a-number gives 0;
// what lies outside the range gives its least or greatest value.
#pragma once

#include <cmath>
#include <cstdint>
#include <limits>

template <class Int = int>
Int TruncTo(double value) {
    constexpr double end =
        -2.0 * static_cast<double>(std::numeric_limits<Int>::min() / 2);  // the greatest value plus one
    static_assert(std::numeric_limits<Int>::is_signed);
    if (value != value) return 0;
    if (value >= end) return std::numeric_limits<Int>::max();
    if (value < -end) return std::numeric_limits<Int>::min();
    return static_cast<Int>(value);
}

inline int TruncToInt(double value) { return TruncTo<int>(value); }
inline int FloorToInt(double value) { return TruncTo<int>(std::floor(value)); }
inline int CeilToInt(double value) { return TruncTo<int>(std::ceil(value)); }
// To the nearest whole number, halves to the even one.
inline int RoundToInt(double value) { return TruncTo<int>(std::nearbyint(value)); }
