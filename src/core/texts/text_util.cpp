/*
 * Measures and cuts texts by UTF-16 units, and searches them with ICU's regular expressions.
 */
#include "core/texts/text_util.h"

#include <unicode/regex.h>

#include "core/build.h"
#include "engine/drawing/text.h"

int Util::GetLineCountInString(std::string_view text) {
    return text.empty() ? 0 : 1 + static_cast<int>(std::ranges::count(text, '\n'));
}

// Units up to 255 take one place, so accented Latin letters such as é stay narrow.
static int WidthOf(char16_t unit) { return unit > 255 ? 2 : 1; }

int Util::CountAsNarrow(std::string_view text) {
    if (IsValidCountryCode(EnumData::CountryCode::GLB)) return text::Length(text);
    int width = 0;
    for (const char16_t unit : text::ToUtf16(text)) width += WidthOf(unit);
    return width;
}

// Stops before the first unit that would overdraw the width: "가나" with 3 places gives "가", and the
// odd place stays empty.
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
    // Must be a named variable that outlives the matcher, which refers to its input instead of
    // copying it.
    const icu::UnicodeString text = unicode(source);
    UErrorCode status = U_ZERO_ERROR;
    const auto flags = UREGEX_CASE_INSENSITIVE | (ignorePatternSpace ? UREGEX_COMMENTS : 0);
    icu::RegexMatcher matcher(unicode(pattern), text, static_cast<std::uint32_t>(flags), status);
    // A pattern that doesn't compile leaves a failure in status and counts as no match.
    return !source.empty() && matcher.find(status) && U_SUCCESS(status);
}
