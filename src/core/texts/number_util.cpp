/*
 * Formats, scales, blends and parses whole numbers.
 */
#include "core/texts/number_util.h"

#include "core/rounding.h"
#include "core/texts/format.h"

std::string Util::Commify(std::int64_t number) { return Format("{0:#,##0}", number); }
std::string Util::Commify(std::uint64_t number) { return Format("{0:#,##0}", number); }

// The product is taken in 64 bits, so it can't overflow, and then narrowed to float, which is
// exact up to 16777216. Percent(250, 33) is 82.5, hence 82.
int Util::Percent(int number, int pct) {
    return FloorToInt(static_cast<float>(std::int64_t{number} * pct) * 0.01f);
}
int Util::GetValueAsPercent(int max, int percent) { return FloorToInt(std::int64_t{max} * percent / 100.0); }

// Adds half a unit in the direction of the difference and cuts off the rest: 0 to 5 at 0.5 gives
// 3, 5 to 0 gives 2.
template <class Int>
static Int LerpWhole(Int start, Int end, float t) {
    const Int difference = end - start;
    return start + TruncTo<Int>(static_cast<double>(difference) * t + (difference < 1 ? -0.5 : 0.5));
}
int Util::Lerp(int start, int end, float t) { return LerpWhole(start, end, t); }
std::int64_t Util::Lerp(std::int64_t start, std::int64_t end, float t) { return LerpWhole(start, end, t); }

int ParseUtil::ParseInt(std::string_view s) {
    if (s.empty()) return 0;
    const std::string digits = text::Replace(s, ",", "");
    const char first = s[0], last = s.back();
    // Tests the ends of the original text, so ",5" and "5," throw although the commas are already
    // gone from digits.
    const bool isBare =
        (first == '+' || first == '-' || (first >= '0' && first <= '9')) && last >= '0' && last <= '9';
    const auto value = isBare ? text::Parse<int>(digits) : std::nullopt;
    if (!value) throw std::invalid_argument("not a whole number: \"" + std::string(s) + "\"");
    return *value;
}
