// Numbers as players read them, and sums whose rounding shows.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Util {

// 1234567 is "1,234,567".
std::string Commify(std::int64_t number);
std::string Commify(std::uint64_t number);
inline std::string Commify(int number) { return Commify(std::int64_t{number}); }

// A percentage of a number, rounded down. The first counts in single precision, which shows in large numbers.
int Percent(int number, int pct);
int GetValueAsPercent(int max, int percent);

// The percentage that `current` is of the maximum.
constexpr int GetIntPercent(std::int64_t current, int maximum) {
    return static_cast<int>(current * 100 / std::max(1, maximum));
}

constexpr bool IsInRange(int number, int minIncluded, int maxExcluded) {
    return minIncluded <= number && number < maxExcluded;
}

// Between two whole numbers, halves away from zero; t may lie outside of 0 to 1.
int Lerp(int start, int end, float t);
std::int64_t Lerp(std::int64_t start, std::int64_t end, float t);

}  // namespace Util

namespace ParseUtil {

// Reads a number as Commify writes it. An empty text is 0; any other text that is no number throws.
int ParseInt(std::string_view s);

}  // namespace ParseUtil
