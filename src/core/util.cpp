/*
 * Implements the helpers for numbers, enumerations, colours and texts that don't have to be
 * templates. They keep no state, so they can be called in any order. Texts are measured in UTF-16
 * units, and enumerations are stepped through by their place in the table.
 */
#include "core/util.h"

#include <unicode/regex.h>

#include "core/build.h"
#include "core/format.h"
#include "core/rounding.h"

std::string Util::Commify(std::int64_t number) { return Format("{0:#,##0}", number); }
std::string Util::Commify(std::uint64_t number) { return Format("{0:#,##0}", number); }

int Util::Percent(int number, int pct) {
    // Widened before multiplying, since two ints can exceed 32 bits; the float that follows rounds
    // products above 16777216.
    return FloorToInt(static_cast<float>(std::int64_t{number} * pct) * 0.01f);
}
int Util::GetValueAsPercent(int max, int percent) { return FloorToInt(std::int64_t{max} * percent / 100.0); }

template <class Int>
static Int LerpWhole(Int start, Int end, float t) {
    // Taken in the numbers' own type, so the distance between start and end has to fit into it.
    const Int difference = end - start;
    return start + TruncTo<Int>(static_cast<double>(difference) * t + (difference < 1 ? -0.5 : 0.5));
}
int Util::Lerp(int start, int end, float t) { return LerpWhole(start, end, t); }
std::int64_t Util::Lerp(std::int64_t start, std::int64_t end, float t) { return LerpWhole(start, end, t); }

// Steps by place, not by adding 1, so gaps don't matter: among 1, 2 and 5, the next after 2 is 5
// and after 5 is 1. An unknown value gives the first member. The table must not be empty.
int Util::NextEnum(const EnumTable& table, int value) {
    const auto& members = table.members();
    const auto at = std::ranges::find(members, value, &EnumMember::value);
    return (at == members.end() || at + 1 == members.end() ? members.front() : at[1]).value;
}
// The mirror of NextEnum: the first member and an unknown value both lead to the last one.
int Util::PrevEnum(const EnumTable& table, int value) {
    const auto& members = table.members();
    const auto at = std::ranges::find(members, value, &EnumMember::value);
    return (at == members.end() || at == members.begin() ? members.back() : at[-1]).value;
}

// Alpha is left out: 255, 196, 0 becomes "FFC400".
std::string Util::ColorToHex(engine::Rgba color) {
    return Format("{0:X2}{1:X2}{2:X2}", color.r, color.g, color.b);
}

int Util::GetLineCountInString(std::string_view text) {
    // A line break at the end opens one more line, so "a\n" has two.
    return text.empty() ? 0 : 1 + static_cast<int>(std::ranges::count(text, '\n'));
}

static int WidthOf(char16_t unit) { return unit > 255 ? 2 : 1; }

int Util::CountAsNarrow(std::string_view text) {
    // A global build counts by text::Length, without double places.
    if (IsValidCountryCode(EnumData::CountryCode::GLB)) return text::Length(text);
    int width = 0;
    for (const char16_t unit : text::ToUtf16(text)) width += WidthOf(unit);
    return width;
}

std::string Util::TruncateWithByteCount(std::string_view text, int width) {
    const std::u16string units = text::ToUtf16(text);
    std::size_t end = 0;
    while (end < units.size() && (width -= WidthOf(units[end])) >= 0) ++end;
    return text::FromUtf16({units.data(), end});
}

bool Util::IsMatch(std::string_view source, std::string_view pattern, bool ignorePatternSpace) {
    const auto unicode = [](std::string_view text) {
        return icu::UnicodeString::fromUTF8({text.data(), static_cast<int>(text.size())});
    };
    // Kept in a variable because the matcher holds a reference to it while searching.
    const icu::UnicodeString text = unicode(source);
    UErrorCode status = U_ZERO_ERROR;
    // With the flag, spaces in the pattern are ignored and # starts a comment.
    const auto flags = UREGEX_CASE_INSENSITIVE | (ignorePatternSpace ? UREGEX_COMMENTS : 0);
    icu::RegexMatcher matcher(unicode(pattern), text, static_cast<std::uint32_t>(flags), status);
    return !source.empty() && matcher.find(status) && U_SUCCESS(status);
}
